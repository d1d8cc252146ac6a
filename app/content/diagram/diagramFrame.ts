// Runs in the iframe. Import no app code here, which would load the whole chat.
import '@/foundation/loading/missingFunctions'
import './diagramFont.css'
import { drawDiagram } from './drawDiagram'

/** Sent with a `MessagePort`, which returns the SVG, or null for invalid diagrams. */
export interface DiagramRequest {
  text: string
  isDark: boolean
}

addEventListener('message', async ({ origin, data, ports: [port] }: MessageEvent<DiagramRequest>) => {
  if (origin !== location.origin || !port) return
  port.postMessage(await drawDiagram(data.text, data.isDark).catch(() => null))
})
parent.postMessage('ready', location.origin)
