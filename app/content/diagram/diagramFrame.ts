// Runs in the frame. It shares no code with the page: that would bring the whole chat in with it.
import '@/foundation/loading/missingFunctions'
import './diagramFont.css'
import { drawDiagram } from './drawDiagram'

/** Comes with a port, on which the SVG is answered, or null when the text isn't a diagram. */
export interface DiagramRequest {
  text: string
  isDark: boolean
}

addEventListener('message', async ({ origin, data, ports: [port] }: MessageEvent<DiagramRequest>) => {
  if (origin !== location.origin || !port) return
  port.postMessage(await drawDiagram(data.text, data.isDark).catch(() => null))
})
parent.postMessage('ready', location.origin)
