import { onMounted, shallowRef } from 'vue'
import { useUserAgent } from '../platform/useUserAgent'
import { type ChordLabelOptions, chordLabelParts } from './chordLabels'
import type { ShortcutChord } from './shortcutChord'

type KeyboardLayout = ChordLabelOptions['layout']
type LayoutNavigator = Navigator & { keyboard?: { getLayoutMap?: () => Promise<KeyboardLayout> } }

const layout = shallowRef<KeyboardLayout>()

/** Key labels of a chord in the user's keyboard layout. */
export function useChordLabels() {
  const { isApple } = useUserAgent()

  onMounted(async () => {
    // Without a layout map the fixed names are used.
    layout.value ??= await (navigator as LayoutNavigator).keyboard?.getLayoutMap?.().catch(() => undefined)
  })

  return {
    labels: (chord: ShortcutChord | null, options?: Pick<ChordLabelOptions, 'prefixKeyLabel'>) =>
      chord ? chordLabelParts(chord, { ...options, apple: isApple.value, layout: layout.value }) : [],
  }
}
