import type { Locator, Page } from '@playwright/test'
import type { OrderRecord } from '../../src/orders/order'
import { findOrder, openOrder, panel, readOrder } from '../orders/orderPage'
import { button, openCard, PHONE, startPhone } from '../phone/workScreens'
import { expect, signIn, test } from '../service'
import { isWaiting } from '../waybills/waiting'
import { type Ask, asking } from './requests'

/** Counts what is sent to these addresses. */
function countSent(page: Page, addresses: RegExp) {
  const sent: unknown[] = []
  page.on(
    'request',
    (request) =>
      request.method() !== 'GET' &&
      addresses.test(new URL(request.url()).pathname) &&
      sent.push(request.postDataJSON()),
  )
  return sent
}

// What takes money or ships goods --------------------------------------------------------------------------------------

const BUYER = 'Шевченко Олена\n+380 67 123 45 67\nКиїв, відділення №5'
const markPaid = (ask: Ask, { id, marketplace }: OrderRecord) =>
  ask(`POST /api/orders/${id}/mark-paid`, { marketplace, source: 'manual' })

interface Sending {
  on: 'desk' | 'phone'
  /** Opens what the user decides by, and gives its last button and the place that tells the difference. */
  open: (page: Page, order: OrderRecord) => Promise<{ press: Locator; told: Locator }>
  theirs: (ask: Ask, order: OrderRecord) => Promise<unknown>
  difference: string
  address: RegExp
  /** What goes when the user presses again. */
  sent?: Record<string, unknown>
}
const SENDINGS: Record<string, Sending> = {
  'a waybill in one click, for a buyer who has just paid': {
    on: 'desk',
    async open(page, order) {
      await openOrder(page, order)
      return { press: panel(page).getByRole('button', { name: 'Виписати ТТН Нова Пошта' }), told: panel(page) }
    },
    theirs: markPaid,
    difference: 'тепер «оплачено»',
    address: /np-auto$/,
  },
  'a waybill’s form that would collect the money again': {
    on: 'desk',
    async open(page, order) {
      await openOrder(page, order)
      await button(panel(page), 'або виписати вручну').click()
      const dialog = page.getByRole('dialog', { name: 'Виписати ТТН Нова Пошта' })
      await button(dialog, 'Відділення').click()
      await dialog.getByLabel('Дані клієнта одним блоком').fill(BUYER)
      await button(dialog, 'Розібрати та підставити').click()
      await expect(dialog.getByRole('group', { name: 'Відділення' })).toContainText('№5')
      await dialog.getByLabel('Вага, кг').fill('3')
      return { press: button(dialog, 'Виписати ТТН'), told: dialog }
    },
    theirs: markPaid,
    difference: 'тепер «оплачено»',
    address: /np-ttn$/,
    sent: { backward_money: null, weight: 3, recipient_name: 'Шевченко Олена' },
  },
  'the phone’s waybill, from a ФОП that no longer ships the order': {
    on: 'phone',
    async open(page, order) {
      const card = await openCard(page, order)
      return { press: button(card, 'Виписати ТТН'), told: card }
    },
    theirs: (ask, { id }) => ask(`PATCH /api/orders/${id}/fulfill-shop`, { shop_id: 2 }),
    difference: 'ФОП: було',
    address: /np-auto$/,
  },
}

for (const [name, { on, open, theirs, difference, address, sent }] of Object.entries(SENDINGS))
  test(`${name}: nothing is sent until the user has seen the difference`, async ({ page: desk, secondPage }) => {
    const page = on === 'desk' ? desk : await secondPage(PHONE)
    const me = on === 'desk' ? await signIn(page) : await startPhone(page)
    const order = await findOrder(
      page,
      me,
      'marketplace=prom',
      (row) => isWaiting(row) && row.payment_option_name === 'Оплата при отриманні' && row.payment_status !== 'paid',
    )
    const { press, told } = await open(page, order)
    const requests = countSent(page, address)
    await theirs(asking(page, me), order)
    await press.click()
    await expect(told.getByRole('alert')).toContainText(difference)
    expect(requests).toEqual([])
    await press.click()
    await expect.poll(() => requests.length).toBe(1)
    if (sent) expect(requests[0]).toMatchObject(sent)
    await expect.poll(async () => (await readOrder(page, me, order.id)).ttn).not.toBe('')
  })
