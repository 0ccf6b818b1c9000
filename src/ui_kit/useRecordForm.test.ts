import { createElement } from 'react'
import { renderToString } from 'react-dom/server'
import { expect, test, vi } from 'vitest'
import { dropKept } from '@/core/kept'
import { formKey, useRecordForm } from './useRecordForm'

const opened = { slug: 'чай', title: '' }
let now = opened
let letGo = () => {}
const record = { key: 'address', read: async () => now }
/** A server that keeps an address in its own words, once it is let go. */
async function send(whole: typeof opened) {
  await new Promise<void>((done) => (letGo = done))
  now = { ...whole, slug: whole.slug.toLowerCase() }
}

type RecordForm = ReturnType<typeof useRecordForm<typeof opened>>
function Form({ take }: { take: (form: RecordForm) => void }) {
  take(useRecordForm(record, now, { names: {}, send }))
  return null
}
/** The form as it is drawn now. */
function drawn() {
  const forms: RecordForm[] = []
  renderToString(createElement(Form, { take: (form) => forms.push(form) }))
  return forms[0] as RecordForm
}
const sending = () => new Promise((done) => setTimeout(done, 5))

test.each([
  ['nothing else is typed', undefined, 'кава', false],
  ['more is typed meanwhile', 'Кава мелена', 'Кава мелена', true],
  ['it is typed back meanwhile', 'чай', 'чай', true],
])('after saving, where %s', async (_, typedSince, shown, isTyped) => {
  vi.stubGlobal('window', new EventTarget())
  now = opened
  dropKept(formKey(record))
  drawn().change({ slug: 'Кава' })
  const saving = drawn().save()
  await sending()
  if (typedSince) drawn().change({ slug: typedSince })
  expect(drawn().form.slug).toBe(typedSince ?? 'Кава')
  letGo()
  await saving
  expect([drawn().form.slug, drawn().isTyped]).toEqual([shown, isTyped])
})
