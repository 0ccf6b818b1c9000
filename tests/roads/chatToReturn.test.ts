/*
 * Follows one order from a chat message through payment, waybill, picking, receipt and label to
 * its return and cancellation. Most steps go through the API; the order form, the picking and the
 * label go through the screens. Snapshots of stock, buyer, overview and finance are taken before
 * the sale, after it and after the return, and are compared as whole objects. At the end the
 * action log has to tell the same story in the same order.
 */
import type { Page } from '@playwright/test'
import { TEST_START } from '../../service/core/clock'
import { kyivDay } from '../../service/core/days'
import { play } from '../conversations/outside'
import { openOrder, panel, section } from '../orders/orderPage'
import { button } from '../phone/workScreens'
import { expect, signIn, test } from '../service'
import { type Ask, asking } from './requests'

const SKU = 'BZB-40'
const BUYER = { name: 'Катерина Вовк', phone: '0671112233' }
const TODAY = kyivDay(new Date(TEST_START))
const MINUTE = 60_000

/** What each subsystem counts; money in kopecks. */
async function countAll(ask: Ask) {
  // Stock is looked up by SKU and the buyer by phone, while the overview and finance are both
  // asked for the same single Kyiv day, so that their figures can be compared.
  const [stock] = (await ask(`GET /api/master-stock/sellable?q=${SKU}`)).items
  const [buyer] = (await ask(`GET /api/customers?q=${BUYER.phone}`)).items
  const overview = await ask(`GET /api/kpi?period=r:${TODAY}:${TODAY}`)
  const { totals } = await ask(`GET /api/finance/pnl?from=${TODAY}&to=${TODAY}&group=fop`)
  // A buyer who is not in the list yet counts as zero orders and zero money. Rounding removes what
  // binary fractions leave behind: 4.35 * 100 is 434.99999999999994, which becomes 435.
  const figures = (orders = 0, sum = 0) => ({ orders, kopecks: Math.round(sum * 100) })
  // Checked within each snapshot, so the two profits have to agree before the sale, after it and
  // after the return.
  expect(overview.profit).toBe(totals.gross_profit)
  return {
    stock: stock.qty as number,
    buyer: figures(buyer?.total_orders, buyer?.total_spent_uah),
    overview: figures(overview.orders_count, overview.revenue),
    finance: figures(totals.orders, totals.revenue),
  }
}

/** Two pieces at 450,50. */
async function orderFromChat(page: Page): Promise<number> {
  await page.goto('/#chats')
  await page.getByRole('region', { name: 'Розмови' }).getByRole('button', { name: BUYER.name }).click()
  await button(page, /^Створити замовлення з цим клієнтом/).click()
  const form = page.getByRole('dialog', { name: 'Нове замовлення' })
  await form.getByRole('combobox', { name: 'Додати товар' }).fill(SKU)
  await page.getByRole('option', { name: SKU }).first().click()
  await form.getByLabel('Ціна', { exact: true }).fill('450,50')
  await form.getByLabel('Кількість').fill('2')
  await button(form, 'Додати').click()
  await form.getByPlaceholder('Почніть вводити місто').fill('Львів')
  await button(page, /^Львів/)
    .first()
    .click()
  await button(page, /№2\b/).first().click()
  // The wait for the response starts before the click, otherwise a fast answer could pass unseen.
  // The id of the new order comes from that answer.
  const [answer] = await Promise.all([page.waitForResponse('**/api/manual/orders'), button(form, 'Створити').click()])
  await expect(form).toBeHidden()
  return (await answer.json()).id
}

async function pickByScan(page: Page) {
  await button(panel(page), 'Комплектувати').click()
  const picking = page.getByRole('dialog', { name: 'Комплектування замовлення' })
  // The same code twice in a moment is one held button of the scanner.
  await expect(async () => {
    // An order of two pieces needs two scans. The first pass finds the picking unfinished, spends
    // its two seconds waiting and fails, and toPass then scans again; that wait also keeps the
    // scans apart.
    await picking.getByLabel('Код товару').fill(SKU)
    await page.keyboard.press('Enter')
    await expect(picking).toContainText('Все зібрано ✓', { timeout: 2_000 })
  }).toPass()
  await button(picking, 'Зібрано').click()
  await expect(picking).toBeHidden()
}

// These figures hold without what only our service gives.
test.use({ isHosted: true })

test('an order from a chat is counted once everywhere, and no more when its parcel is back', async ({
  page,
  clock,
}) => {
  test.slow()
  const ask = asking(page, await signIn(page))
  const before = await countAll(ask)
  await play(page, 'chat', { channel: 'telegram:1', ...BUYER, text: 'Хочу дві штуки' })
  const id = await orderFromChat(page)
  const address = `/api/orders/${id}`
  const order = await ask(`GET ${address}`)

  await ask(`POST ${address}/send-requisites`)
  const { thread_id } = await ask(`GET /api/chats/find-by-order/${id}`)
  const chat = JSON.stringify(await ask(`GET /api/chats/${thread_id}`))
  expect(chat).toContain('Хочу дві штуки')
  // The payment link is cut out of the chat's JSON, where a quote, a space or a tag ends it. It
  // exists only once the requisites have been sent.
  const [link = ''] = /http:[^\s"<]+\/pay\/\w+/.exec(chat) ?? []
  await play(page, 'pay-link', { link, payer: BUYER.name })
  // Two pieces at 450.50 make 901.
  expect(await ask(`GET ${address}`)).toMatchObject({ amount_total: 901, payment_status: 'paid' })

  await ask(`PATCH ${address}/status`, { status: 'received' })
  await ask(`PATCH ${address}/crm-note`, { note: 'comesback' })
  await ask(`POST ${address}/np-auto`, {})
  await openOrder(page, order)
  await pickByScan(page)
  await ask(`POST ${address}/fiscal-receipt`, {})
  // Listening starts before the button is pressed and is awaited after it, so the label's response
  // cannot be missed.
  const label = page.waitForResponse('**/api/np/print-pdf?*')
  await section(page, 'Наступний крок').getByRole('button', { name: 'Друк ТТН' }).click()
  await label

  // 901 hryvnias are 90 100 kopecks, the unit of the snapshots.
  const withOrder = ({ orders, kopecks }: typeof before.buyer) => ({ orders: orders + 1, kopecks: kopecks + 90_100 })
  expect(await countAll(ask)).toEqual({
    stock: before.stock - 2,
    buyer: withOrder(before.buyer),
    overview: withOrder(before.overview),
    finance: withOrder(before.finance),
  })

  // Half an hour of service time brings the parcel back, and each figure has to return to its
  // starting value.
  await clock.passInService(30 * MINUTE)
  expect(await countAll(ask)).toEqual(before)
  await ask(`PATCH ${address}/status`, { status: 'canceled', cancellation_reason: 'another' })
  // The return has already undone the sale, so cancelling must not take it off a second time.
  expect(await countAll(ask)).toEqual(before)

  const log: string[] = (await ask('GET /api/action-log')).items.map(({ summary }: { summary: string }) => summary)
  const [, number] = /Створено замовлення (№\d+)/.exec(log.join('\n')) ?? []
  const steps = [/оплаченим/, /статус/, /додано ТТН/, /запаковано/, /видано чек/, /повернуто на склад/, /Скасовано/]
  // The log lists the newest entry first, hence the reversal. Comparing whole arrays also fixes
  // the number of entries: one missing, doubled or extra line about this order fails the test.
  expect(log.filter((line) => line.startsWith(`Замовлення ${number}:`)).toReversed()).toEqual(
    steps.map((step) => expect.stringMatching(step)),
  )
})
