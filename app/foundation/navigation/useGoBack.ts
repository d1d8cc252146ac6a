import { computed, getCurrentInstance, onMounted, ref, shallowRef } from 'vue'
import { type RouteLocationNormalized, type RouteLocationRaw, type Router, useRouter } from 'vue-router'
import { tabStorage } from '../preferences/storage'
import type { StartStep } from '../runtime/StartStep'
import {
  findBackTarget,
  type GoBackEntry,
  type GoBackStack,
  parseStoredStack,
  recordVisit,
} from './goBackStack'
import { useHomePath } from './useHomePath'

const STORAGE_KEY = 'ombrix:go-back-stack:v1'

const stack = shallowRef<GoBackStack>({ entries: [], current: -1 })
let pendingBack: number | null = null

const historyPosition = () => Number(history.state?.position ?? 0)

export const installGoBackStack: StartStep = ({ router }) => {
  stack.value = parseStoredStack(tabStorage.read(STORAGE_KEY), historyPosition())
  router.afterEach((to, _, failure) => {
    if (!failure) record(to)
  })
}

function record(route: RouteLocationNormalized) {
  const entry = toEntry(route)
  if (!entry) return
  stack.value = recordVisit(stack.value, entry, pendingBack)
  pendingBack = null
  tabStorage.write(STORAGE_KEY, JSON.stringify(stack.value.entries))
}

function toEntry(route: RouteLocationNormalized): GoBackEntry | null {
  if (typeof route.name !== 'string') return null
  return {
    name: route.name,
    params: { ...route.params },
    query: { ...route.query },
    hash: route.hash,
    raw: route.fullPath,
    position: historyPosition(),
    skip: route.meta.goBackSkip === true,
  }
}

/** A back button that skips pages such as sign-in; `fallback` is where it leads when there is nowhere to go back to. */
export function useGoBack(fallback?: RouteLocationRaw) {
  const router = useRouter()
  const isMounted = ref(!getCurrentInstance())
  if (!isMounted.value) {
    onMounted(() => {
      isMounted.value = true
    })
  }
  const target = () =>
    findBackTarget(stack.value, toEntry(router.currentRoute.value), (entry) => resolve(router, entry))

  async function goBack() {
    const back = target()
    if (!back) return void (await router.push(fallback ?? useHomePath()))
    const distance = back.entry.position - historyPosition()
    if (distance < 0 && back.entry.raw === back.path) return router.go(distance)
    pendingBack = back.index
    await router.push(back.path)
  }

  return { goBack, canGoBack: computed(() => isMounted.value && target() !== null) }
}

/** Called at sign-out, so that the next user can't go back to these pages. */
export function forgetVisitedPages() {
  stack.value = { entries: [], current: -1 }
  tabStorage.write(STORAGE_KEY, '[]')
}

function resolve(router: Router, { name, params, query, hash }: GoBackEntry) {
  try {
    return router.resolve({ name, params, query, hash } as RouteLocationRaw).fullPath
  } catch {
    return ''
  }
}
