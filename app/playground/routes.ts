import type { RouteRecordRaw } from 'vue-router'

const pages = import.meta.glob(['./**/*Page.vue', '!./frame/**']) as Record<
  string,
  () => Promise<{ default: object }>
>

/** Every `SomeNamePage.vue` in this room opens at `/playground/some-name`. */
export const routes: RouteRecordRaw[] = [
  { path: '/playground', redirect: '/playground/kit' },
  ...Object.entries(pages).map(([file, loadPage]) => ({
    path: `/playground/${addressOf(file)}`,
    component: () => Promise.all([loadPage(), import('./playground.css')]).then(([page]) => page),
    meta: { layout: 'none' as const },
  })),
]

function addressOf(file: string): string {
  const name = file.slice(file.lastIndexOf('/') + 1, -'Page.vue'.length)
  return name.replace(/\B[A-Z]/g, '-$&').toLowerCase()
}
