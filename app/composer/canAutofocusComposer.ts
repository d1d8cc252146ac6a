/** On touch screens the focus would open the keyboard over what one came to read. */
export const canAutofocusComposer = () => !matchMedia('(pointer: coarse)').matches
