import type { Page } from '@playwright/test'
import type { OrderRecord } from '../../src/orders/order'
import { findOrder, openOrder, panel, readOrder } from '../orders/orderPage'
import { button, issueReceipt, openCard, PHONE, startPhone } from '../phone/workScreens'
import { expect, signIn, test } from '../service'
import { isWaiting } from '../waybills/waiting'
import { asking } from './requests'

/** Holds a write back until every device has sent it: none can know of the others'. */
async function sendTogether(devices: Page[], address: string, presses: () => Promise<unknown>) {
  let release = () => {}
  const allSent = new Promise<void>((resolve) => (release = resolve))
  let sent = 0
  for (const device of devices)
    await device.route(address, async (route) => {
      if (++sent === devices.length) release()
      await allSent
      await route.continue()
    })
  await presses()
  await allSent
}

test('an order worked on the phone and in the workspace at once gets one waybill and one receipt', async ({
  page: desk,
  secondPage,
}) => {
  test.slow()
  const me = await signIn(desk)
  // Of an accepted one that the carrier collects for, nothing is asked before its waybill or after it.
  const isClear = (one: OrderRecord) => isWaiting(one) && one.status === 'received' && !one.payment_status
  const order = await findOrder(desk, me, 'marketplace=prom', isClear)
  const phone = await secondPage(PHONE)
  await startPhone(phone)
  const [card] = await Promise.all([openCard(phone, order), openOrder(desk, order)])

  await sendTogether([desk, phone], '**/np-auto', async () => {
    await button(panel(desk), 'Виписати ТТН Нова Пошта').click()
    await button(card, 'Виписати ТТН').click()
  })
  await expect.poll(async () => (await readOrder(desk, me, order.id)).ttn).toMatch(/^\d{14}$/)
  const { ttn } = await readOrder(desk, me, order.id)
  for (const shown of [panel(desk), card]) await expect(shown).toContainText(ttn)

  await sendTogether([desk, phone], '**/fiscal-receipt', async () => {
    await button(panel(desk), 'Виписати чек').click()
    await button(desk.getByRole('dialog'), 'Видати чек').click()
    await issueReceipt(phone, card)
  })
  const receiptCode = async () => (await readOrder(desk, me, order.id)).fiscal?.fiscal_code ?? ''
  await expect.poll(receiptCode).not.toBe('')
  for (const shown of [panel(desk), card]) await expect(shown).toContainText(await receiptCode())

  const { items } = await asking(desk, me)('GET /api/action-log')
  const log = items.map(({ summary }: { summary: string }) => summary).join('\n')
  expect(log.match(/додано ТТН|видано чек/g)).toEqual(['видано чек', 'додано ТТН'])
})
