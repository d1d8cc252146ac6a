import { operations } from '../../api/operations'
import { route } from '../route'

export const routes = [route(operations.getAllWorkspaces, () => [])]
