/** Tests run with reduced motion. One that is about motion says `test.use(WITH_MOTION)`. */
export const WITH_MOTION = { contextOptions: { reducedMotion: 'no-preference' } } as const
