// Writes the mascot's still pictures to public/jellyfish: node --import tsx scripts/jellyfish-drawings.ts
import { mkdir, writeFile } from 'node:fs/promises'
import { createServer } from 'vite'
import { createSSRApp, h } from 'vue'
import { renderToString } from 'vue/server-renderer'

const vite = await createServer({
  server: { middlewareMode: true, ws: false, watch: null },
  appType: 'custom',
  logLevel: 'warn',
})
const { JELLY_STATES } = await vite.ssrLoadModule('/app/visuals/jelly/jellyStates.ts')
const { default: JellyBase } = await vite.ssrLoadModule('/app/visuals/jelly/JellyBase.vue')
const { default: JellyState } = await vite.ssrLoadModule('/app/visuals/jelly/JellyState.vue')

/** Readable on light and on dark pages, where a picture can't know the text's colour. */
const COLOUR = '#5c66ff'

async function write(name: string, component: object, props: object) {
  const drawn: string = await renderToString(
    createSSRApp({ render: () => h(component, { ...props, size: 400 }) }),
  )
  const picture = drawn
    .replace(/<!--.*?-->/g, '')
    .replace(/ data-[\w-]+(="[^"]*")?/g, '')
    .replace('<svg', '<svg xmlns="http://www.w3.org/2000/svg"')
    .replace(/style="[^"]*"/, `color="${COLOUR}"`)
  await writeFile(`public/jellyfish/${name}.svg`, `${picture}\n`)
}

await mkdir('public/jellyfish', { recursive: true })
await write('jelly', JellyBase, { program: 'rest' })
for (const { key } of JELLY_STATES) await write(`jelly-${key}`, JellyState, { state: key })
await vite.close()
