import { operation } from '../operation'
import type {
  Asset,
  AssetPage,
  CustomInstructions,
  FavoriteModels,
  ModelEntry,
  UserProfile,
} from '../records'

/** The signed-in person's profile, models and files. */
export const accountOperations = {
  getCurrentUserProfile: operation<UserProfile>()('GET', '/me', () => ({})),
  updateCurrentUser: operation<
    Pick<UserProfile, 'uid' | 'name' | 'email' | 'image' | 'locale' | 'emailVerified'> & { createdAt: string }
  >()('PATCH', '/me', (body: { name?: string; locale?: string }) => ({ body })),
  getCurrentUserCustomInstructions: operation<CustomInstructions>()('GET', '/me/instructions', () => ({})),
  updateCurrentUserCustomInstructions: operation<void>()(
    'PUT',
    '/me/instructions',
    (body: CustomInstructions) => ({ body }),
  ),

  getAllModelsHttp: operation<ModelEntry[]>()('GET', '/catalogue', () => ({})),
  getAccessibleModelsForMe: operation<{ modelName: string }[]>()(
    'GET',
    '/workspaces/:workspaceId/accessible-models',
    (workspaceId: string) => ({ params: { workspaceId } }),
  ),
  getCurrentUserFavoriteModels: operation<FavoriteModels>()('GET', '/me/favorite-models', () => ({})),
  setFavoriteModels: operation<FavoriteModels>()('PUT', '/me/favorite-models', (body: FavoriteModels) => ({
    body,
  })),

  getAssetsByUser: operation<AssetPage>()('GET', '/assets', (query: { page: number; limit: number }) => ({
    query: { ...query },
  })),
  uploadAttachmentFile: operation<Asset>({ isCreation: true })(
    'POST',
    '/assets',
    ({ file }: { file: Blob }) => ({
      form: { file },
    }),
  ),
  deleteAsset: operation<void>()('DELETE', '/assets/:assetId', (assetId: string) => ({
    params: { assetId },
  })),
}
