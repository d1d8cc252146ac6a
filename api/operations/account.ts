import { listOf, record } from '../checks'
import { change, operation } from '../operation'
import {
  accessibleModels,
  asset,
  assetPage,
  changedProfile,
  customInstructions,
  favoriteModels,
  modelEntry,
  userProfile,
} from '../recordSchemas'
import type { CustomInstructions, FavoriteModels } from '../records'

/** The signed-in person's profile, models and files. */
export const accountOperations = {
  getCurrentUserProfile: operation(userProfile)('GET', '/me', () => ({})),
  /** A new name also changes the person's workspaces, which has an event. */
  updateCurrentUser: change(['profile'], changedProfile)(
    'PATCH',
    '/me',
    (body: { name?: string; locale?: string }) => ({ body }),
  ),
  getCurrentUserCustomInstructions: operation(customInstructions)('GET', '/me/instructions', () => ({})),
  updateCurrentUserCustomInstructions: change(['instructions'])(
    'PUT',
    '/me/instructions',
    (body: CustomInstructions) => ({
      body,
    }),
  ),

  getAllModelsHttp: operation(listOf(modelEntry))('GET', '/catalogue', () => ({})),
  getPublicModels: operation(record({ data: listOf(modelEntry) }), { isPublic: true })(
    'GET',
    '/models',
    () => ({}),
  ),
  getAccessibleModelsForMe: operation(accessibleModels)(
    'GET',
    '/workspaces/:workspaceId/accessible-models',
    (workspaceId: string) => ({ params: { workspaceId } }),
  ),
  getCurrentUserFavoriteModels: operation(favoriteModels)('GET', '/me/favorite-models', () => ({})),
  setFavoriteModels: change(['favorite-models'], favoriteModels)(
    'PUT',
    '/me/favorite-models',
    (body: FavoriteModels) => ({
      body,
    }),
  ),

  getAssetsByUser: operation(assetPage)('GET', '/assets', (query: { page: number; limit: number }) => ({
    query: { ...query },
  })),
  uploadAttachmentFile: change(['asset'], asset, { isCreation: true })(
    'POST',
    '/assets',
    ({ file }: { file: Blob }) => ({
      form: { file },
    }),
  ),
  deleteAsset: change(['asset'])('DELETE', '/assets/:assetId', (assetId: string) => ({
    params: { assetId },
  })),
}
