/*
 * Checks when mayChangeIssuer puts a question to the seller and when it answers true at once, with
 * the server and the question both stubbed.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { askInBrowser, declareQuestions } from '@/core/askFirst'
import { mayChangeIssuer } from './promReceipts'

vi.stubGlobal('window', {})
vi.stubGlobal('localStorage', { getItem: () => null })
// The question handler outlives a single test, so the mock is replaced after each one.
afterEach(() => declareQuestions(askInBrowser))

const sold = {
  id: 1,
  shop_id: 2,
  marketplace: 'prom',
  status: 'delivered',
  amount_total: 500,
  payment_option_name: 'Пром-оплата',
  date_created: '2026-12-01T10:00:00',
}

test('a server that applies the choice to earlier sales: they are told, whichever ФОП is on the screen', async () => {
  vi.stubGlobal('fetch', async (_: string, { headers }: RequestInit) => {
    // Only a request with shop 2's own header gets the sale; with another one the list would be
    // empty and nothing would be asked.
    const items = new Headers(headers).get('X-Active-Shop-Id') === '2' ? [sold] : []
    return Response.json({ items, total: items.length })
  })
  const ask = vi.fn(async () => false)
  declareQuestions(ask)
  expect(await mayChangeIssuer({ id: 2 }, 'prom')).toBe(false)
  expect(ask).toHaveBeenCalledWith(expect.objectContaining({ title: 'Вибір змінить і 1 продаж без чека' }))
  // Where it holds for later ones alone, nothing is asked.
  expect(await mayChangeIssuer({ id: 2, prom_receipts_since: null }, 'prom')).toBe(true)
})
