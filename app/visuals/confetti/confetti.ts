import type { Options } from 'canvas-confetti'
import { prefersReducedMotion } from '@/foundation/preferences/reducedMotion'

const LAYER = 9999
const between = (from: number, to: number) => from + Math.random() * (to - from)

/** Full-window confetti presets. They do nothing with reduced motion. */
export const confetti = {
  fireConfetti: (x = 0.5, y = 0.5) =>
    celebrate((fire) => fire({ particleCount: 100, spread: 70, origin: { x, y } })),

  realisticConfetti: () =>
    celebrate((fire) => {
      const share = (part: number, more: Options) =>
        fire({ origin: { y: 0.7 }, particleCount: Math.floor(200 * part), ...more })
      share(0.25, { spread: 26, startVelocity: 55 })
      share(0.2, { spread: 60 })
      share(0.35, { spread: 100, decay: 0.91, scalar: 0.8 })
      share(0.1, { spread: 120, startVelocity: 25, decay: 0.92, scalar: 1.2 })
      share(0.1, { spread: 120, startVelocity: 45 })
    }),

  sidesConfetti: () => celebrate((fire) => fromBothSides(fire)),
  schoolPrideConfetti: () => celebrate((fire) => fromBothSides(fire, ['#bb0000', '#ffffff'])),

  randomConfetti: () =>
    celebrate((fire) =>
      fire({
        angle: between(0, 360),
        spread: between(50, 150),
        particleCount: Math.floor(between(50, 150)),
        origin: { x: Math.random(), y: Math.random() - 0.2 },
      }),
    ),

  starsConfetti: () =>
    celebrate((fire) => {
      const volley = () => {
        const stars: Options = {
          spread: 360,
          ticks: 50,
          gravity: 0,
          decay: 0.94,
          startVelocity: 30,
          colors: ['FFE400', 'FFBD00', 'E89400', 'FFCA6C', 'FDFFB8'],
        }
        fire({ ...stars, particleCount: 40, scalar: 1.2, shapes: ['star'] })
        fire({ ...stars, particleCount: 10, scalar: 0.75, shapes: ['circle'] })
      }
      for (const delay of [0, 100, 200]) setTimeout(volley, delay)
    }),

  fireworksConfetti: () =>
    celebrate((fire) => {
      const end = Date.now() + 3000
      const timer = setInterval(() => {
        const left = end - Date.now()
        if (left <= 0) return clearInterval(timer)
        for (const [from, to] of [
          [0.1, 0.3],
          [0.7, 0.9],
        ] as const)
          fire({
            startVelocity: 30,
            spread: 360,
            ticks: 60,
            particleCount: Math.floor((left / 3000) * 50),
            origin: { x: between(from, to), y: Math.random() - 0.2 },
          })
      }, 250)
    }),

  snowConfetti: () =>
    celebrate((fire) =>
      everyFrame(5000, () =>
        fire({
          particleCount: 1,
          startVelocity: 0,
          ticks: 200,
          gravity: 0.4,
          scalar: 0.8,
          drift: between(-0.5, 0.5),
          colors: ['#ffffff'],
          shapes: ['circle'],
          origin: { x: Math.random(), y: Math.random() * 0.1 },
        }),
      ),
    ),
}

type Fire = (options: Options) => void

async function celebrate(show: (fire: Fire) => void) {
  if (prefersReducedMotion()) return
  const { default: fire } = await import('canvas-confetti')
  show((options) => void fire({ zIndex: LAYER, ...options }))
}

function fromBothSides(fire: Fire, colors?: string[]) {
  everyFrame(3000, () => {
    fire({ particleCount: 2, angle: 60, spread: 55, origin: { x: 0 }, ...(colors && { colors }) })
    fire({ particleCount: 2, angle: 120, spread: 55, origin: { x: 1 }, ...(colors && { colors }) })
  })
}

function everyFrame(milliseconds: number, run: () => void) {
  const end = Date.now() + milliseconds
  const frame = () => {
    run()
    if (Date.now() < end) requestAnimationFrame(frame)
  }
  frame()
}
