import { afterEach, expect, test, vi } from 'vitest'
import type { OrderDetail } from '@/orders/order'
import { makeOrderInvoice } from './b2bData'
import { contentOf, formOf } from './b2bForm'

afterEach(() => vi.unstubAllGlobals())

test('a firm gets no invoice for goods that the order no longer has', async () => {
  const opened = {
    id: 7,
    order_id: '7',
    marketplace: 'rozetka',
    status: 1,
    amount_total: 500,
  } as unknown as OrderDetail
  const send = vi.fn(async (_address: string, _init?: RequestInit) => Response.json({ ...opened, amount_total: 1000 }))
  vi.stubGlobal('fetch', send)
  const content = contentOf(formOf({ items: [{ name: 'Чашка', qty: 1, price: 500 }] }, true))
  await expect(makeOrderInvoice(opened, content)).rejects.toThrow(/Сума: було «500\s.* тепер «1\s000\s/)
  expect(send).toHaveBeenCalledOnce()
})
