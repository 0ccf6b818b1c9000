/*
 * Checks how the server's preview answer is turned into a mapping and into a new price for the
 * test card, with fetch replaced by a stub.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { ListingDraftRecord } from '../listingDraft'
import { previewPriceFile, repriceTestCard } from './priceFileData'

const choices = { markup: '30', roundMode: '9', usesRrp: true, mapping: null }
const file = new File([], 'price.xlsx')

beforeEach(() => {
  // Stand in for browser globals that Node doesn't provide in the same form.
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('localStorage', { getItem: () => null })
})

test('a field whose column is null has none', async () => {
  vi.stubGlobal('fetch', async () => Response.json({ mapping: { name: 0, sku: null } }))
  expect((await previewPriceFile(file, choices)).mapping).toEqual({ name: 0 })
})

test.each([
  [1809, [{ price: 1809 }]],
  [1569, []],
  [null, []],
])('a test card of 1569 that the markup makes %s is sent %j', async (sale_price, changes) => {
  // Only PATCH bodies are collected, because the preview request goes through the same stub.
  const sent: unknown[] = []
  vi.stubGlobal('fetch', async (_address: string, { method, body }: RequestInit) => {
    if (method === 'PATCH') sent.push(JSON.parse(String(body)))
    return Response.json({ sample: [{ sale_price }] })
  })
  const card = await repriceTestCard({ id: 7, price: 1569 } as ListingDraftRecord, file, choices)
  expect(sent).toEqual(changes)
  // Where no change is expected, changes[0] is undefined and spreads to nothing, so the card must
  // come back as it was.
  expect(card).toEqual({ id: 7, price: 1569, ...changes[0] })
})
