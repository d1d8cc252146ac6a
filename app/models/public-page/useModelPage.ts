import { computed, onMounted, ref, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { modelNameFromRouteParam, modelPagePath, parseLegacyModelHash } from './modelPagePath'

/** Syncs the open sheet with the URL. The sheet updates at once, and navigations run in order. */
export function useModelPage() {
  const route = useRoute()
  const router = useRouter()
  const nameInAddress = () => modelNameFromRouteParam(route.params.name)
  const activeModelName = ref(nameInAddress())

  /** Only then does the entry before this one belong to the page. */
  let hasPushedEntry = false
  let queue: Promise<unknown> = Promise.resolve()
  let queuedCount = 0

  function enqueue(navigate: () => Promise<unknown>) {
    queuedCount++
    queue = Promise.allSettled([queue.then(navigate)]).then(() => queuedCount--)
  }

  const goBack = () =>
    new Promise<void>((resolve) => {
      const stop = router.afterEach(() => {
        stop()
        resolve()
      })
      router.back()
    })

  function openModel(name: string) {
    if (name === activeModelName.value) return
    const replace = activeModelName.value !== null
    hasPushedEntry ||= !replace
    activeModelName.value = name
    enqueue(() => router.push({ path: modelPagePath(name), replace }))
  }

  function closeModel() {
    if (activeModelName.value === null) return
    activeModelName.value = null
    enqueue(hasPushedEntry ? goBack : () => router.replace(modelPagePath()))
    hasPushedEntry = false
  }

  watch(
    nameInAddress,
    (name) => {
      // Ignores outdated URLs while navigations are queued.
      if (queuedCount > 0 || name === activeModelName.value) return
      hasPushedEntry = false
      activeModelName.value = name
    },
    { flush: 'sync' },
  )

  onMounted(() => {
    const name = activeModelName.value ? null : parseLegacyModelHash(route.hash)
    if (!name) return
    activeModelName.value = name
    enqueue(() => router.replace(modelPagePath(name)))
  })

  const isOpen = computed({ get: () => activeModelName.value !== null, set: closeModel })
  return { isOpen, activeModelName, openModel, closeModel }
}
