import type { PluginKey } from '@tiptap/pm/state'
import { exitSuggestion, type SuggestionOptions } from '@tiptap/suggestion'
import { VueRenderer } from '@tiptap/vue-3'
import type { Component } from 'vue'

type Render = NonNullable<SuggestionOptions['render']>

/** Carried by the composer's root; menus open above it. */
const SUGGESTIONS_ANCHOR = 'data-composer-suggestions-anchor'

/** Mounts a menu into the composer. The editor keeps the focus and hands its keys to the menu. */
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
        // A press outside closes the menu before the pressed thing reacts.
        onPress = ({ target }) => {
          const isInside =
            target instanceof Node && (mounted.element?.contains(target) || field.contains(target))
          if (!isInside) exitSuggestion(props.editor.view, pluginKey)
        }
        document.addEventListener('pointerdown', onPress, true)
      },
      onUpdate: (props) => renderer?.updateProps(props),
      onKeyDown: (props) =>
        props.event.key === 'Escape' ? false : (renderer?.ref?.onKeyDown?.(props) ?? false),
      onExit() {
        if (onPress) document.removeEventListener('pointerdown', onPress, true)
        renderer?.element?.remove()
        renderer?.destroy()
        renderer = undefined
      },
    }
  }
