import { VitePWA } from 'vite-plugin-pwa'

/** The files of the conversation and of what leads to it: they are there offline from the first visit on. */
export const CONVERSATION_CHUNKS = [
  'start',
  'site',
  'auth',
  'common',
  'catalogue',
  'collapsible',
  'chat',
  'specs',
  'modal',
  'composer',
]

/** The manifest, and a service worker that keeps what was once loaded. Nobody waits for either. */
export function installableApp({ disable }: { disable: boolean }) {
  return VitePWA({
    disable,
    registerType: 'prompt',
    injectRegister: false,
    manifest: {
      id: '/',
      name: 'Zorvan',
      short_name: 'Zorvan',
      start_url: '/chat',
      display: 'standalone',
      theme_color: '#121212',
      background_color: '#121212',
      icons: [
        { src: '/brand/icon-192.png', sizes: '192x192', type: 'image/png' },
        { src: '/brand/icon-512.png', sizes: '512x512', type: 'image/png' },
        { src: '/brand/icon-maskable.png', sizes: '512x512', type: 'image/png', purpose: 'maskable' },
      ],
    },
    workbox: {
      globPatterns: ['index.html', 'brand/mark.svg', `assets/{index,${CONVERSATION_CHUNKS}}-*.{js,css}`],
      directoryIndex: null,
      // The page names the current code, so it comes from the network whenever there is one.
      navigateFallback: null,
      runtimeCaching: [
        {
          urlPattern: ({ url }) => url.pathname === '/diagram-frame.html',
          handler: 'NetworkFirst',
          options: { cacheName: 'diagram-frame', networkTimeoutSeconds: 5 },
        },
        {
          urlPattern: ({ request, url }) => request.mode === 'navigate' && !/\.\w+$/.test(url.pathname),
          handler: 'NetworkFirst',
          options: {
            cacheName: 'page',
            networkTimeoutSeconds: 5,
            // Its first visit went past the worker.
            precacheFallback: { fallbackURL: '/index.html' },
            plugins: [
              {
                cacheKeyWillBeUsed: async () => '/',
                // Every route is the same page, but a static page must not take its place.
                cacheWillUpdate: async ({ response }) =>
                  response.ok && (await response.clone().text()).includes('id="zorvan"') ? response : null,
              },
            ],
          },
        },
        {
          urlPattern: ({ sameOrigin, url }) => sameOrigin && url.pathname.startsWith('/assets/'),
          handler: 'CacheFirst',
          options: {
            cacheName: 'assets',
            // The page adds files itself, without the headers that a script tag sends.
            matchOptions: { ignoreVary: true },
            expiration: { maxEntries: 400 },
            plugins: [
              {
                // A missing file is answered with the page, which must never pass for code.
                cacheWillUpdate: async ({ response }) =>
                  response.ok && !response.headers.get('content-type')?.includes('html') ? response : null,
              },
            ],
          },
        },
      ],
    },
  })
}
