import type { Connect, Plugin } from 'vite'

/** Serves the page in which diagrams are drawn with the header that gives it a process of its own. */
export function diagramFrame(): Plugin {
  const isolate = ({ middlewares }: { middlewares: Connect.Server }) => {
    middlewares.use('/diagram-frame.html', (_request, response, next) => {
      response.setHeader('Document-Isolation-Policy', 'isolate-and-credentialless')
      next()
    })
  }
  return {
    name: 'zorvan:diagram-frame',
    configureServer: isolate,
    configurePreviewServer: isolate,
  }
}
