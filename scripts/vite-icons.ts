import { getIconData, getIconsCSS } from '@iconify/utils'
import { icons } from '@iconify-json/solar'
import type { Plugin } from 'vite'

const PREFIX = '\0icons/'
const ICON_CLASS = /icon-\[solar--([a-z0-9-]+)\]/g

/**
 * A module that names `icon-[solar--…]` classes gets a style sheet with just those.
 * In the one blocking sheet, the icons of all pages would make up three quarters of it.
 */
export function moduleIcons(): Plugin {
  return {
    name: 'zorvan:module-icons',
    enforce: 'post',
    resolveId: (id) => (id.startsWith('virtual:icons/') ? id.replace('virtual:icons/', PREFIX) : undefined),
    load(id) {
      if (!id.startsWith(PREFIX)) return
      const [, ...names] = id.slice(PREFIX.length, -'.css'.length).split('/')
      return `@layer utilities {${rulesOf(names)}}`
    },
    transform: {
      filter: { id: /\.(ts|vue)$/, code: 'icon-[solar--' },
      handler(code, id) {
        const names = [...new Set([...code.matchAll(ICON_CLASS)].map(([, name]) => name!))]
        if (!names.length) return
        const unknown = names.find((name) => !getIconData(icons, name))
        if (unknown) this.error(`There is no icon "${unknown}"`)
        // With the module's name in it, no two modules share a sheet, which would become a chunk of its own.
        const owner = id.replace(/^.*\/app\//, '').replace(/\W+/g, '-')
        return { code: `${code}\nimport 'virtual:icons/${[owner, ...names].join('/')}.css'`, map: null }
      },
    },
  }
}

/** Without specificity, so that any size or display class wins, whichever sheet came first. */
function rulesOf(names: string[]) {
  const classOf = (name: string) => `.icon-\\[solar--${name}\\]`
  return getIconsCSS(icons, names, {
    commonSelector: names.map((name) => `:where(${classOf(name)})`).join(),
    iconSelector: `:where(${classOf('{name}')})`,
    overrideSelector: `:where(${classOf('{name}')})`,
    format: 'compressed',
  })
}
