declare module 'virtual:texts' {
  const loaders: import('./foundation/loading/lateTexts').TextBundle
  export default loaders
}
/** False in the production build: the doubles for phone and desktop shells are left out. */
declare const __DOUBLES__: boolean
