import { expect, test, vi } from 'vitest'
import { saveRule, saveStandardPreset } from './automationData'
import { NEW_RULE } from './rules/examples'

const saveAsRule = (text: string) => saveRule({ ...NEW_RULE, actions: [{ type: 'chat', text }] }, true)
const saveAsPreset = (text: string) => saveStandardPreset('thanks', { text })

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
