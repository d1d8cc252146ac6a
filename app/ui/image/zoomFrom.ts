import { prefersReducedMotion } from '@/foundation/preferences/reducedMotion'

/** Animates an image from its thumbnail's position. */
export function zoomFrom(origin: DOMRect | undefined, image: HTMLElement) {
  if (!origin || prefersReducedMotion()) return
  const place = image.getBoundingClientRect()
  if (!place.width || !place.height) return
  const x = origin.x + origin.width / 2 - (place.x + place.width / 2)
  const y = origin.y + origin.height / 2 - (place.y + place.height / 2)
  image.animate(
    [
      { transform: `translate(${x}px, ${y}px) scale(${origin.width / place.width})`, opacity: 0.5 },
      { transform: 'translate(0, 0) scale(1)', opacity: 1 },
    ],
    { duration: 360, easing: 'cubic-bezier(0.22, 1, 0.36, 1)' },
  )
}
