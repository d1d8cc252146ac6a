import type { Component } from 'vue'
import type { RouteLocationNormalized } from 'vue-router'
import { benchPathOf } from './benchPathOf'

declare module 'vue-router' {
  interface RouteMeta {
    bench?: Component
  }
}

const FILES = import.meta.glob<Component>(['../**/*Page.vue', '!../frame/**'], { import: 'default' })

export const BENCHES = new Map(Object.entries(FILES).map(([file, load]) => [benchPathOf(file), load]))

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
