// @vitest-environment happy-dom
import { record } from 'posthog-js/rrweb'
import { expect, test, vi } from 'vitest'
import { recordingOptions } from './recordingOptions'

// What the recorder expects of a browser, and happy-dom lacks.
vi.stubGlobal('DOMTokenList', document.body.classList.constructor)
vi.spyOn(Node.prototype, 'textContent', 'get').mockImplementation(function (this: Text) {
  return this.data
})
vi.spyOn(document, 'createElement').mockReturnValue(document.createElement('a'))

test.each([
  '<p>SECRET</p>',
  '<h2 id="SECRET">Heading</h2>',
  '<a href="https://files.example/SECRET.pdf">File</a>',
  '<img src="/SECRET.png" alt="SECRET">',
  '<svg><text>SECRET</text></svg>',
  '<input value="SECRET" placeholder="SECRET">',
  '<textarea>SECRET</textarea>',
  '<button aria-label="SECRET" title="SECRET"></button>',
  '<div text="@SECRET"></div>',
])('a masked recording has the layout, but not the secret, of %s', async (html) => {
  const events: unknown[] = []
  document.body.innerHTML = `<main class="before" aria-busy="true">${html}</main>`
  const stop = record({ ...recordingOptions(true), emit: (event) => events.push(event) })
  document.body.insertAdjacentHTML('beforeend', `<main class="after">${html}</main>`)
  await vi.waitFor(() => expect(JSON.stringify(events)).toContain('"class":"after"'))
  stop?.()
  expect(JSON.stringify(events)).toContain('"class":"before","aria-busy":"true"')
  expect(JSON.stringify(events)).not.toContain('SECRET')
})
