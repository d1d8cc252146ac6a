import type { UserMessage } from '@api/records'

type Given = 'id' | 'userId' | 'content' | 'createdAt'

/** A question as the transcript shows it without a stored record: on its way, or in an example. */
export const unstoredQuestion = (question: Pick<UserMessage, Given> & Partial<UserMessage>): UserMessage => ({
  conversationId: '',
  role: 'USER',
  status: 'COMPLETED',
  contentParts: [],
  tokenCount: null,
  updatedAt: question.createdAt,
  userName: null,
  askFrom: null,
  ...question,
})
