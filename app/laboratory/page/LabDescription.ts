import type { Laboratory } from '@/server-state/laboratory/createLaboratory'

export interface LabSuggestionItem {
  key: string
  icon: string
}

/** The chosen preset or models, ready to be asked. */
export interface LabSetup {
  askFrom: string
  /** The fields that only this lab's requests have. */
  choice: object
}

/** The differences between the two labs. */
export interface LabDescription {
  id: 'council' | 'research'
  data: Laboratory
  /** Text keys. */
  texts: {
    title: string
    badge: string
    newConversation: string
    noConversations: string
    getStartedTitle: string
    getStartedDescription: string
    welcomeQuestion: string
    welcomeSubtext: string
    placeholder: string
    /** Shown when a question can't be asked with the current choice. */
    chooseFirst: string
    /** The prefix of `<key>.title` and `<key>.prompt`. */
    suggestions: string
  }
  suggestions: readonly LabSuggestionItem[]
}
