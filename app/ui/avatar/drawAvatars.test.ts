import { expect, test } from 'vitest'
import { drawPerson, drawWorkspace } from './drawAvatars'

test.each(['0', 'mina', 'd41d8cd9'])('the robot of %s blinks and smiles by timed changes alone', (seed) => {
  const moving = decodeURIComponent(drawPerson(seed, 'medium'))
  for (const part of ['er5', 'msm', 'mlg']) expect(moving).toMatch(new RegExp(`${part}"[^>]*><set `))
  expect(moving).not.toContain('@keyframes')
  expect(decodeURIComponent(drawPerson(seed, 'none'))).not.toContain('<set ')
})

test.each([
  ['کارگاه سفال', 'ک'],
  ['佐藤 美咲', '佐'],
  ['Design team', 'DT'],
  ['۱۴۰۳', '۱'],
  ['👩‍🎨🎉', '👩‍🎨'],
])('the picture of %s shows %s', (name, initials) => {
  expect(decodeURIComponent(drawWorkspace(name))).toMatch(new RegExp(`>${initials}<`))
})
