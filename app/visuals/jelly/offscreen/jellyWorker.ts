import { JELLY_VIEW_BOX } from '../jellyArtwork'
import { parseViewBox, RAMP_SECONDS, smoothstep } from '../jellyPlayback'
import { drawJelly } from './drawJelly'
import { IDLE_LOOKS, type IdleLookKey } from './idleLooks'

export interface JellyScene {
  canvas: OffscreenCanvas
  state: IdleLookKey
  color: string
  speed: number
  /** The side of the view box on the canvas, in device pixels. It lies in the middle. */
  side: number
}

let drawFrame: () => void
let frameRequest = 0

// The scene comes first, then whether the canvas is on screen.
addEventListener('message', ({ data }: MessageEvent<JellyScene | boolean>) => {
  cancelAnimationFrame(frameRequest)
  if (typeof data === 'object') drawFrame = createFrameDrawer(data)
  else if (data) play()
})

function play() {
  drawFrame()
  frameRequest = requestAnimationFrame(play)
}

function createFrameDrawer({ canvas, state, color, speed, side }: JellyScene) {
  const context = canvas.getContext('2d')!
  const look = IDLE_LOOKS[state]
  const { minX, minY, w, h } = parseViewBox(look.viewBox ?? JELLY_VIEW_BOX)
  const scale = side / Math.max(w, h)

  const startedAt = performance.now()
  const clock = Math.random() * 40

  return () => {
    const seconds = (performance.now() - startedAt) / 1000
    context.resetTransform()
    context.clearRect(0, 0, canvas.width, canvas.height)
    context.translate(canvas.width / 2, canvas.height / 2)
    context.scale(scale, scale)
    context.translate(-minX - w / 2, -minY - h / 2)
    drawJelly(context, look, color, clock + seconds * speed, smoothstep(Math.min(1, seconds / RAMP_SECONDS)))
  }
}
