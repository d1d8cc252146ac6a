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

/** Two initials of the Arabic script join into a word, some of them rude; two of the East Asian ones are too wide. */
const ONE_INITIAL =
  /[\p{Script=Arabic}\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]/u

export const drawWorkspace = (name: string) =>
  once(`workspace ${name}`, () => {
    const lettersVariant = ONE_INITIAL.test(name) ? 'single' : 'double'
    return new Avatar(initialsStyle, { seed: name, backgroundColorFill: 'solid', lettersVariant }).toDataUri()
  })

/** A drawing takes milliseconds and is the same for every row that shows the person. */
function once(key: string, draw: () => string): string {
  const picture = drawn.get(key) ?? draw()
  drawn.set(key, picture)
  return picture
}
