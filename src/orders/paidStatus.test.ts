import { expect, test, vi } from 'vitest'
import { changeStatuses } from './bulk/bulkActions'
import { OrderDesk } from './desk'
import { moveOf } from './kanban/kanbanMove'
import type { OrderRecord } from './order'
import { paidQuestion } from './paidStatus'

test('«Оплачено» for several orders notes no money for those that are cancelled', async () => {
  const statuses: Record<string, string> = { 7: 'canceled', 8: 'received' }
  const paid: string[] = []
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('fetch', async (address: string) => {
    const [, id = '', rest = ''] = /orders\/(\d+)(.*)/.exec(address) ?? []
    if (rest === '/mark-paid') paid.push(id)
    return Response.json({ id: Number(id), order_id: id, status: statuses[id], ok: 1, total: 2, skipped: 0, failed: 1 })
  })
  const orders = [7, 8].map(
    (id) => ({ id, marketplace: 'manual', status: statuses[id], payment_status: '' }) as OrderRecord,
  )
  await changeStatuses(new OrderDesk(), orders, { status: 'paid' })
  expect(paid).toEqual(['8'])
})

test('an own order that is carried to «Відправлено» is not paid without a yes', async () => {
  const order = { id: 7, marketplace: 'manual', status: 'received', payment_status: '' } as OrderRecord
  const asked = vi.fn(() => false)
  vi.stubGlobal('confirm', asked)
  expect(await moveOf(order, 'shipped')).toBeNull()
  expect(asked).toHaveBeenCalledWith(expect.stringContaining('Гроші вже прийшли?'))
})

test.each([
  ['received', 'Посилка, що ще не вирушила'],
  ['delivered', 'знову стане до роботи'],
])('«Оплачено» for an order that is %s tells what comes of it', (status, told) => {
  const order = { id: 7, marketplace: 'manual', status, payment_status: '' } as const
  expect(paidQuestion([order], 'paid')?.text).toContain(told)
})

test('it is asked of the orders of an own site too, and before what is done and paid is sent once more', () => {
  const asked = (marketplace: string, status: string, payment_status: 'paid' | '') =>
    paidQuestion([{ id: 7, marketplace, status, payment_status }], 'paid')?.title
  expect(asked('woocommerce', 'processing', '')).toBe('Гроші вже прийшли?')
  expect(asked('manual', 'delivered', 'paid')).toBe('Повернути виконане до роботи?')
  expect(asked('manual', 'received', 'paid')).toBeUndefined()
})
