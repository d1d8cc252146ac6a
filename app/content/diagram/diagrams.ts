import type { DiagramRequest } from './diagramFrame'

const REMEMBERED = 60
/** Time limit once the iframe has loaded or failed. Without a message it shows an error page. */
const READY_MS = 3_000
const DRAWING_MS = 60_000

const drawn = new Map<string, string>()
let frame: Promise<HTMLIFrameElement> | undefined

/** Returns a cached drawing, so that a diagram keeps its height when it scrolls back into view. */
export function rememberedDiagram(text: string, isDark: boolean): string | undefined {
  return drawn.get(`${isDark}${text}`)
}

/** Preloads the renderer. */
export function prepareDiagrams() {
  frame ??= openFrame()
  // Drops a failed frame; the next diagram opens a new one.
  frame.catch(() => {
    frame = undefined
  })
  return frame
}

/**
 * Renders a diagram to SVG, or null on failure. Rendering blocks for up to a second and needs the DOM to
 * measure text, so it runs in a hidden iframe (`diagram-frame.html`) instead of a worker.
 */
export async function requestDiagram(request: DiagramRequest): Promise<string | null> {
  const svg = await prepareDiagrams().then(
    (element) => ask(element, request),
    () => null,
  )
  if (!svg) return null
  if (drawn.size >= REMEMBERED) drawn.delete(drawn.keys().next().value!)
  drawn.set(`${request.isDark}${request.text}`, svg)
  return svg
}

function ask(element: HTMLIFrameElement, request: DiagramRequest) {
  return new Promise<string | null>((resolve) => {
    // Limits the time, so that one diagram can't block all others.
    const stuck = setTimeout(() => {
      if (element.isConnected) frame = undefined
      element.remove()
      resolve(null)
    }, DRAWING_MS)
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = ({ data }) => {
      clearTimeout(stuck)
      port1.close()
      resolve(data)
    }
    element.contentWindow?.postMessage(request, location.origin, [port2])
  })
}

function openFrame() {
  const element = document.createElement('iframe')
  element.src = '/diagram-frame.html'
  element.className = 'diagram-frame'
  const listening = new AbortController()
  return new Promise<HTMLIFrameElement>((resolve, reject) => {
    addEventListener(
      'message',
      ({ source }) => source === element.contentWindow && resolve(element),
      listening,
    )
    const limitTime = () => setTimeout(reject, READY_MS)
    element.onload = limitTime
    // Firefox has no event for a frame that can't be loaded.
    fetch(element.src).catch(limitTime)
    document.body.append(element)
  })
    .catch(() => {
      element.remove()
      throw new Error('The frame for diagrams did not load')
    })
    .finally(() => listening.abort())
}
