import { refAutoReset } from '@vueuse/core'
import { computed, ref } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { useHaptics } from '@/foundation/preferences/useHaptics'
import { errorText } from '@/ui/errors/errorText'
import { useFileSave } from '@/ui/files/useFileSave'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import { fileNameForFence } from './fenceInfo'

const DOWNLOAD_DONE_MS = 1600

export function useCodeDownload() {
  const { tap } = useHaptics()
  const { toast } = useHapticToast()
  const { saveFile } = useFileSave()
  const isDownloading = ref(false)
  const isDownloaded = refAutoReset(false, DOWNLOAD_DONE_MS)
  const downloadLabel = computed(() => translate(isDownloaded.value ? 'downloaded' : 'download'))

  async function downloadCode(code: string, fenceInfo: string) {
    if (isDownloading.value) return
    isDownloading.value = true
    tap()
    try {
      const name = fileNameForFence(fenceInfo)
      // Excel garbles Persian without a byte order mark, which scripts take for a part of the first column's name.
      const mark = name.endsWith('.csv') && /\P{ASCII}/u.test(code) ? '\ufeff' : ''
      const file = new Blob([mark, code], { type: 'text/plain;charset=utf-8' })
      const { status } = await saveFile(file, name, { nativeFolder: 'Zorvan/code' })
      if (status !== 'saved') return
      isDownloaded.value = true
    } catch (error) {
      toast.error(errorText(error))
    } finally {
      isDownloading.value = false
    }
  }

  return { downloadLabel, isDownloaded, isDownloading, downloadCode }
}
