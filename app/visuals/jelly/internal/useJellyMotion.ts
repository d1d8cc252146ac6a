/*
 * Runs a mascot's animation while it is visible and stops it otherwise. One watcher owns the
 * lifecycle: a change of state, element, size or speed ends the current run and may start a new
 * one, with the body handed to `playJellyMotion` and the rest drawn per frame. `clock` lives on
 * across runs so that the movement resumes where it stopped, while `sinceStart` begins anew to
 * fade the motion in.
 */
import { useDocumentVisibility, useIntersectionObserver, useRafFn } from '@vueuse/core'
import { computed, onScopeDispose, type Ref, ref, watch } from 'vue'
import { useReducedMotion } from '@/foundation/preferences/reducedMotion'
import { playJellyMotion, RAMP_SECONDS, smoothstep, type ViewBox } from '../jellyPlayback'
import type { JellyLook } from './JellyStateSpec'

interface JellyMotionOptions {
  element: Readonly<Ref<SVGSVGElement | null>>
  /** What stands still while the body moves. */
  scenery: Readonly<Ref<SVGGElement | null>>
  look: () => JellyLook
  viewBox: () => ViewBox
  size: () => number
  speed: () => number
  desync: boolean
  isResting: () => boolean
  start: () => void
  draw: (t: number, intensity: number) => void
  drawStill: () => void
}

/** Animates a visible mascot: the body with the Web Animations API, the rest frame by frame. */
export function useJellyMotion(options: JellyMotionOptions) {
  const { element, scenery } = options
  const reducedMotion = useReducedMotion()
  const visibility = useDocumentVisibility()
  const isOnScreen = ref(true)
  useIntersectionObserver(element, (entries) => {
    isOnScreen.value = entries.some(({ isIntersecting }) => isIntersecting)
  })

  let clock = options.desync ? Math.random() * 40 : 0
  let sinceStart = 0
  let stopBody: (() => void) | undefined

  const frames = useRafFn(
    ({ delta }) => {
      // Limits a long frame to 50 ms, so a stall of 400 ms doesn't make the mascot jump.
      const passed = Math.min(delta, 50) / 1000
      clock += passed * options.speed()
      sinceStart += passed
      options.draw(clock, smoothstep(Math.min(1, sinceStart / RAMP_SECONDS)))
    },
    { immediate: false },
  )

  const isStill = computed(() => reducedMotion.value || options.isResting())
  const isActive = computed(() => !isStill.value && visibility.value === 'visible' && isOnScreen.value)
  watch(
    [isActive, isStill, element, scenery, options.look, options.viewBox, options.size, options.speed],
    () => {
      stopBody?.()
      stopBody = undefined
      // When merely hidden, the mascot gets no new drawing; the still picture is for reduced
      // motion or rest.
      if (!isActive.value) {
        frames.pause()
        if (isStill.value) options.drawStill()
        return
      }
      sinceStart = 0
      // The watcher runs after the DOM update, so `start` can look up the new markup before the
      // first draw.
      options.start()
      if (element.value)
        stopBody = playJellyMotion(
          element.value,
          options.look().program,
          options.viewBox(),
          options.size(),
          clock,
          options.speed(),
          scenery.value,
        )
      frames.resume()
    },
    { flush: 'post', immediate: true },
  )
  onScopeDispose(() => stopBody?.())
}
