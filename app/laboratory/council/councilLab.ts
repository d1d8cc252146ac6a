import { council } from '@/server-state/laboratory/council'
import type { LabDescription } from '../page/LabDescription'

export const councilLab: LabDescription = {
  id: 'council',
  data: council,
  texts: {
    title: 'council',
    badge: 'page.council.badge',
    newConversation: 'new-council',
    noConversations: 'council-no-conversations',
    getStartedTitle: 'council-get-started-title',
    getStartedDescription: 'council-get-started-description',
    welcomeQuestion: 'page.council.welcome-question',
    welcomeSubtext: 'page.council.welcome-subtext',
    placeholder: 'council-composer-placeholder',
    chooseFirst: 'council-select-preset-first',
    suggestions: 'page.council.suggestions',
  },
  suggestions: [
    { key: 'launch-plan', icon: 'icon-[solar--rocket-linear]' },
    { key: 'growth-vs-profit', icon: 'icon-[solar--chat-round-dots-linear]' },
    { key: 'review-idea', icon: 'icon-[solar--shield-check-linear]' },
    { key: 'quick-roadmap', icon: 'icon-[solar--map-point-linear]' },
    { key: 'product-brief', icon: 'icon-[solar--document-text-linear]' },
    { key: 'gtm-compare', icon: 'icon-[solar--chart-linear]' },
    { key: 'investor-pitch', icon: 'icon-[solar--presentation-graph-linear]' },
    { key: 'hiring-plan', icon: 'icon-[solar--users-group-two-rounded-linear]' },
  ],
}
