import { computed, onScopeDispose, shallowRef, watch } from 'vue'
import type { PacingProfile } from './markdownProfile'
import { charactersDue, wholeCharacters } from './pacing'

interface Options {
  text: () => string
  isPaced: () => boolean
  profile: () => PacingProfile
}

/** Reveals streamed text at a steady pace instead of in bursts. */
export function usePacedText({ text, isPaced, profile }: Options) {
  // A remounted row continues where it was instead of starting over.
  const isNew = isPaced() && text().length <= profile().maxCharsPerCommit
  const shown = shallowRef(isNew ? 0 : text().length)
  let frame = 0
  let lastCommit = 0
  let owed = 0

  function follow() {
    const { length } = text()
    // Hidden pages get no animation frames.
    if (!isPaced() || document.hidden || shown.value > length) shown.value = length
    if (shown.value === length) return
    if (frame) return
    const now = performance.now()
    lastCommit = shown.value === 0 ? now + profile().startDelayMs : Math.max(lastCommit, now - 1000 / 60)
    frame = requestAnimationFrame(reveal)
  }

  function reveal(now: number) {
    frame = 0
    const { maxCommitFps } = profile()
    const elapsed = now - lastCommit
    // Frames come a little early or late.
    if (elapsed >= 1000 / maxCommitFps - 2) {
      owed += charactersDue(text().length - shown.value, elapsed, profile())
      const whole = Math.floor(owed)
      owed -= whole
      lastCommit = now
      if (whole > 0) shown.value = Math.min(wholeCharacters(text(), shown.value + whole), text().length)
    }
    if (shown.value < text().length) frame = requestAnimationFrame(reveal)
  }

  watch([text, isPaced], follow, { immediate: true })
  onScopeDispose(() => cancelAnimationFrame(frame))

  return {
    shownText: computed(() => text().slice(0, shown.value)),
    isCaughtUp: computed(() => shown.value >= text().length),
  }
}
