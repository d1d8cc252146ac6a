/**
 * What a wrapper hands on to its primitive: typed for the caller, plain attributes at run time.
 * Used behind `@vue-ignore`, so that an option left out keeps the primitive's default.
 */
export type Forwarded<Props, Events = object> = Props & {
  [Name in keyof Events as `on${Capitalize<Name & string>}`]?: (
    ...payload: Events[Name] extends unknown[] ? Events[Name] : never
  ) => void
}
