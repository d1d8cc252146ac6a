import { accountOperations } from './operations/account'
import { brainOperations } from './operations/brains'
import { conversationOperations } from './operations/conversations'
import { folderOperations } from './operations/folders'
import { laboratoryOperations } from './operations/laboratory'
import { messageOperations } from './operations/messages'
import { supportOperations } from './operations/support'
import { usageOperations } from './operations/usage'
import { workspaceOperations } from './operations/workspaces'

/** The whole contract: every call that the application makes and the service answers. */
export const operations = {
  ...accountOperations,
  ...brainOperations,
  ...conversationOperations,
  ...folderOperations,
  ...laboratoryOperations,
  ...messageOperations,
  ...supportOperations,
  ...usageOperations,
  ...workspaceOperations,
}
