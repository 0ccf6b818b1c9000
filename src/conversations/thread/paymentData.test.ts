import { afterEach, expect, test, vi } from 'vitest'
import type { ShownThread } from '../chat'
import { makePaymentText } from './paymentData'

afterEach(() => vi.unstubAllGlobals())

const shop = { id: 1, legal_name: 'ФОП Ковальчук', iban: 'UA213223130000026007233566001', edrpou: '3184710381' }
const thread = { id: 5, shop_id: 1, order_id: '204518', marketplace: 'prom' } as ShownThread

test.each([
  [
    'an owing order',
    { amount_total: 1350.5, prepaid: 100 },
    { amount: '1250.50', order_id: '204518' },
    'Оплатити 1\u00a0250,5 грн можна',
  ],
  // The page of an order that is paid or cancelled takes no money.
  ['a paid order, after a yes', { payment_status: 'paid' }, { amount: '', order_id: null }, 'Оплатити можна'],
  ['a cancelled order', { status: 'canceled' }, { amount: '', order_id: null }, 'Оплатити можна'],
  // How many he wants, and whether these, nobody knows.
  ['goods that he asks about', null, { amount: '', order_id: null }, 'Оплатити можна'],
])('the buyer of %s gets a link that can be paid', async (_, state, link, words) => {
  const order = { order_id: '204518', shop_id: 1, amount_total: 500, prepaid: 0, ...state }
  const send = vi.fn(async (address: string, init?: RequestInit) => {
    if (init?.method === 'POST') return Response.json({ url: 'https://kordyx.test/pay/k' })
    return Response.json(address === '/api/shops' ? { shops: [shop] } : order)
  })
  vi.stubGlobal('fetch', send)
  vi.stubGlobal('window', { confirm: () => true })
  vi.stubGlobal('location', { href: 'https://kordyx.test/' })
  const text = await makePaymentText(state ? thread : { ...thread, order_id: null, product_sku: 'tk-450' })
  expect(text).toContain(words)
  expect(text).toContain('https://kordyx.test/pay/k')
  expect(JSON.parse(String(send.mock.lastCall?.[1]?.body))).toMatchObject(link)
})
