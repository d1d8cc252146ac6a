import type { Plugin } from 'vite'

interface Patch {
  file: RegExp
  /** Code of the library, and what takes its place; `$&` stands for the code itself. */
  from: string
  to: string
}

const PATCHES: Patch[] = [
  // Reka UI 2.12 asks a reactive set of the whole page about each open layer. Vue keeps the elements that a computed value
  // has asked about, so every menu and dialog that was ever open would stay in memory. Reading the whole set keeps none.
  {
    file: /\/DismissableLayer\/DismissableLayer\.js$/,
    from: 'context.layersWithOutsidePointerEventsDisabled.has(layer)',
    to: '[...context.layersWithOutsidePointerEventsDisabled].includes(layer)',
  },
  // Vue Sonner 2.0 never takes this listener back, which would keep every toast that was ever shown.
  {
    file: /\/vue-sonner\/lib\/index\.js$/,
    from: 'document.addEventListener("visibilitychange", callback);',
    to: '$&onBeforeUnmount(() => document.removeEventListener("visibilitychange", callback));',
  },
  // Reka UI loads this part when a popover opens, which would then come late on a slow line, in the middle of a word.
  {
    file: /\/Popover\/PopoverContent\.js$/,
    from: `const PopoverContentNonModal = defineAsyncComponent({
	loader: () => import("../PopoverContentNonModal.js").then((m) => m.default),
	suspensible: false
});`,
    to: 'import { PopoverContentNonModal_default as PopoverContentNonModal } from "./PopoverContentNonModal.js";',
  },
  // Firefox, and Chrome until 2026, never ask again for a module that has failed once. So it's imported only when it is
  // there, and a failed request can be made again.
  {
    file: /vite\/preload-helper\.js$/,
    from: 'const link = document.createElement("link");',
    to: `if (!isCss) return fetch(dep.href).then(async (response) => {
  if (!response.ok) throw new Error(\`Unable to load \${dep}\`);
  await response.arrayBuffer();
});
$&`,
  },
]

/** Mends libraries where they cost memory, size or time. The build fails when a line to replace is gone. */
export function libraryPatches(): Plugin {
  const missing = new Set(PATCHES)
  return {
    name: 'zorvan:library-patches',
    apply: 'build',
    transform: {
      filter: { id: PATCHES.map(({ file }) => file) },
      handler(code, id) {
        const patch = PATCHES.find(({ file, from }) => file.test(id) && code.includes(from))
        if (!patch) return
        missing.delete(patch)
        return { code: code.replace(patch.from, patch.to), map: null }
      },
    },
    buildEnd(error) {
      if (error) return
      for (const { file, from } of missing)
        this.error(`No file ${file} has "${from}" any more: does the library still need its patch?`)
    },
  }
}
