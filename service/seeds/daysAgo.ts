/**
 * Turns an age in days, fractions included, into an ISO timestamp.
 */
export const daysAgo = (days: number) => new Date(Date.now() - days * 24 * 3_600_000).toISOString()
