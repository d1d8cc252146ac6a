/*
 * Fills the canvas with a repeating tile that is redrawn only when its pattern, size, pixel ratio
 * or colours change, and is otherwise just shifted along with the map's origin.
 */
import {
  BRAIN_MAP_BACKGROUND_TILES,
  type BrainMapBackground,
  type BrainMapGroundColors,
  createTilePattern,
  snapBrainMapPeriod,
  tileSide,
} from './tiles'

/** Paints the background pattern, which follows pan and zoom. */
export function createGroundPainter() {
  let cached: { key: string; pattern: CanvasPattern | null } | undefined

  return (context: CanvasRenderingContext2D, ground: BrainMapBackground, colors: BrainMapGroundColors) => {
    if (ground === 'none') return
    const { a: deviceScale, e: originX, f: originY } = context.getTransform()
    const ratio = Math.max(1, devicePixelRatio)
    const side = tileSide(
      ground,
      snapBrainMapPeriod(BRAIN_MAP_BACKGROUND_TILES[ground].period, deviceScale, ratio),
    )
    // A scale of 0 makes the side NaN.
    if (!Number.isFinite(side)) return

    const key = [ground, side, ratio, colors.field, colors.accent].join()
    // A failed pattern is cached as null too, so it isn't tried again in each frame.
    if (cached?.key !== key)
      cached = { key, pattern: createTilePattern(context, { ground, side, ratio, colors }) }
    if (!cached.pattern) return
    // Whole pixels keep the grid's lines sharp.
    cached.pattern.setTransform({ e: Math.round(originX) % side, f: Math.round(originY) % side })
    // The fill is in device pixels and leaves the transform reset, so the caller has to set its
    // own afterwards.
    context.resetTransform()
    context.fillStyle = cached.pattern
    context.fillRect(0, 0, context.canvas.width, context.canvas.height)
  }
}
