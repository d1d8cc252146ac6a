import { svgMaskImage } from '@/brain/avatar/masks'
import { CIRCUIT_48, LOBES_48, SPARKLE_48 } from './brainOutlines'

interface BrainFaceMask {
  maskImage: string
  overlayImage?: string
  /** Percent left free on each side of the face. */
  faceInset: number
}

const HEMISPHERE =
  'M46.8 6A10 10 0 0 0 28.4 10.5A10.2 10.2 0 0 0 13.6 22.9A10.4 10.4 0 0 0 5.4 41A10.5 10.5 0 0 0 5.4 61' +
  'A10.4 10.4 0 0 0 13.6 79.1A10.2 10.2 0 0 0 28.4 91.5A10 10 0 0 0 46.8 96Z'

/** They close the fissure behind a face, which it would cut in two, and leave a round notch at each end. */
const LOBES_BRIDGE = 'M21 13h1.5a1.5 1.5 0 0 0 3 0H27v27.5h-1.5a1.5 1.5 0 0 0-3 0H21Z'
const HEMISPHERES_BRIDGE = 'M45 22h1.8a3.2 3.2 0 0 0 6.4 0H55v69h-1.8a3.2 3.2 0 0 0-6.4 0H45Z'

/** Each fold runs from the fissure's top, around through `outerX`, to its bottom. */
const GYRI = [
  { fissureX: 40.8, outerX: 12, top: 17.3, bottom: 84.5 },
  { fissureX: 42.4, outerX: 22.9, top: 28.2, bottom: 71.7 },
  { fissureX: 43.7, outerX: 32.6, top: 40.2, bottom: 64.5 },
  { fissureX: 59, outerX: 87.5, top: 16.3, bottom: 82 },
  { fissureX: 57.6, outerX: 77.2, top: 30.6, bottom: 74.4 },
  { fissureX: 56.4, outerX: 67.3, top: 37.8, bottom: 62.7 },
]

const path = (data: string, attributes = '') => `<path d="${data}" ${attributes}/>`

export const BRAIN_FACE_MASKS: Record<'lobes' | 'hemis' | 'circuit' | 'sparkle', BrainFaceMask> = {
  lobes: {
    maskImage: svgMaskImage('4.5 2.5 39 43', path(LOBES_48) + path(LOBES_BRIDGE), true),
    faceInset: 13,
  },
  hemis: {
    maskImage: svgMaskImage(
      '0 0 100 100',
      path(HEMISPHERE) + path(HEMISPHERE, 'transform="matrix(-1 0 0 1 100 0)"') + path(HEMISPHERES_BRIDGE),
    ),
    overlayImage: svgMaskImage(
      '0 0 100 100',
      path(
        GYRI.map(gyrus).join(''),
        'fill="none" stroke="#000" stroke-width="2.4" stroke-linecap="round" stroke-linejoin="round"',
      ),
    ),
    faceInset: 15,
  },
  circuit: { maskImage: svgMaskImage('4.5 2.5 39 43', path(CIRCUIT_48), true), faceInset: 0 },
  sparkle: { maskImage: svgMaskImage('4 1 43 43', path(SPARKLE_48)), faceInset: 0 },
}

/** Half an ellipse of 25 points that meanders in and out. */
function gyrus({ fissureX, outerX, top, bottom }: (typeof GYRI)[number]): string {
  const points = Array.from({ length: 25 }, (_, index) => {
    const angle = (index / 24) * Math.PI
    const reach = 1 + 0.07 * Math.sin(12 * angle)
    const x = fissureX + (outerX - fissureX) * Math.sin(angle) * reach
    const y = (top + bottom - (bottom - top) * Math.cos(angle) * reach) / 2
    return `${x.toFixed(1)} ${y.toFixed(1)}`
  })
  return `M${points.join('L')}`
}
