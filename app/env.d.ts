declare module 'virtual:texts/*' {
  const texts: Record<string, string>
  export default texts
}
/** False in the production build: the doubles for phone and desktop shells are left out. */
declare const __DOUBLES__: boolean
