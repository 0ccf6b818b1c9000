import { afterEach, expect, test, vi } from 'vitest'
import { storeActiveShop } from '@/core/api/browserSession'
import type { OrderDetail } from '@/orders/order'
import { makeOrderInvoice } from './b2bData'
import { contentOf, filledInBy, formOf } from './b2bForm'

afterEach(() => {
  vi.unstubAllGlobals()
  storeActiveShop('')
})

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

test('an invoice of its own begins with the ФОП that the workspace shows, if that one can issue it', () => {
  const seller = (shop_id: number, error: string | null) => ({
    shop_id,
    error,
    name: '',
    edrpou: null,
    vat_payer: false,
  })
  const sellers = [seller(1, 'Без реквізитів'), seller(2, null), seller(3, null)]
  const startOf = (chosen: string) => {
    storeActiveShop(chosen)
    return formOf({ sellers }, false).shopId
  }
  expect(['3', '1', ''].map(startOf)).toEqual([3, 2, 2])
})

test("a mistyped code's firm leaves neither name nor address in the invoice of the right one, typed ones stay", () => {
  const [wrong, right] = [
    { name: 'ТОВ «Орион»', address: 'Харків' },
    { name: 'ПП «Затишок»', address: 'Одеса' },
  ]
  const first = filledInBy(wrong, { name: ' ', address: 'Склад 2' })
  expect(filledInBy(right, first, wrong)).toEqual({ name: 'ПП «Затишок»', address: 'Склад 2' })
})
