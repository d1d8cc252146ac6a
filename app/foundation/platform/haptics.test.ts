import { expect, test } from 'vitest'
import { createHapticPlayer } from './haptics'

function player() {
  const felt: string[] = []
  const clock = { now: 1000 }
  const switches = { enabled: true, visible: true }
  const note = (name: string) => async (detail?: string) =>
    void felt.push(detail ? `${name} ${detail}` : name)
  const haptics = createHapticPlayer({
    platform: 'ios',
    bridge: {
      impact: note('impact'),
      notification: note('notification'),
      selectionStart: note('start'),
      selectionChanged: note('changed'),
      selectionEnd: note('end'),
    },
    isEnabled: () => switches.enabled,
    isVisible: () => switches.visible,
    now: () => clock.now,
  })
  return { haptics, felt, clock, switches }
}

test.each([
  [
    'a burst is felt once',
    [
      ['tap', 0],
      ['tap', 30],
      ['success', 10],
    ],
    ['impact LIGHT'],
  ],
  [
    'the end of a stopped answer is silent for 5 s',
    [
      ['stop', 0],
      ['streamDone', 4000],
    ],
    ['impact MEDIUM'],
  ],
  [
    'and felt after it',
    [
      ['stop', 0],
      ['streamDone', 6000],
    ],
    ['impact MEDIUM', 'impact MEDIUM'],
  ],
  [
    'a new question ends the silence',
    [
      ['stop', 0],
      ['send', 100],
      ['streamDone', 100],
    ],
    ['impact MEDIUM', 'impact LIGHT', 'impact MEDIUM'],
  ],
  [
    'even when it was itself too quick to be felt',
    [
      ['stop', 0],
      ['send', 20],
      ['streamDone', 100],
    ],
    ['impact MEDIUM', 'impact MEDIUM'],
  ],
  [
    'a stop too quick to be felt silences nothing',
    [
      ['tap', 0],
      ['stop', 20],
      ['streamDone', 100],
    ],
    ['impact LIGHT', 'impact MEDIUM'],
  ],
] as [string, [string, number][], string[]][])('%s', (_, events, expected) => {
  const { haptics, felt, clock } = player()
  for (const [event, wait] of events) {
    clock.now += wait
    haptics.play(event)
  }
  expect(felt).toEqual(expected)
})

test('switched off, only a gesture that had begun is ended', () => {
  const { haptics, felt, switches } = player()
  haptics.selectionStart()
  switches.enabled = false
  haptics.tap()
  haptics.selectionChanged()
  haptics.selectionEnd()
  haptics.selectionStart()
  expect(felt).toEqual(['start', 'end'])
})
