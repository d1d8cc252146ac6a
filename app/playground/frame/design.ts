/** One of several designs that a bench shows side by side, each in a `DesignCard`. */
export interface Design<Variant extends string> {
  variant: Variant
  title: string
  blurb: string
  recommended?: boolean
}
