import type { Plugin } from 'vite'

/** `vite preview` treats `assets/` as a real host does: browsers keep them for good, and a missing one is a 404. */
export function lastingAssets(): Plugin {
  return {
    name: 'zorvan:lasting-assets',
    configurePreviewServer({ middlewares }) {
      middlewares.use('/assets/', (_request, response, next) => {
        response.setHeader('Cache-Control', 'max-age=31536000, immutable')
        next()
      })
      // This one runs after the files.
      return () =>
        middlewares.use((request, response, next) => {
          if (request.originalUrl?.startsWith('/assets/'))
            response.writeHead(404, { 'Cache-Control': 'no-store' }).end()
          else next()
        })
    },
  }
}
