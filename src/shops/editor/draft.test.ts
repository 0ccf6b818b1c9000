import { afterEach, expect, test, vi } from 'vitest'
import type { ShopRecord } from '@/core/shop'
import { CARD_FIELDS, ShopDraft } from './draft'

const stored = { id: 7, name: 'ФОП Лис', prom_login: 'lys@shop.ua', rozetka_login: 'rz@shop.ua' } as ShopRecord
afterEach(() => vi.unstubAllGlobals())

test("a save takes along what a colleague has changed meanwhile, and the user's own changes over it", async () => {
  const now = { ...stored, name: 'ФОП Лис О. В.', prom_login: 'new@shop.ua' }
  vi.stubGlobal('fetch', async () => Response.json({ shops: [now] }))
  const draft = new ShopDraft(stored)
  draft.set('prom_api_token', 'token')
  draft.set('rozetka_login', 'own@shop.ua')
  await draft.catchUp(7, CARD_FIELDS.prom)
  expect(draft.fields('prom')).toEqual({ prom_api_token: 'token', prom_login: 'new@shop.ua', prom_password: null })
  await draft.catchUp(7)
  expect([draft.text('name'), draft.fields().rozetka_login]).toEqual(['ФОП Лис О. В.', 'own@shop.ua'])
})
