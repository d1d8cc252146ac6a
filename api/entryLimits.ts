/** The most characters that a memory holds, whoever writes it. */
export const ENTRY_LIMITS = { title: 120, content: 5000 }
