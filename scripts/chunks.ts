import { existsSync } from 'node:fs'

/** What each chunk begins with, as parts of paths. Their imports come along, unless an earlier chunk has them. */
const CHUNKS = {
  main: ['preload-helper', 'app/foundation/loading/loadWithRetry.ts', '^\0rolldown'],
  start: ['app/start.ts'],
  // What sign-in, the public pages and the chat share.
  site: [
    'app/session/guards/guards.ts',
    'app/shell/layouts/StandaloneWideLayout.vue',
    'app/ui/badge/Badge.vue',
    'app/ui/errors/errorText.ts',
    'app/ui/field/ignoreComposition.ts',
    'app/ui/image/BaseImage.vue',
    'app/ui/input-group/',
    'app/ui/logo/',
    'app/ui/toast/useHapticToast.ts',
    'plugin-vue:export-helper',
  ],
  auth: ['app/session/pages/SignInPage.vue'],
  // What public pages share with the chat, so that they load without it.
  common: [
    'app/foundation/i18n/numberLocale.ts',
    'app/foundation/platform/useExternalLinks.ts',
    'app/foundation/platform/useUserAgent.ts',
    'app/foundation/preferences/reducedMotion.ts',
    'app/ui/layout/useIsMobile.ts',
    'app/ui/modal/lateDialog.ts',
    'app/ui/text/BaseHighlightedText.vue',
    'app/ui/text/MixedText.ts',
    'app/visuals/jelly/LateJellyState.vue',
    'DismissableLayer/utils.js',
  ],
  // What the models page shares with the chat, and what it shares with the model gallery.
  catalogue: [
    'app/models/finder/useModelsFinderRoute.ts',
    'app/models/marks/ModelMark.vue',
    'app/models/selection/reasoningConfig.ts',
    'app/models/selection/useSelectedModel.ts',
    'app/server-state/models/useModelDisplay.ts',
    'app/ui/errors/BaseFetchError.vue',
    'app/ui/loaders/Skeleton.vue',
  ],
  specs: [
    'app/models/public-page/modelPagePath.ts',
    'app/models/specs/ChatModelSelectorSpecs.vue',
    'app/models/specs/EvaluationLink.vue',
    'app/models/specs/LifecycleChip.vue',
    'app/models/specs/ModelHeading.vue',
    'app/models/specs/TagChip.vue',
  ],
  collapsible: ['app/ui/collapsible/'],
  modal: ['app/ui/dialog/', 'app/ui/sheet/'],
  realtime: ['app/server-state/startRealtime.ts'],
  chat: ['app/conversation/ChatPage.vue', 'app/shell/layouts/ChatLayout.vue'],
  composer: ['app/composer/ChatComposer.vue'],
}

/** Stops at a file that isn't there: it would leave its chunk silently, and the first load would grow. */
export function chunkGroups() {
  return Object.entries(CHUNKS).map(([name, paths]) => {
    const missing = paths.find(
      (path) => path.startsWith('app/') && !existsSync(new URL(`../${path}`, import.meta.url)),
    )
    if (missing) throw new Error(`There is no ${missing}: correct scripts/chunks.ts`)
    return { name, test: new RegExp(paths.join('|')) }
  })
}
