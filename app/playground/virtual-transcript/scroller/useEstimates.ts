/*
 * Builds the reactive setting under which row heights are estimated and hands it to
 * `useRowHeights`. The caller gets those heights along with `observeWidth`, from the same source
 * as the column width in the setting.
 */
import { computed } from 'vue'
import { useColumnWidth } from '@/conversation/transcript/scroller/useColumnWidth'
import { useRowHeights } from '@/conversation/transcript/scroller/useRowHeights'
import { useChatWidth } from '@/conversation/transcript/useChatWidth'
import { useChatFont } from '@/foundation/fonts/chatFonts'
import {
  getTranscriptViewportWidth,
  setTranscriptViewportWidth,
} from '@/server-state/messages/transcriptSnapshots'
import { useIsMobile } from '@/ui/layout/useIsMobile'

const WIDTH_BUCKET_PX = 20

/** The product's height estimates. Remembered heights stay valid while the width keeps to its bucket. */
export function useEstimates({ isDark }: { isDark: () => boolean }) {
  const isPhone = useIsMobile()
  const { latinFont, arabicFont, localeFont } = useChatFont()
  const { columnWidth, observeWidth } = useColumnWidth({
    maxWidth: useChatWidth().maxWidthPx,
    rememberedWidth: getTranscriptViewportWidth(),
    remember: setTranscriptViewportWidth,
  })
  // Rounding to the nearest 20 gives 700 for widths from 690 to just under 710, so a small resize
  // leaves the setting's width as it was.
  const setting = computed(() => ({
    columnWidth: Math.round(columnWidth.value / WIDTH_BUCKET_PX) * WIDTH_BUCKET_PX,
    isPhone: isPhone.value,
    isDark: isDark(),
    codeRenderer: 'enhanced',
    readOnly: false,
    fonts: [latinFont.value, arabicFont.value, localeFont.value ?? '-'].join('/'),
  }))
  return { heights: useRowHeights(setting), observeWidth }
}
