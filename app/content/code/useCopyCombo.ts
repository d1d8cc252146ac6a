import { refAutoReset } from '@vueuse/core'
import { computed } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { useHaptics } from '@/foundation/preferences/useHaptics'
import { copyText } from '@/ui/clipboard/copyText'

/** By the number of quick successive copies. */
const COPY_COMBO_LABELS = [
  'copied',
  'copy-combo-double',
  'copy-combo-triple',
  'copy-combo-dominating',
  'copy-combo-rampage',
  'copy-combo-mega',
  'copy-combo-unstoppable',
  'copy-combo-godlike',
]
const COPY_COMBO_RESET_MS = 2000
const COPY_EASTER_EGG_MS = 6000
const EASTER_EGG_CHANCE = 1 / 12

export function useCopyCombo() {
  const { tap } = useHaptics()
  const count = refAutoReset(0, COPY_COMBO_RESET_MS)
  const showEasterEgg = refAutoReset(false, COPY_EASTER_EGG_MS)

  const isGodlikeCopy = computed(() => count.value >= COPY_COMBO_LABELS.length)
  const isComboActive = computed(() => count.value > 0 || showEasterEgg.value)
  const copyLabel = computed(() => {
    if (showEasterEgg.value) return 'UwU'
    const step = Math.min(count.value, COPY_COMBO_LABELS.length)
    return translate(COPY_COMBO_LABELS[step - 1] ?? 'copy')
  })

  async function copyWithCombo(text: string) {
    tap()
    if (!(await copyText(text))) return
    count.value++
    if (isGodlikeCopy.value || Math.random() < EASTER_EGG_CHANCE) showEasterEgg.value = true
  }

  return { copyLabel, copyWithCombo, isComboActive, isGodlikeCopy, showEasterEgg }
}
