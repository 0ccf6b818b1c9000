import { expect, test, vi } from 'vitest'
import { apiFetcher } from '@/core/api/reads'
import { finished, makeRule, savePreset } from './automationData'
import { NEW_RULE } from './rules/examples'

const saveAsRule = (text: string) => makeRule(finished({ ...NEW_RULE, actions: [{ type: 'chat', text }] }, true))
const saveAsPreset = (text: string) => savePreset('thanks', { text })

test.each([
  ['a rule', saveAsRule],
  ['a standard automation', saveAsPreset],
])('variables typed by hand reach the server in %s as it knows them', async (_what, save) => {
  const sent: string[] = []
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('fetch', async (_address: string, { body }: RequestInit = {}) => {
    if (body) sent.push(String(body))
    return Response.json({})
  })
  await save("{ім'я}, {Ім’я}, {імя}: {ттн}, {до оплати}, {знижка}, {ttn}")
  expect(sent).toEqual([expect.stringContaining('"{імʼя}, {імʼя}, {імʼя}: {ТТН}, {до_оплати}, {знижка}, {ТТН}"')])
})

test('a saved rule is in the list by the time its editor closes', async () => {
  let list = (_answer: Response) => {}
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('fetch', (_address: string, { method }: RequestInit = {}) =>
    method === 'POST' ? Promise.resolve(Response.json({})) : new Promise<Response>((resolve) => (list = resolve)),
  )
  void apiFetcher('/api/automations')
  const isOver = vi.fn()
  const saving = saveAsRule('Дякуємо').then(isOver)
  await new Promise((resolve) => setTimeout(resolve))
  expect(isOver).not.toHaveBeenCalled()
  list(Response.json({ rules: [] }))
  await saving
})
