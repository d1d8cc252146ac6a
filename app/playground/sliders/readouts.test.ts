/*
 * Runs slider values through all the readouts at once and compares them with a table, including an
 * empty range and a value below the minimum.
 */
import { expect, it } from 'vitest'
import {
  heartRate,
  isVoltCellLit,
  STAGES,
  sliderState,
  stageName,
  temperature,
  voltReadout,
} from './readouts'

// At 42 the meter reaches 24 × 0.42 = 10.08, which passes the middle of ten cells. For 5 in 5 to 5
// the progress is 0, yet the maximum counts as reached. For 0 in 10 to 110 the progress is -0.1,
// so the pulse drops to 24 and the lowest stage applies.
it.each([
  // value, min, max, Volt, lit cells, bpm, °C, Comet, Eclipse
  [7, 0, 100, '007', 2, 51, -1, 'On the pad', 'Full daylight'],
  [20, 0, 100, '020', 5, 72, -39, 'On the pad', 'First contact'],
  [35, 0, 100, '035', 8, 96, -83, 'In orbit', 'First contact'],
  [42, 0, 100, '042', 10, 107, -103, 'In orbit', 'First contact'],
  [50, 0, 100, '050', 12, 120, -126, 'In orbit', 'Half shadow'],
  [70, 0, 100, '070', 17, 152, -185, 'Escape velocity', 'Half shadow'],
  [99, 0, 100, '099', 24, 198, -270, 'Escape velocity', 'Deep partial'],
  [100, 0, 100, 'OVR', 24, 200, -273, 'Interstellar', 'Totality'],
  [5, 5, 5, 'OVR', 0, 40, 20, 'Interstellar', 'Totality'],
  [0, 10, 110, '000', 0, 24, 49, 'On the pad', 'Full daylight'],
])('reads %d in %d to %d', (value, min, max, ...expected) => {
  const state = sliderState(value, min, max)
  const cells = Array.from({ length: 24 }, (_, cell) => isVoltCellLit(cell, state.progress))
  expect([
    voltReadout(value, state.atMax),
    cells.filter(Boolean).length,
    heartRate(state.progress),
    temperature(state.progress),
    stageName(STAGES.comet, state),
    stageName(STAGES.eclipse, state),
  ]).toEqual(expected)
})
