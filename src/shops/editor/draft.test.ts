/*
 * Tests how ShopDraft.save merges typed text with what the server holds by then, and how it copes
 * with a lost answer. A stubbed fetch plays the server, so the real path through saving and
 * re-reading runs.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ShopRecord } from '@/core/shop'
import { CARD_FIELDS, ShopDraft } from './draft'

/**
 * The shop as the editor opened it. serve changes the record it is given, so tests hand it a copy.
 */
const stored = { id: 7, name: 'ФОП Лис', prom_login: 'lys@shop.ua', rozetka_login: 'rz@shop.ua' } as ShopRecord
beforeEach(() => void vi.stubGlobal('window', new EventTarget()))
afterEach(() => vi.unstubAllGlobals())

/** Plays the shop's server; gives what is sent to it. */
function serve(shop: ShopRecord, isAnswerLost = () => false) {
  const sent: object[] = []
  vi.stubGlobal('fetch', async (_: string, { method, body }: RequestInit = {}) => {
    if (method !== 'PATCH') return Response.json({ shops: [shop] })
    const change = JSON.parse(String(body))
    sent.push(change)
    // A null leaves the stored value as it is.
    Object.assign(shop, Object.fromEntries(Object.entries(change).filter(([, text]) => text !== null)))
    // Thrown after the change was applied: the answer is lost, not the save.
    if (isAnswerLost()) throw new TypeError('Failed to fetch')
    return Response.json({})
  })
  return sent
}

test("a save takes along what a colleague has changed meanwhile, and the user's own changes over it", async () => {
  const sent = serve({ ...stored, name: 'ФОП Лис О. В.', prom_login: 'new@shop.ua' })
  const draft = new ShopDraft(stored)
  draft.set('prom_api_token', 'token')
  draft.set('rozetka_login', 'own@shop.ua')
  await draft.save(7, CARD_FIELDS.prom)
  expect(sent).toEqual([{ prom_api_token: 'token', prom_login: 'new@shop.ua', prom_password: null }])
  await draft.save(7)
  expect(sent[1]).toMatchObject({ name: 'ФОП Лис О. В.', rozetka_login: 'own@shop.ua' })
  expect(draft.text('name')).toBe('ФОП Лис О. В.')
})

test('a name whose answer was lost is saved, and is no colleague’s when more is typed', async () => {
  let isLost = true
  const sent = serve({ ...stored }, () => isLost)
  const draft = new ShopDraft(stored)
  draft.set('name', 'ФОП Лис О.')
  await draft.save(7)
  expect(draft.hasUnsaved()).toBe(false)
  isLost = false
  draft.set('name', 'ФОП Лис О. В.')
  await draft.save(7)
  // Array lengths must match too, so each save sent exactly one PATCH.
  expect(sent).toMatchObject([{ name: 'ФОП Лис О.' }, { name: 'ФОП Лис О. В.' }])
})
