/** Of the sample people, while the service runs for tests. */
export const TEST_PASSWORD = 'a-password-for-tests'
