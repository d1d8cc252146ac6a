import { research } from '@/server-state/laboratory/research'
import type { LabDescription } from '../page/LabDescription'

export const researchLab: LabDescription = {
  id: 'research',
  data: research,
  texts: {
    title: 'agentic-research',
    badge: 'page.agentic-research.badge',
    newConversation: 'new-research',
    noConversations: 'research-no-conversations',
    getStartedTitle: 'agentic-research-get-started-title',
    getStartedDescription: 'agentic-research-get-started-description',
    welcomeQuestion: 'page.agentic-research.welcome-question',
    welcomeSubtext: 'page.agentic-research.welcome-subtext',
    placeholder: 'ask-a-research-question',
    chooseFirst: 'please-select-a-model-first',
    suggestions: 'page.agentic-research.suggestions',
  },
  suggestions: [
    { key: 'inference-chips', icon: 'icon-[solar--cpu-bolt-linear]' },
    { key: 'long-context-benchmarks', icon: 'icon-[solar--ruler-pen-linear]' },
    { key: 'agent-frameworks', icon: 'icon-[solar--code-linear]' },
    { key: 'rag-strategies', icon: 'icon-[solar--documents-linear]' },
    { key: 'ai-pricing', icon: 'icon-[solar--tag-price-linear]' },
    { key: 'ai-regulations', icon: 'icon-[solar--shield-check-linear]' },
    { key: 'open-source-multimodal', icon: 'icon-[solar--stars-linear]' },
    { key: 'enterprise-adoption', icon: 'icon-[solar--chart-linear]' },
  ],
}
