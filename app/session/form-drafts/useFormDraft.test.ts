// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { startSignedInApp } from '@/server-state/testing/signedInApp'
import { useFormDraft } from './useFormDraft'

const fields = (saved?: { text: string; isOn: boolean }) => ({ text: '', isOn: true, ...saved })
const data = ref(fields())
/** What the service has, which this window may not know yet. */
let stored = data.value

/** The form as it opens. */
function open() {
  startSignedInApp()
  const readNow = async () => {
    data.value = stored
    return stored
  }
  return useFormDraft({ form: 'form', fields, query: { data, readNow } })
}

function save(changes: Partial<typeof stored>) {
  stored = { ...stored, ...changes }
  data.value = stored
}

afterEach(() => {
  open().forget()
  data.value = fields()
  stored = data.value
})

test('a forgotten draft never replaces what another device has saved since', async () => {
  open().values.text = 'half a sen'
  stored = { text: 'A long text', isOn: true }
  const form = open()
  expect(form.values.text).toBe('half a sen')
  form.values.isOn = false
  const send = vi.fn(async (changes) => save(changes))
  await form.save(send)
  expect(send).toHaveBeenCalledExactlyOnceWith({ isOn: false })
  expect(form.values).toEqual({ text: 'A long text', isOn: false })

  expect(form.otherOf('text')).toEqual({ value: 'half a sen', isNewer: false })
  form.values.text = 'A long text, and more'
  form.swap('text')
  expect(form.values.text).toBe('half a sen')
  expect(open().otherOf('text')?.value).toBe('A long text, and more')
})

test('what is being written replaces a newer text only once its writer has seen it', async () => {
  const form = open()
  form.values.text = 'mine'
  stored = { text: 'theirs', isOn: true }
  const send = vi.fn(async (changes) => save(changes))
  await expect(form.save(send)).rejects.toThrow()
  expect(send).not.toHaveBeenCalled()
  expect(form.values.text).toBe('mine')
  expect(form.otherOf('text')).toEqual({ value: 'theirs', isNewer: true })
  await form.save(send)
  expect(stored.text).toBe('mine')
  expect(form.hasDraft.value).toBe(false)
})

test('removed indentation is saved, and an unchanged form reads nothing', async () => {
  save({ text: '    code' })
  const form = open()
  form.values.text = 'code'
  await form.save(async (changes) => save(changes))
  expect(stored.text).toBe('code')
  stored = { ...stored, text: 'theirs' }
  await form.save(async (changes) => save(changes))
  expect(form.values.text).toBe('code')
})

test.each(['first, and more', ''])('"%s", typed during a save, is the next change', async (next) => {
  const form = open()
  form.values.text = 'first'
  const saving = form.save(async (changes) => save(changes))
  form.values.text = next
  await saving
  expect(stored.text).toBe('first')
  expect(form.values.text).toBe(next)
  expect(form.changes.value).toEqual({ text: next })
})

test.each(['the second', ''])('a form for something new then holds "%s"', async (next) => {
  startSignedInApp()
  const openNew = () => useFormDraft({ form: 'new', fields: () => ({ name: '', about: '' }) })
  Object.assign(openNew().values, { name: 'the first', about: 'both' })
  const making = openNew().save(async () => 'made')
  if (next) openNew().values.name = next
  expect(await making).toBe('made')
  expect(openNew().values).toEqual({ name: next, about: next && 'both' })
})
