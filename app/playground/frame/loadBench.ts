import type { Component } from 'vue'
import type { RouteLocationNormalized } from 'vue-router'

declare module 'vue-router' {
  interface RouteMeta {
    bench?: Component
  }
}

const FILES = import.meta.glob<Component>(['../**/*Page.vue', '!../frame/**'], { import: 'default' })

/** Every `SomeNamePage.vue` in this room opens at `/playground/some-name`; `IndexPage.vue` at `/playground`. */
export const BENCHES = new Map(Object.entries(FILES).map(([file, load]) => [pathOf(file), load]))

/** A route guard: fetches the bench that the address names and leaves it in the route's meta. */
export async function loadBench(to: RouteLocationNormalized): Promise<undefined> {
  const path = to.path.replace(/\/$/, '')
  const load = BENCHES.get(path)
  if (!load) {
    to.meta.validate = () => false
    return
  }
  const [bench] = await Promise.all([load(), import('../playground.css')])
  to.meta.bench = bench
  if (path === '/playground/share-dialog') to.meta.layout = 'chat'
}

function pathOf(file: string): string {
  const name = file.slice(file.lastIndexOf('/') + 1, -'Page.vue'.length)
  return name === 'Index' ? '/playground' : `/playground/${name.replace(/\B[A-Z]/g, '-$&').toLowerCase()}`
}
