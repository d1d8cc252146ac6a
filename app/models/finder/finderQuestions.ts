export const FINDER_QUESTIONS = [
  {
    key: 'focus',
    icon: 'icon-[solar--target-bold-duotone]',
    options: [
      { id: 'everyday', icon: 'icon-[solar--chat-round-line-bold-duotone]', accent: '--metric-writing' },
      { id: 'coding', icon: 'icon-[solar--code-square-bold-duotone]', accent: '--metric-coding' },
      { id: 'research', icon: 'icon-[solar--book-2-bold-duotone]', accent: '--metric-knowledge' },
      { id: 'everything', icon: 'icon-[solar--infinity-bold-duotone]', accent: '--metric-agents' },
    ],
  },
  {
    key: 'rigor',
    icon: 'icon-[solar--shield-check-bold-duotone]',
    options: [
      { id: 'critical', icon: 'icon-[solar--shield-check-bold-duotone]', accent: '--metric-intelligence' },
      { id: 'helpful', icon: 'icon-[solar--like-bold-duotone]', accent: '--metric-science' },
      { id: 'relaxed', icon: 'icon-[solar--confetti-bold-duotone]', accent: '--metric-reasoning' },
    ],
  },
] as const

export type FinderQuestion = (typeof FINDER_QUESTIONS)[number]
export type FinderOptionId = FinderQuestion['options'][number]['id']
export type FinderAnswers = {
  [Question in FinderQuestion as Question['key']]: Question['options'][number]['id']
}
