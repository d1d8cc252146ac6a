import { computed, ref } from 'vue'

const agent = ref(typeof navigator === 'undefined' ? '' : navigator.userAgent.toLowerCase())
const has = (...words: string[]) => words.some((word) => agent.value.includes(word))

const isIos = computed(() => has('iphone', 'ipad', 'ipod'))
const isMacOS = computed(() => has('macintosh', 'mac os x') && !isIos.value)
const isEdge = computed(() => has('edg'))

const flags = {
  isIos,
  isAndroid: computed(() => has('android')),
  isWindows: computed(() => has('windows', 'win32', 'win64', 'wow64')),
  isMacOS,
  isLinux: computed(() => has('linux') && !has('android')),
  isApple: computed(() => isIos.value || isMacOS.value),
  isFirefox: computed(() => has('firefox')),
  isEdge,
  isChrome: computed(() => has('chrome', 'crios', 'crmo') && !isEdge.value),
  isSafari: computed(() => has('safari') && !has('chrome', 'crios', 'crmo', 'edg')),
}

export const useUserAgent = () => flags
