import { z } from 'zod'
import { operations } from '../../api/operations'
import type { CustomInstructions, FavoriteModels } from '../../api/records'
import { checkName, checkShape, checkTexts, ifGiven } from '../checkInput'
import { pageOf } from '../conversations'
import { deleteFile, listFiles, MAX_FILE_SIZE, saveFile, toAsset } from '../files'
import { accessibleModels } from '../models'
import { findProfile, updateProfile } from '../people'
import { route, ServiceError } from '../route'
import { catalogue } from '../seeds/sampleModels'
import { readSetting, writeSetting } from '../settings'
import { requireMember, tellMembersUpdated, workspaceIds } from '../workspaces'

const INSTRUCTIONS = z.object({
  callName: z.string().max(200),
  occupation: z.string().max(500),
  traits: z.array(z.string().max(200)).max(50),
  extra: z.string().max(10_000),
  active: z.boolean(),
})
const LOCALE = z.string().max(35).optional()

export const routes = [
  route(operations.getCurrentUserProfile, ({ store, user }) => findProfile(store, user.uid)),
  route(operations.updateCurrentUser, ({ user, body, ...services }) => {
    const { store } = services
    updateProfile(store, user.uid, {
      name: ifGiven(body.name, checkName),
      locale: checkShape(body.locale, LOCALE),
    })
    if (body.name) for (const id of workspaceIds(store, user.uid)) tellMembersUpdated(services, id)
    const { joinedAt, ...profile } = findProfile(store, user.uid)
    return { ...profile, createdAt: joinedAt }
  }),
  route(operations.getCurrentUserCustomInstructions, ({ store, user }) => {
    const instructions = readSetting<CustomInstructions>(store, user.uid, 'instructions')
    if (!instructions) throw new ServiceError(404, 'CUSTOM_INSTRUCTIONS_NOT_FOUND')
    return instructions
  }),
  route(operations.updateCurrentUserCustomInstructions, ({ store, user, body }) => {
    writeSetting(store, user.uid, 'instructions', checkShape(body, INSTRUCTIONS))
  }),

  route(operations.getAllModelsHttp, () => catalogue),
  route(operations.getPublicModels, () => ({ data: catalogue }), { open: true }),
  route(operations.getAccessibleModelsForMe, ({ store, user, params }) =>
    accessibleModels(requireMember(store, params.workspaceId, user.uid)).map(({ name }) => ({
      modelName: name,
    })),
  ),
  route(operations.getCurrentUserFavoriteModels, ({ store, user }) => {
    const favorites = readSetting<FavoriteModels>(store, user.uid, 'favoriteModels')
    if (!favorites) throw new ServiceError(404, 'FAVORITE_MODELS_NOT_FOUND')
    return favorites
  }),
  route(operations.setFavoriteModels, ({ store, realtime, user, body }) => {
    const names = checkTexts(body.models?.map?.((model) => model?.modelName))
    const models = names.map((modelName, place) => ({
      modelName,
      index: Number(body.models[place]!.index) || 0,
    }))
    writeSetting(store, user.uid, 'favoriteModels', { models })
    realtime.tell([user.uid], 'user:favorite_models_updated', { models })
    return { models }
  }),

  route(operations.getAssetsByUser, ({ store, origin, user, query }) => {
    const { limit, offset } = pageOf(query)
    const { rows, total } = listFiles(store, user.uid, limit, offset)
    return {
      assets: rows.map((row) => toAsset(origin, row)),
      totalItems: total,
      totalPages: Math.ceil(total / limit),
    }
  }),
  route(operations.uploadAttachmentFile, async ({ user, form, ...services }) => {
    const file = form?.file
    if (!(file instanceof Blob)) throw new ServiceError(422, 'FILE_MISSING')
    if (file.size > MAX_FILE_SIZE) throw new ServiceError(413, 'FILE_TOO_LARGE')
    const name = file instanceof File ? file.name : null
    const bytes = new Uint8Array(await file.arrayBuffer())
    return saveFile(services, user.uid, { name, mediaType: file.type, bytes })
  }),
  route(operations.deleteAsset, ({ store, user, params }) => deleteFile(store, user.uid, params.assetId)),
]
