import type { Plugin } from 'vite'

const FETCH_ALL = `
const fetched = new Set();
async function fetchAll(files) {
  await Promise.all(files.map(async (file) => {
    if (fetched.has(file)) return;
    const response = await fetch(new URL(file, import.meta.url));
    if (!response.ok) throw new Error("Unable to load " + file);
    await response.arrayBuffer();
    fetched.add(file);
  }));
}`

/** Workers also fetch a late module before they import it. For pages, `vite-library-patches.ts` does that, and says why. */
export function workerImports(): Plugin {
  return {
    name: 'zorvan:worker-imports',
    renderChunk(code, { dynamicImports }, _options, { chunks }) {
      if (!dynamicImports.length) return
      const filesFor = (file: string) => {
        const files = new Set([file])
        // The loop also visits what is added on the way.
        for (const each of files) for (const next of chunks[each]!.imports) files.add(next)
        return JSON.stringify([...files].map((each) => each.replace('assets/', './')))
      }
      const withFetch = code.replace(
        /\bimport\("\.(\/.+?)"\)/g,
        (imported, name) => `fetchAll(${filesFor(`assets${name}`)}).then(() => ${imported})`,
      )
      return { code: withFetch + FETCH_ALL, map: null }
    },
  }
}
