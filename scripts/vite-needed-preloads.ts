import type { Plugin } from 'vite'

/**
 * Each import on demand comes with a list of the files to fetch at once. Those that are there by then, with the
 * importing file or since the application started, are left out: the lists are a good part of the first load.
 */
export function neededPreloads(): Plugin {
  const imports = new Map<string, string[]>()
  const closures = new Map<string, Set<string>>()
  let entry = ''
  let start = ''

  function loadedWith(file: string): Set<string> {
    const known = closures.get(file)
    if (known) return known
    const loaded = new Set([file])
    // The loop also visits what is added on the way.
    for (const each of loaded) for (const next of imports.get(each) ?? []) loaded.add(next)
    closures.set(file, loaded)
    return loaded
  }

  return {
    name: 'needed-preloads',
    apply: 'build',
    enforce: 'post',
    config: () => ({
      build: {
        modulePreload: {
          resolveDependencies(file, files, { hostId, hostType }) {
            if (hostType === 'html') return files
            const hasStarted = !loadedWith(entry).has(hostId)
            return [...new Set([file, ...files])].filter(
              (each) =>
                imports.has(each) &&
                !loadedWith(hostId).has(each) &&
                !(hasStarted && loadedWith(start).has(each)),
            )
          },
        },
      },
    }),
    // After Vite has removed the chunks that hold only styles.
    generateBundle(_options, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type !== 'chunk') continue
        imports.set(file.fileName, file.imports)
        if (file.facadeModuleId?.endsWith('/index.html')) entry = file.fileName
        if (file.facadeModuleId?.endsWith('/app/start.ts')) start = file.fileName
      }
    },
  }
}
