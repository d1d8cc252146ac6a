import { Avatar, Style } from '@dicebear/core'
import type { AvatarPace } from '../userAvatarSrc'
import { userAvatarStyle } from '../userAvatarStyle'
import { initialsStyle } from './initialsStyle'

const person = new Style(userAvatarStyle)
const drawn = new Map<string, string>()

export const drawPerson = (seed: string, pace: AvatarPace) =>
  once(`person ${pace} ${seed}`, () =>
    new Avatar(person, { seed, backgroundColorFill: 'linear', animationVariant: pace }).toDataUri(),
  )

export const drawWorkspace = (name: string) =>
  once(`workspace ${name}`, () =>
    new Avatar(initialsStyle, { seed: name, backgroundColorFill: 'solid' }).toDataUri(),
  )

/** A drawing takes milliseconds and is the same for every row that shows the person. */
function once(key: string, draw: () => string): string {
  const picture = drawn.get(key) ?? draw()
  drawn.set(key, picture)
  return picture
}
