const SIDE = 128

type Stops = [offset: number, opacity: number][]

/** Pre-rendered images, which are much faster than a gradient or shadow per disc. */
export const createLighting = (glowColor: string) => ({
  /** Behind hubs and emphasised nodes. */
  glow: radialImage(glowColor, 0.5, [
    [0, 1],
    [0.2, 0.6],
    [0.45, 0.22],
    [0.7, 0.06],
    [1, 0],
  ]),
  /** On top of a disc. */
  sheen: radialImage('white', 0.28, [
    [0, 0.3],
    [0.55, 0.1],
    [1, 0],
  ]),
})

function radialImage(color: string, focus: number, stops: Stops) {
  const canvas = Object.assign(document.createElement('canvas'), { width: SIDE, height: SIDE })
  const context = canvas.getContext('2d')
  if (!context) return canvas
  const middle = SIDE / 2
  const gradient = context.createRadialGradient(SIDE * focus, SIDE * focus, 0, middle, middle, middle)
  for (const [offset, opacity] of stops) gradient.addColorStop(offset, `rgb(0 0 0 / ${opacity})`)
  context.fillStyle = gradient
  context.fillRect(0, 0, SIDE, SIDE)
  context.globalCompositeOperation = 'source-in'
  context.fillStyle = color
  context.fillRect(0, 0, SIDE, SIDE)
  return canvas
}
