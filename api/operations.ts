import { accountOperations } from './operations/account'
import { brainOperations } from './operations/brains'
import { conversationOperations } from './operations/conversations'
import { folderOperations } from './operations/folders'
import { laboratoryOperations } from './operations/laboratory'
import { messageOperations } from './operations/messages'
import { supportOperations } from './operations/support'
import { usageOperations } from './operations/usage'
import { workspaceOperations } from './operations/workspaces'

/** All operations of the API. */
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
