export const MIN_NAME_LENGTH = 3
/** The service refuses longer names. */
export const MAX_NAME_LENGTH = 100
