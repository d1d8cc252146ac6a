/*
 * Carries the setup panel's surroundings to nested pieces by injection; without a provider,
 * useSetupFrame yields a frame that is not compact and has no element.
 */
import { type InjectionKey, inject, type Ref, ref } from 'vue'

interface SetupFrame {
  isCompact: Readonly<Ref<boolean>>
  /** Where panels move on the phone. */
  element: Readonly<Ref<HTMLElement | null>>
}

export const SETUP_FRAME: InjectionKey<SetupFrame> = Symbol('research-setup-frame')

export const CLOSE_SETUP_PANEL: InjectionKey<() => void> = Symbol('close-research-setup')

export const useSetupFrame = () => inject(SETUP_FRAME, { isCompact: ref(false), element: ref(null) })
