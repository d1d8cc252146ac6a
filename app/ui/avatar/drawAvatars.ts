import { Avatar, Style } from '@dicebear/core'
import { initialsStyle } from './initialsStyle'
import type { AvatarPace } from './userAvatarSrc'
import { userAvatarStyle } from './userAvatarStyle'
import { withBlinking } from './withBlinking'

const person = new Style(userAvatarStyle)
const drawn = new Map<string, string>()

export const drawPerson = (seed: string, pace: AvatarPace) =>
  once(`person ${pace} ${seed}`, () => {
    const still = new Avatar(person, {
      seed,
      backgroundColorFill: 'linear',
      animationVariant: 'none',
    }).toString()
    return `data:image/svg+xml;charset=utf-8,${encodeURIComponent(withBlinking(still, pace))}`
  })

/** Two Arabic initials would join into a word, and two East Asian ones are too wide. */
const ONE_INITIAL =
  /[\p{Script=Arabic}\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]/u

export const drawWorkspace = (name: string) =>
  once(`workspace ${name}`, () => {
    const lettersVariant = ONE_INITIAL.test(name) ? 'single' : 'double'
    return new Avatar(initialsStyle, { seed: name, backgroundColorFill: 'solid', lettersVariant }).toDataUri()
  })

/** Cached, since drawing takes milliseconds and many rows show the same person. */
function once(key: string, draw: () => string): string {
  const picture = drawn.get(key) ?? draw()
  drawn.set(key, picture)
  return picture
}
