import { fileURLToPath } from 'node:url'
import tailwindcss from '@tailwindcss/vite'
import vue from '@vitejs/plugin-vue'
import { Features } from 'lightningcss'
import { defineConfig } from 'vitest/config'
import { chunkGroups } from './scripts/chunks.ts'
import { installableApp } from './scripts/installable-app.ts'
import { buildTargets } from './scripts/oldestBrowsers.ts'
import { reducedMotionSwitch } from './scripts/postcss-reduced-motion.ts'
import { contentPolicy } from './scripts/vite-content-policy.ts'
import { diagramFrame } from './scripts/vite-diagram-frame.ts'
import { firstFiles } from './scripts/vite-first-files.ts'
import { moduleIcons } from './scripts/vite-icons.ts'
import { lastingAssets } from './scripts/vite-lasting-assets.ts'
import { libraryPatches } from './scripts/vite-library-patches.ts'
import { markdownModules } from './scripts/vite-markdown.ts'
import { leanMarkdownParser } from './scripts/vite-markdown-parser.ts'
import { neededPreloads } from './scripts/vite-needed-preloads.ts'
import { oldestBrowsers } from './scripts/vite-oldest-browsers.ts'
import { roomTexts } from './scripts/vite-room-texts.ts'
import { runtimeRecord } from './scripts/vite-runtime-record.ts'
import { workerImports } from './scripts/vite-worker-imports.ts'

const folder = (name: string) => fileURLToPath(new URL(name, import.meta.url))
const port = Number(process.env.ZORVAN_PORT ?? 5100)
const checks = { bundlerTimings: false }

export default defineConfig(({ command }) => {
  /** Phone and desktop can be played in a browser. */
  const hasDoubles = command === 'serve' || process.env.ZORVAN_TESTING === 'on'
  return {
    plugins: [
      vue(),
      tailwindcss(),
      moduleIcons(),
      roomTexts(),
      markdownModules(),
      neededPreloads(),
      leanMarkdownParser(),
      libraryPatches(),
      firstFiles(),
      diagramFrame(),
      lastingAssets(),
      runtimeRecord(),
      oldestBrowsers({ disable: !hasDoubles }),
      contentPolicy(),
      installableApp({ disable: hasDoubles }),
    ],
    resolve: { alias: { '@': folder('app'), '@api': folder('api') } },
    css: {
      postcss: { plugins: [reducedMotionSwitch] },
      // For older browsers `:dir(rtl)` is rewritten to `:lang(fa)`, which is wrong for a text of the other direction.
      lightningcss: { exclude: Features.DirSelector },
    },
    define: {
      __DOUBLES__: JSON.stringify(hasDoubles),
      __VUE_OPTIONS_API__: 'false',
    },
    // A package that is found only when a worker or a late module asks for it would reload the page.
    optimizeDeps: { entries: ['app/**/*.{ts,vue}', '!**/*.test.ts', '!**/testing/**'] },
    server: { host: '127.0.0.1', port, strictPort: true },
    preview: { host: '127.0.0.1', port, strictPort: true, cors: false },
    build: {
      // This covers syntax and styles alone. For functions there is `foundation/loading/missingFunctions.ts`.
      target: buildTargets,
      chunkSizeWarningLimit: 1500,
      // Most licences ask for their text wherever the code goes.
      license: { fileName: 'licenses.md' },
      rolldownOptions: {
        checks,
        input: ['index.html', 'diagram-frame.html', 'emergency.html', 'security-verification.html'],
        // A component's styles count as a side effect: without this, importing one member of a family brings all.
        treeshake: { moduleSideEffects: [{ test: /\/app\/ui\/.*(\.vue|\/index\.ts)$/, sideEffects: false }] },
        // Every module that is imported on demand keeps a chunk of its own: `firstFiles` looks for it.
        experimental: { chunkOptimization: false },
        output: {
          // Files name each other thousands of times: with words in all names the first load is a good deal larger.
          chunkFileNames: ({ name }) =>
            name.endsWith('Page') ? 'assets/[name]-[hash].js' : 'assets/[hash].js',
          // Left alone, every combination of pages that share something gets a file: hundreds before the first
          // conversation, each with its own round trip. What people wait for comes in one piece for each step.
          codeSplitting: {
            groups: chunkGroups(),
          },
        },
      },
    },
    worker: { format: 'es', plugins: () => [workerImports()], rolldownOptions: { checks } },
    test: { include: ['{api,app,service,scripts}/**/*.test.ts'], environment: 'node', testTimeout: 15_000 },
  }
})
