import type { RouteRecordRaw } from 'vue-router'

const pages = import.meta.glob('./pages/*.vue')

/** `pages/brain-face.vue` is the page `/playground/brain-face`. */
export const routes: RouteRecordRaw[] = [
  { path: '/playground', redirect: '/playground/kit' },
  ...Object.entries(pages).map(([file, component]) => ({
    path: `/playground/${file.slice('./pages/'.length, -'.vue'.length)}`,
    component,
    meta: { layout: 'none' as const },
  })),
]
