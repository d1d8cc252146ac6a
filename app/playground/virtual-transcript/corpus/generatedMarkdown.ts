const WALL_PARAGRAPH =
  'A transcript is a list whose rows do not know their height until they are drawn. Each estimate is a small debt, and it falls due when the row is mounted, often above the line that somebody is reading. The scroller has to pay it in the same frame, by moving the scroll position just as far as the content moved, or the reader sees the page jump and loses it. '
const COUNTED_SECTION_LENGTH = 716
const DRIFT_CAUSES = ['measure', 'prepend', 'renderer-growth']

const times = <Item>(count: number, make: (index: number) => Item) =>
  Array.from({ length: count }, (_, index) => make(index))

export const fenced = (language: string, source: string) => `\`\`\`${language}\n${source}\n\`\`\``

export function wideTableMarkdown(rowCount: number): string {
  const rows = times(rowCount, (index) => {
    const measured = 120 + ((37 * index) % 900)
    const estimate = 120 + ((53 * index) % 900)
    const sizes = [measured, estimate, measured - estimate].map((size) => `${size}px`)
    return `| ${[index + 1, `message:sv-${index}`, ...sizes, DRIFT_CAUSES[index % 3]].join(' | ')} |`
  })
  const head = ['| # | key | measured | estimate | drift | cause |', '| --- | --- | --- | --- | --- | --- |']
  return ['Every row beside its estimate:', '', ...head, ...rows].join('\n')
}

export function nestedListMarkdown(): string {
  const details = times(3, (index) => `     - Detail ${index + 1}`)
  const checks = times(4, (index) => [
    `   - Check ${index + 1}: a sentence that is long enough to wrap on a narrow column, which changes its height.`,
    ...details,
  ])
  const steps = times(6, (index) => [`${index + 1}. Step ${index + 1}`, ...checks.flat()])
  return ['The checklist, three levels deep:', '', ...steps.flat()].join('\n')
}

export function wallMarkdown(targetLength: number): string {
  const sections = ['# The 60K wall']
  for (let round = 0, length = 0; length < targetLength; round++) {
    if (round % 7 === 3) {
      const code = fenced('ts', `const section${round} = measure(${round})\nreport(section${round})`)
      sections.push(code)
      length += code.length
    } else {
      sections.push(`## Section ${round}\n\n${WALL_PARAGRAPH.repeat(2)}`)
      length += COUNTED_SECTION_LENGTH
    }
  }
  return sections.join('\n\n')
}
