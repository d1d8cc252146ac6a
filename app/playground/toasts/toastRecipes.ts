/*
 * Defines the toasts the playground can fire, each as a label, an explanation and a `fire`
 * function. The caller passes its switches in as `options`; the recipes spread them first and add
 * their own action or description afterwards, so the recipe wins where both set a key. Most
 * recipes are self-contained, while `fireBrainCreated` and `idleAction` are exported because the
 * bench builds toasts with them too. The promise recipe is the exception that takes no options and
 * names its toaster itself.
 */
import { type ExternalToast, toast } from 'vue-sonner'
import { shortFileName } from '@/foundation/files/fileNames'
import { translate } from '@/foundation/i18n/i18n'

interface ToastRecipe {
  /**
   * The label and the detail are only for the page; `fire` receives neither.
   */
  label: string
  detail: string
  shipped?: true
  /** Left out when all are fired at once. */
  isSlow?: true
  /** `options` carries the page's switches. */
  fire: (options: ExternalToast) => unknown
}

/**
 * Every toast of the bench has to carry this id. It selects the toaster that shows the toast, and
 * it is how the bench finds its own toasts when it clears them.
 */
export const TOASTER_ID = 'playground'
const EXPORT_MS = 2200

/**
 * The handler does nothing on purpose: the bench is about how a button looks and sits. The same
 * shape serves as `action` and as `cancel`.
 */
export const idleAction = (label: string) => ({ label, onClick: () => {} })

/**
 * The suffix is appended after translation, so callers can tell otherwise equal toasts apart. Used
 * directly as a recipe's `fire`, it gets only the options and the suffix stays empty.
 */
export function fireBrainCreated(options: ExternalToast, suffix = '') {
  const action = idleAction(translate('brain-picker-open-page'))
  toast.success(translate('brain-created') + suffix, { ...options, action })
}

/**
 * Takes the name first and returns the `fire` function, so that two recipes differ only in the
 * file name. The title may break anywhere because a file name often has no spaces to wrap at, and
 * `min-w-0` lets the content shrink below its natural width.
 */
const fileSaved = (name: string) => (options: ExternalToast) =>
  toast.success(translate('file-saved-named', { name: shortFileName(name) }), {
    ...options,
    classes: { content: 'min-w-0', title: 'wrap-anywhere' },
    action: idleAction(translate('open')),
    cancel: idleAction(translate('share')),
  })

/**
 * The recipes marked `shipped` repeat toasts of the application, and their details say where each
 * comes from, so a change there has to be copied here by hand. The rest are cases made up for the
 * layout.
 */
export const TOAST_RECIPES: ToastRecipe[] = [
  {
    label: 'Brain created',
    detail: 'BrainSection, verbatim: a success toast whose action is the whole reason it exists.',
    shipped: true,
    fire: fireBrainCreated,
  },
  {
    label: 'Created, not attached',
    detail: 'useComposerBrain, verbatim: a long error title above a short action — the wrapping case.',
    shipped: true,
    fire: (options) =>
      toast.error(translate('brain-created-not-attached'), {
        ...options,
        action: idleAction(translate('brain-retry-attachment')),
      }),
  },
  {
    label: 'File saved (native shells)',
    detail:
      'useFileSave, verbatim: what follows a download on a phone or in the desktop app — one line, Open is the action, Share (Show in folder on the desktop) the quiet half. The only shipped toast with a cancel.',
    shipped: true,
    fire: fileSaved('My_conversation.pdf'),
  },
  {
    label: 'File saved, long name',
    detail:
      'The same toast with an 80-character title: the name truncates inside the cap, the buttons keep their row.',
    shipped: true,
    fire: fileSaved('Quarterly_planning_notes_and_follow-ups_from_the_March_offsite_message_6f2a1c.md'),
  },
  {
    label: 'Action + cancel',
    detail: 'The cancel is styled as the quiet half of a pair so the action keeps the only colour.',
    // Uses the bare `toast` call, so this one has no kind such as success or error.
    fire: (options) =>
      toast('Attachment removed', { ...options, action: idleAction('Undo'), cancel: idleAction('Dismiss') }),
  },
  {
    label: 'Title + description + action',
    detail: 'Two text rows beside a 28px button — the case that decides whether the button reads as centred.',
    fire: (options) =>
      toast.success('Workspace updated', {
        ...options,
        description: 'Members will see the new name the next time they load the workspace.',
        action: idleAction('View'),
      }),
  },
  {
    label: 'Long title + long action',
    detail: 'The width stress test: the toast grows as far as the toaster allows, then the title wraps.',
    fire: (options) =>
      toast.warning('This conversation was moved to another folder by someone else', {
        ...options,
        action: idleAction('Open the folder'),
      }),
  },
  {
    label: 'No action',
    detail: 'The common case — most of the app’s toasts are one line and nothing to press.',
    // Passes the options through unchanged, so it shows the effect of the switches with nothing
    // added.
    fire: (options) => toast.success('Copied to clipboard', options),
  },
  {
    label: 'Arabic (RTL strings)',
    detail: 'Real Arabic strings. Flip the direction too: the toaster mirrors the action from its own.',
    fire: (options) => toast.success('تم إنشاء العقل', { ...options, action: idleAction('افتح هذا العقل') }),
  },
  {
    label: 'Promise (loading → success)',
    detail: 'It ignores the switches: the loading state has no close button, and the result no action.',
    isSlow: true,
    // The promise is created on firing, not when the list is built, so each press gets its own
    // 2200 ms of loading. It only ever resolves, so the error text is there to complete the set.
    // Since the options are ignored, the toaster id has to be given here or the toast would not be
    // addressed to the bench.
    fire: () =>
      toast.promise(new Promise((resolve) => setTimeout(resolve, EXPORT_MS)), {
        toasterId: TOASTER_ID,
        loading: 'Exporting conversation…',
        success: 'Export ready',
        error: 'Export failed',
      }),
  },
]
