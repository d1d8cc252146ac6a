import type { PluginOption } from 'vite'
import { VitePWA } from 'vite-plugin-pwa'
import { runtimeRecordOf } from './runtimeSettings.ts'

/** What an offline start leads to, in each release that was found, opened or not. Its late texts come along. */
const OFFLINE_MODULES =
  /\/(index\.html|start\.ts|guards\.ts|startRealtime\.ts|keepConnected\.ts|(SignInPage|ChatPage|ChatComposer|ChatLayout|StandaloneWideLayout|ApplicationLayers|ApplicationUpdates|ApplicationPwaUpdateBanner|ErrorPage|SidebarStars|KeptTexts|ChatComposerQueue|MessageIndexDrawer)\.vue|vue-sonner\/lib\/index\.js)$|virtual:texts\//
const LATE_TEXTS = /\/texts\/\w+\.json$/

/** The manifest, and a service worker that keeps what was once loaded. Nobody waits for either. */
export function installableApp({ disable }: { disable: boolean }): PluginOption {
  const offlineFiles = new Set<string>()
  const { API_ENDPOINT, WEB_ENDPOINT } = runtimeRecordOf(process.env).public
  const sharesHost = new URL(API_ENDPOINT).origin === new URL(WEB_ENDPOINT).origin
  return [
    {
      name: 'zorvan:offline-files',
      apply: 'build',
      generateBundle(_options, bundle) {
        const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
        const isNeeded = (name: string, pattern: RegExp) => {
          const file = bundle[name]
          return file?.type === 'chunk' && pattern.test(file.facadeModuleId ?? '')
        }
        for (const { fileName } of chunks) if (isNeeded(fileName, OFFLINE_MODULES)) offlineFiles.add(fileName)
        // The loop also visits what is added on the way.
        for (const name of offlineFiles) {
          const file = bundle[name]
          if (file?.type !== 'chunk') continue
          const texts = file.dynamicImports.filter((each) => isNeeded(each, LATE_TEXTS))
          for (const each of [...file.imports, ...texts, ...(file.viteMetadata?.importedCss ?? [])])
            offlineFiles.add(each)
        }
      },
    },
    VitePWA({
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
        globPatterns: ['index.html', 'brand/mark.svg', 'models/*.svg', 'assets/*.{js,css}'],
        manifestTransforms: [
          (entries) => ({
            manifest: entries.filter(({ url }) => !url.startsWith('assets/') || offlineFiles.has(url)),
          }),
        ],
        directoryIndex: null,
        // The page names the current code, so it comes from the network whenever there is one.
        navigateFallback: null,
        runtimeCaching: [
          // Links in mails, and the way back from another sign-in, open addresses of the API.
          ...(sharesHost
            ? [
                {
                  urlPattern: new RegExp(`^${API_ENDPOINT.replaceAll('.', '\\.')}/`),
                  handler: 'NetworkOnly' as const,
                },
              ]
            : []),
          {
            urlPattern: ({ url }) => url.pathname === '/diagram-frame.html',
            handler: 'NetworkFirst',
            options: { cacheName: 'diagram-frame', networkTimeoutSeconds: 5 },
          },
          {
            // Names of models end in versions such as `.5`, which are no file extension.
            urlPattern: ({ request, url }) =>
              request.mode === 'navigate' && !/\.[a-z]\w*$/i.test(url.pathname),
            handler: 'NetworkFirst',
            options: {
              cacheName: 'page',
              networkTimeoutSeconds: 5,
              plugins: [
                {
                  // Pages aren't cached, since they need the files of their release.
                  cacheWillUpdate: async () => null,
                  cachedResponseWillBeUsed: () => caches.match('/index.html', { ignoreSearch: true }),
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
                  // The server responds to missing files with `index.html`, which must not be cached as code.
                  cacheWillUpdate: async ({ response }) =>
                    response.ok && !response.headers.get('content-type')?.includes('html') ? response : null,
                },
              ],
            },
          },
        ],
      },
    }),
    // The other pages are no part of the application.
    {
      name: 'zorvan:manifest-link',
      enforce: 'post',
      transformIndexHtml: {
        order: 'post',
        handler: (html, { filename }) =>
          filename.endsWith('/index.html') ? html : html.replace(/<link rel="manifest"[^>]*>/, ''),
      },
    },
  ]
}
