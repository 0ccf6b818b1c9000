/*
 * Runs adjustStock against SWR's default cache with a stubbed server answer, and looks at the
 * cached rows and the toasts that come of it.
 */
import { SWRConfig } from 'swr'
import { expect, test, vi } from 'vitest'
import { refreshes } from '@/core/api/reads'
import { onEvent } from '@/core/events'
import { adjustStock } from './stockData'

test('the last piece is written off: its row stays in a list without empty ones, with what the stock has now', async () => {
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('localStorage', { getItem: () => null })
  vi.stubGlobal('fetch', async () => Response.json({ sku: 'A1', new_qty: 0 }))
  const reread = vi.fn()
  refreshes.tell = reread
  const { cache } = SWRConfig.defaultValue
  const list = '/api/master-stock?hide_zero=true'
  // A colleague has sold two of the three.
  const items = [
    { sku: 'A1', qty: 3 },
    { sku: 'B2', qty: 5 },
  ]
  // SWR keeps the original key of an entry under _k and tests that one when a mutate is given a
  // key filter.
  cache.set(list, Object.assign({ data: { items } }, { _k: list }))

  await adjustStock('A1', -1)
  // The step first shows 3 − 1 = 2, then new_qty from the answer replaces it with 0. The other row
  // is untouched.
  expect(cache.get(list)?.data.items).toEqual([
    { sku: 'A1', qty: 0 },
    { sku: 'B2', qty: 5 },
  ])
  expect(reread).not.toHaveBeenCalled()
})

test('a card that keeps its old quantity is named: it would go on selling what has gone', async () => {
  vi.stubGlobal('fetch', async () => Response.json({ sku: 'A1', new_qty: 0, errors: ['Prom: картку не оновлено'] }))
  const told = vi.fn()
  onEvent('toast', told)
  await adjustStock('A1', -1)
  expect(told).toHaveBeenCalledOnce()
})
