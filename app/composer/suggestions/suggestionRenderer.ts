import type { PluginKey } from '@tiptap/pm/state'
import { exitSuggestion, type SuggestionOptions } from '@tiptap/suggestion'
import { VueRenderer } from '@tiptap/vue-3'
import type { Component } from 'vue'

type Render = NonNullable<SuggestionOptions['render']>

/** On the composer's root. Menus open above it. */
const SUGGESTIONS_ANCHOR = 'data-composer-suggestions-anchor'

const SHOWN_ROW = '[role="option"]:not([hidden])'

/** Renders a suggestion menu. The editor keeps the focus and forwards its key events. */
export const createSuggestionRenderer =
  (menu: Component, pluginKey: PluginKey, extraProps?: object): Render =>
  () => {
    let renderer: VueRenderer | undefined
    let onPress: ((event: PointerEvent) => void) | undefined

    return {
      onStart(props) {
        const field = props.editor.view.dom
        const anchor = field.closest(`[${SUGGESTIONS_ANCHOR}]`)
        if (!anchor) return
        const mounted = new VueRenderer(menu, { props: { ...props, ...extraProps }, editor: props.editor })
        renderer = mounted
        if (mounted.element) anchor.append(mounted.element)
        // Closes the menu on a press outside, before the target handles it.
        onPress = ({ target }) => {
          const isInside =
            target instanceof Node && (mounted.element?.contains(target) || field.contains(target))
          if (!isInside) exitSuggestion(props.editor.view, pluginKey)
        }
        document.addEventListener('pointerdown', onPress, true)
      },
      onUpdate: (props) => renderer?.updateProps(props),
      onKeyDown(props) {
        const { key, shiftKey } = props.event
        if (key === 'Escape') return false
        // While rows are shown, no Enter sends the text, even if none can be chosen.
        const isHeld = key === 'Enter' && !shiftKey && !!renderer?.element?.querySelector(SHOWN_ROW)
        return renderer?.ref?.onKeyDown?.(props) || isHeld
      },
      onExit() {
        if (onPress) document.removeEventListener('pointerdown', onPress, true)
        renderer?.element?.remove()
        renderer?.destroy()
        renderer = undefined
      },
    }
  }
