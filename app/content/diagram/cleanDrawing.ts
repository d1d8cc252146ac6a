import DOMPurify from 'dompurify'
import { isSafeCssValue } from './safeCssValue'

/** All that a label may hold. */
export const LABEL_TAGS = 'div span p br b strong i em u s del ins mark small sub sup code ul ol li'.split(
  ' ',
)
export const MATH_TAGS =
  'math mrow mi mn mo ms mtext mspace mfrac msqrt mroot msub msup msubsup munder mover munderover mtable mtr mtd mstyle mpadded mphantom menclose'.split(
    ' ',
  )
/** `a` elements position linked nodes. Their `href` is removed. */
const SHAPE_TAGS =
  'svg g a defs symbol use marker path rect circle ellipse line polygon polyline text tspan title desc style switch foreignObject clipPath linearGradient radialGradient stop filter feDropShadow'.split(
    ' ',
  )

const ADDRESS_ATTRIBUTE = /(^|:)(href|src|srcset|action|background|poster|cite)$/
/** Attributes that can't contain CSS. */
const PLAIN_ATTRIBUTE = /^(id|class|xmlns.*|aria-.*|data-.*)$/

const purifier = DOMPurify()

purifier.addHook('uponSanitizeElement', (node, { tagName }) => {
  if (tagName === 'style') node.textContent = cleanSheet(node.textContent ?? '')
})

purifier.addHook('uponSanitizeAttribute', (_node, attribute) => {
  const { attrName: name, attrValue: value } = attribute
  if (name === 'style') attribute.attrValue = cleanInlineStyle(value)
  else if (ADDRESS_ATTRIBUTE.test(name)) attribute.keepAttr = /^#[\w-]+$/.test(value)
  else if (!PLAIN_ATTRIBUTE.test(name)) attribute.keepAttr = isSafeCssValue(value)
})

// Even `#…` would change the page's address.
purifier.addHook('afterSanitizeAttributes', (element) => {
  if (element.localName !== 'a') return
  for (const name of ['href', 'xlink:href']) element.removeAttribute(name)
})

/** Sanitises an SVG: keeps shapes, labels and safe styles, and removes all URLs but `#…`. */
export function cleanDrawing(svg: string): SVGSVGElement | null {
  const fragment = purifier.sanitize(svg, {
    ALLOWED_TAGS: [...SHAPE_TAGS, ...LABEL_TAGS, ...MATH_TAGS],
    ADD_ATTR: ['dominant-baseline'],
    HTML_INTEGRATION_POINTS: { foreignobject: true },
    RETURN_DOM_FRAGMENT: true,
  })
  return fragment?.querySelector('svg') ?? null
}

/** Serialises the parsed style sheet, so that escapes can't hide anything. */
function cleanSheet(css: string): string {
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(css)
  return Array.from(sheet.cssRules, cleanRule).join('')
}

function cleanRule(rule: CSSRule): string {
  if (rule instanceof CSSKeyframesRule && /^[\w-]+$/.test(rule.name)) {
    return `@keyframes ${rule.name}{${Array.from(rule.cssRules, cleanRule).join('')}}`
  }
  if (rule instanceof CSSKeyframeRule) return `${rule.keyText}{${cleanDeclarations(rule.style)}}`
  // `:host` would style the frame around the drawing, which belongs to the page.
  if (rule instanceof CSSStyleRule && !/:host|</i.test(rule.selectorText)) {
    return `${rule.selectorText}{${cleanDeclarations(rule.style)}}`
  }
  return ''
}

function cleanInlineStyle(css: string): string {
  const { style } = document.createElement('span')
  style.cssText = css
  return cleanDeclarations(style)
}

function cleanDeclarations(style: CSSStyleDeclaration): string {
  for (const property of Array.from(style)) {
    if (!isSafeCssValue(style.getPropertyValue(property))) style.removeProperty(property)
  }
  // A shorthand with `var()` shows its value only here.
  return isSafeCssValue(style.cssText) ? style.cssText : ''
}
