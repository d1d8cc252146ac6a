import { computed, type Ref, reactive, ref } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { useAuthState } from '../state/useAuthState'
import { type FieldEdit, fieldVersions, isSame } from './fieldVersions'
import { openFormDraft } from './openFormDraft'
import type { FieldEdits } from './startFormDrafts'

interface FormDraftOptions<Values, Saved> {
  /** The form's name in the storage, with the id of the record that it changes. */
  form: string
  /** The values of a saved record, or of a new one. */
  fields: (saved?: Saved) => Values
  /** The record that the form changes. Without one the form makes something new. */
  query?: {
    /** Undefined until it has loaded. */
    data: Readonly<Ref<Saved | undefined>>
    /** Reads the record again before a save. */
    readNow?: () => Promise<Saved>
  }
}

export type FormDraft<Values extends object> = ReturnType<typeof useFormDraft<Values>>

/**
 * A form's values, kept for the signed-in user until they are saved or cancelled. Each remembers the saved
 * value that it began from, so that a draft never replaces something newer that its writer hasn't seen.
 */
export function useFormDraft<Values extends object, Saved = never>({
  form,
  fields,
  query,
}: FormDraftOptions<Values, Saved>) {
  type Fields = Record<string, unknown>
  const fieldsOf = (record?: Saved) => fields(record) as Fields
  const { uid } = useAuthState()
  const owner = uid.value
  const stored = openFormDraft(owner, form)
  const edits: Readonly<Ref<FieldEdits>> = stored.edits
  const empty = fieldsOf()
  const names = Object.keys(empty)
  /** The fields in which somebody has written since the form opened. */
  const written = new Set<string>()
  const isSaving = ref(false)

  const saved = computed(() => {
    if (!query || query.data.value !== undefined) return fieldsOf(query?.data.value)
    // Not read yet, or deleted: nothing is newer than the draft.
    return Object.fromEntries(names.map((name) => [name, edits.value[name]?.base ?? empty[name]]))
  })
  const versionsOf = (name: string, now = saved.value, made = edits.value) =>
    fieldVersions(now[name], made[name], written.has(name))

  function changesTo(now: Fields, made: FieldEdits) {
    const shown = names.map((name) => [name, versionsOf(name, now, made).shown] as const)
    return Object.fromEntries(shown.filter(([name, value]) => !isSame(value, now[name])))
  }
  const changes = computed(() => changesTo(saved.value, edits.value) as Partial<Values>)
  /** Whether there is anything that isn't saved. */
  const hasDraft = computed(() => names.some((name) => name in changes.value || versionsOf(name).other))

  function write(next: FieldEdits) {
    // The user may have signed out before a response arrived.
    if (uid.value === owner) stored.write(next)
  }

  function edit(name: string, value: unknown, change?: Partial<FieldEdit>) {
    written.add(name)
    write({ ...edits.value, [name]: { value, base: saved.value[name], ...change } })
  }

  const field = (name: string) =>
    computed({
      get: () => versionsOf(name).shown,
      set(value) {
        const { other } = versionsOf(name)
        const { base, earlier } = edits.value[name] ?? {}
        edit(name, value, other?.isNewer ? { base, earlier } : { earlier: other?.value })
      },
    })

  /**
   * Sends the changes, after reading the record again. Fails if there is something newer in a field that the
   * user has changed. A form for something new is empty afterwards, unless the next one was begun meanwhile.
   */
  async function save<Result>(send: (changes: Partial<Values>) => Promise<Result>) {
    if (isSaving.value || !hasDraft.value) return
    isSaving.value = true
    try {
      // What is typed from now on is the next change.
      const made = edits.value
      const seen = saved.value
      const now = query?.readNow ? fieldsOf(await query.readNow()) : seen
      const sent = changesTo(now, made)
      const hasChanges = Object.keys(sent).length > 0
      const isUnseen = (name: string) => {
        const { other } = versionsOf(name, now, made)
        return !isSame(now[name], seen[name]) && other && (other.isNewer || !hasChanges)
      }
      if (names.some(isUnseen)) throw new Error(translate('changed-meanwhile'))
      if (!hasChanges) return
      const result = await send(sent as Partial<Values>)
      if (!query) {
        if (edits.value === made && uid.value === owner) stored.clearSent()
        return result
      }
      const settled = Object.entries(sent).map(([name, base]) => {
        const isSettled = edits.value[name] === made[name]
        return [name, { ...edits.value[name], ...(isSettled && { value: base }), base }]
      })
      write({ ...edits.value, ...Object.fromEntries(settled) })
      return result
    } finally {
      isSaving.value = false
    }
  }

  return {
    values: reactive(Object.fromEntries(names.map((name) => [name, field(name)]))) as Values,
    saved: saved as Readonly<Ref<Values>>,
    changes,
    isSaving,
    hasDraft,
    save,
    forget() {
      written.clear()
      write({})
    },
    /** What else there is for a field: a newer value, or a draft that began before it. */
    otherOf: (name: keyof Values & string) => (isSaving.value ? undefined : versionsOf(name).other),
    /** Shows the other version. The present one waits in its place. */
    swap(name: keyof Values & string) {
      const { shown, other } = versionsOf(name)
      if (other) edit(name, other.value, { earlier: isSame(shown, saved.value[name]) ? undefined : shown })
    },
    /** Drops the other version. */
    discard: (name: keyof Values & string) => edit(name, versionsOf(name).shown),
  }
}
