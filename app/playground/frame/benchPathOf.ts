/** `SomeNamePage.vue` opens at `/playground/some-name`; `IndexPage.vue` at `/playground`. */
export function benchPathOf(file: string): string {
  const name = file.slice(file.lastIndexOf('/') + 1, -'Page.vue'.length)
  return name === 'Index' ? '/playground' : `/playground/${name.replace(/\B[A-Z]/g, '-$&').toLowerCase()}`
}
