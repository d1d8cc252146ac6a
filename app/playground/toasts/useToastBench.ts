/*
 * Provides the state and the actions of the toast playground. A reactive set of switches is read
 * by `options`, which builds the options for a toast at the moment it is fired. The actions fire a
 * single kind, every quick recipe in turn, or one toast per button size, and all of them aim at
 * the same toaster id. `dismissAll` relies on that id to clear the bench without touching other
 * toasts.
 */
import { promiseTimeout } from '@vueuse/core'
import { type CSSProperties, computed, onUnmounted, reactive } from 'vue'
import { type ExternalToast, toast } from 'vue-sonner'
import { capitalizeFirst } from '@/models/specs/metricUnits'
import { fireBrainCreated, idleAction, TOAST_RECIPES, TOASTER_ID } from './toastRecipes'

/**
 * An entry without a `style` means that the toaster's stylesheet decides, which is how the
 * `shipped` size works.
 */
interface ActionSize {
  value: string
  label: string
  title: string
  style?: CSSProperties
}

/**
 * `as const` turns the lists into unions of literals. For the kinds, that is what lets `fireKind`
 * index `toast` with a checked method name.
 */
export const TOAST_POSITIONS = ['bottom-center', 'top-center', 'bottom-right', 'top-right'] as const
export const TOAST_KINDS = ['success', 'error', 'warning', 'info', 'loading', 'message'] as const

/** Without a fill, one size looks like the next. */
const FILLED = { background: 'var(--text)', color: 'var(--raised)', fontSize: '12px', borderRadius: '6px' }

export const TOAST_ACTION_SIZES: ActionSize[] = [
  {
    value: 'shipped',
    label: 'shipped — text (28px)',
    title:
      'What the toaster’s stylesheet paints: 28px tall, 10px inline padding, accent text without a fill.',
  },
  {
    value: 'md',
    label: '28px',
    title: 'The shipped height with a solid fill: easy to hit, but tall beside a single 13px line.',
    style: { ...FILLED, height: '28px', paddingInline: '10px' },
  },
  {
    value: 'sm',
    label: 'sm (32px)',
    title: 'The sm button’s size: comfortable to hit, but it starts to outweigh the message.',
    style: { ...FILLED, height: '32px', paddingInline: '12px' },
  },
  {
    value: 'legacy',
    label: 'before',
    title: 'The old rule: about 48px tall, and still reading as secondary.',
    style: {
      height: 'auto',
      padding: '16px 24px',
      fontSize: '12px',
      borderRadius: '8px',
      background: 'transparent',
      color: 'currentColor',
      border: '1px solid currentColor',
      boxShadow: 'none',
    },
  },
]

/**
 * Applied only while the width switch is `fixed`. Otherwise the style is left undefined and the
 * toast keeps the size its styles give it.
 */
const FIXED_WIDTH: CSSProperties = { width: 'var(--width)', insetInline: 'auto', marginInline: 0 }

/** The switches of the toast bench, and everything that fires into its toaster. */
export function useToastBench() {
  // The position, direction, expansion and rich colours don't go into `options`, so changing them
  // is a matter for whoever renders the toaster. The others are read when a toast is fired and
  // leave the ones already on screen as they are.
  const switches = reactive({
    position: 'bottom-center' as (typeof TOAST_POSITIONS)[number],
    dir: 'ltr' as 'ltr' | 'rtl',
    expand: true,
    richColors: false,
    sticky: true,
    closeButton: false,
    actionSize: 'shipped',
    width: 'hug',
  })
  // Gives undefined for a value that isn't in the list, and the optional chaining below treats
  // that like the shipped size.
  const actionSize = computed(() => TOAST_ACTION_SIZES.find(({ value }) => value === switches.actionSize))
  // Kept apart from `options` so that the size comparison can aim at the same toaster without
  // taking over the other switches.
  const placement = () => ({
    toasterId: TOASTER_ID,
    style: switches.width === 'fixed' ? FIXED_WIDTH : undefined,
  })

  // A function rather than a computed value, so each toast gets an object of its own. A sticky
  // toast has an infinite duration; otherwise the duration is left undefined, so the bench imposes
  // none.
  const options = (): ExternalToast => ({
    ...placement(),
    closeButton: switches.closeButton,
    duration: switches.sticky ? Number.POSITIVE_INFINITY : undefined,
    actionButtonStyle: actionSize.value?.style,
    cancelButtonStyle: actionSize.value?.style,
  })

  /** One by one: the application's own toasts stay, and only a toast dismissed by id is not replayed. */
  function dismissAll() {
    for (const shown of toast.getToasts()) {
      // The `in` test skips entries without a `toasterId`, and the comparison then skips toasts of
      // other toasters.
      if ('toasterId' in shown && shown.toasterId === TOASTER_ID) toast.dismiss(shown.id)
    }
  }
  // Toasts live in the library's store rather than in this component, so sticky ones would
  // otherwise outlast the page.
  onUnmounted(dismissAll)

  return {
    switches,
    actionSize,
    options,
    dismissAll,
    fireKind(kind: (typeof TOAST_KINDS)[number]) {
      // Loading and message toasts go without a button; the other four kinds get one that does
      // nothing.
      const action = kind === 'loading' || kind === 'message' ? undefined : idleAction('Action')
      toast[kind](`${capitalizeFirst(kind)} toast`, { ...options(), action })
    },
    // Leaves out the slow recipes. `options()` is called for each recipe, so a switch changed
    // midway applies to the toasts that are still to come.
    fireEveryRecipe: () =>
      fireInTurn(
        TOAST_RECIPES.filter(({ isSlow }) => !isSlow),
        ({ fire }) => fire(options()),
      ),
    compareActionSizes() {
      // The comparison makes sense only with all sizes in view at once, so this turns the stack
      // open and leaves the switch on afterwards. The toasts also stay until dismissed, whatever
      // the sticky switch says.
      switches.expand = true
      return fireInTurn(TOAST_ACTION_SIZES, ({ label, style }) => {
        fireBrainCreated(
          { ...placement(), duration: Number.POSITIVE_INFINITY, actionButtonStyle: style },
          ` — ${label}`,
        )
      })
    },
  }
}

/** Toasts that mount in the same tick are stacked upside down. */
async function fireInTurn<Item>(items: Item[], fire: (item: Item) => unknown) {
  // A zero timeout still yields to the event loop, so Vue can mount one toast before the next is
  // fired. The caller's promise settles after the last item, and an empty list fires nothing.
  for (const item of items) {
    fire(item)
    await promiseTimeout(0)
  }
}
