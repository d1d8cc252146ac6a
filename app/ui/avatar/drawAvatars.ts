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
    return asDataUri(withBlinking(still, pace))
  })

/** Two Arabic initials would join into a word, and two East Asian ones are too wide. */
const ONE_INITIAL =
  /[\p{Script=Arabic}\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]/u

export const drawWorkspace = (name: string) =>
  once(`workspace ${name}`, () => {
    const sign = /\p{L}/u.test(name) ? undefined : firstSign(name)
    // The kit draws letters only, so a digit or emoji takes the place of one.
    const seed = sign ? `${name} A` : name
    const lettersVariant = sign || ONE_INITIAL.test(name) ? 'single' : 'double'
    const picture = new Avatar(initialsStyle, { seed, backgroundColorFill: 'solid', lettersVariant })
    return asDataUri(sign ? picture.toString().replace('>A<', `>${sign}<`) : picture.toString())
  })

const firstSign = (name: string) =>
  Array.from(new Intl.Segmenter().segment(name), ({ segment }) => segment).find((sign) =>
    /[\p{N}\p{So}]/u.test(sign),
  )

const asDataUri = (svg: string) => `data:image/svg+xml;charset=utf-8,${encodeURIComponent(svg)}`

/** Cached, since drawing takes milliseconds and many rows show the same person. */
function once(key: string, draw: () => string): string {
  const picture = drawn.get(key) ?? draw()
  drawn.set(key, picture)
  return picture
}
