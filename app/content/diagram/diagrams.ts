import type { DiagramRequest } from './diagramFrame'

const REMEMBERED = 60
/** After its page has loaded. A frame that says nothing by then shows an error page. */
const READY_MS = 3_000
const DRAWING_MS = 60_000

const drawn = new Map<string, string>()
let frame: Promise<HTMLIFrameElement> | undefined

/** An earlier drawing, so that a diagram that comes back into view keeps its height. */
export function rememberedDiagram(text: string, isDark: boolean): string | undefined {
  return drawn.get(`${isDark}${text}`)
}

/** Loads what draws, ahead of the first diagram. */
export function prepareDiagrams() {
  frame ??= openFrame()
  // Drops a failed frame; the next diagram opens a new one.
  frame.catch(() => {
    frame = undefined
  })
  return frame
}

/**
 * The drawing as SVG, or null when there is none to be had. Drawing takes up to a second in one piece and has to
 * measure words, which no worker can: it happens in a hidden frame, see `diagram-frame.html`.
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
    // A diagram that never ends must not keep all later ones waiting.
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
    element.onload = () => setTimeout(reject, READY_MS)
    document.body.append(element)
  })
    .catch(() => {
      element.remove()
      throw new Error('The frame for diagrams did not load')
    })
    .finally(() => listening.abort())
}
