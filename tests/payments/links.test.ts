import type { Page } from '@playwright/test'
import { paymentKind } from '../../src/core/vocab/payments'
import type { OrderRecord } from '../../src/orders/order'
import { owes } from '../../src/orders/owes'
import { signInWith } from '../members'
import { findOrder, openOrder, panel, readOrder } from '../orders/orderPage'
import { answer } from '../questions'
import { expect, holdAnswers, signIn, test } from '../service'
import { SELLER, shownQr, shownTransfer, transferLines } from './bankLink'

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()
/** Of transfers, some have come already, and wait in the statement. */
const isOwed = (order: OrderRecord) =>
  order.shop_id === 1 && owes(order).askable > 0 && paymentKind(order.payment_option_name) !== 'invoice'

/** All that the order's conversation holds, as one text. */
async function chatOf(page: Page, me: { headers: Record<string, string> }, orderId: number) {
  const { thread_id } = await (await page.request.get(`/api/chats/find-by-order/${orderId}`, me)).json()
  return (await page.request.get(`/api/chats/${thread_id}`, me)).text()
}

test('a visitor makes links, and the payer types what they leave open', async ({ page }) => {
  await page.goto('/iban')
  await page.getByLabel('Отримувач').fill(SELLER.name)
  await page.getByLabel('IBAN', { exact: true }).fill(SELLER.iban.replace(/1$/, '2'))
  await expect(page.getByText('IBAN не проходить перевірку')).toBeVisible()
  await press(page, 'Створити посилання на оплату')
  await expect(page.getByRole('alert')).toHaveText('IBAN неправильний: UA і 27 цифр')
  await page.getByLabel('IBAN', { exact: true }).fill(` ${SELLER.iban.toLowerCase()}`)
  await page.getByLabel('ЄДРПОУ / РНОКПП').fill(SELLER.code)
  await page.getByLabel('Сума, грн').fill('1 520,50')
  await press(page, 'Створити посилання на оплату')
  expect(await shownTransfer(page)).toEqual(transferLines('1520.50', 'Оплата за товар'))

  await page.reload()
  await page.getByRole('button', { name: /…6001/ }).click()
  await page.getByText('Постійне', { exact: true }).click()
  await page.getByLabel('Призначення платежу').fill('')
  await press(page, 'Створити постійне посилання')
  await page.goto(await shownQr(page))
  await expect(page.getByText('Вкажіть суму — і оберіть свій банк')).toBeVisible()
  await page.getByLabel('Призначення').fill('За чашку')
  await page.getByLabel('Сума, грн').fill('99,5')
  expect(await shownTransfer(page)).toEqual(transferLines('99.5', 'За чашку'))

  await page.goto('/pay/nothing')
  await expect(page.getByRole('alert')).toHaveText('Посилання не знайдено')

  await page.route('**/api/payment-links/*', (route) => route.fulfill({ status: 503 }))
  await page.reload()
  await expect(page.getByRole('alert')).toContainText('Спробувати ще раз')
  const release = await holdAnswers(page, '**/api/payment-links/*')
  await press(page, 'Спробувати ще раз')
  await expect(page.getByRole('button', { name: 'Завантаження…' })).toBeDisabled()
  release()
  await expect(page.getByRole('alert')).toHaveText('Посилання не знайдено')
})

test('an unpaid order offers to ask for its money before it offers a waybill', async ({ page }) => {
  const me = await signIn(page)
  const isWaiting = (order: OrderRecord) =>
    owes(order).isLate && !order.ttn && order.delivery_provider === 'Нова Пошта' && order.status === 'received'
  const order = await findOrder(page, me, 'marketplace=prom', isWaiting)
  await openOrder(page, order)
  await press(page, 'Надіслати посилання на оплату →')
  await expect(panel(page).getByText('Реквізити надіслано в чат')).toBeVisible()
  expect(await chatOf(page, me, order.id)).toMatch(/http:[^\s"<]+\/pay\/\w+/)

  // Who pays on the marketplace's own page is sent no account number.
  const isPaidThere = (row: OrderRecord) =>
    row.delivery_provider === 'Нова Пошта' && !row.is_canceled && paymentKind(row.payment_option_name) === 'online'
  const other = await findOrder(page, me, 'marketplace=prom&ttn=no', isPaidThere)
  await page.request.post(`/api/orders/${other.id}/mark-paid`, { ...me, data: { unset: true } })
  await openOrder(page, other)
  await expect(panel(page).getByText('Клієнт ще не оплатив')).toBeVisible()
  await expect(panel(page).getByRole('button', { name: 'Надіслати посилання на оплату →' })).toHaveCount(0)
})

test('requisites reach the buyer, who pays on a phone; order, bank and page say so', async ({ page, browser }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', isOwed)
  await openOrder(page, order)
  // On a phone the next step lies over the end of the card.
  await page.setViewportSize({ width: 390, height: 700 })
  const send = panel(page).getByTitle('Надіслати в чат замовлення')
  await send.evaluate((button) => {
    const card = button.closest('.kx-order-panel') as HTMLElement
    const foot = card.querySelector('.kx-op-foot') as HTMLElement
    card.scrollTop += button.getBoundingClientRect().bottom - foot.getBoundingClientRect().top
  })
  await send.click()
  const isSeen = (said: Element) => {
    const { left, top, height } = said.getBoundingClientRect()
    return said.contains(document.elementFromPoint(left + 4, top + height / 2))
  }
  await expect.poll(() => panel(page).getByText('Реквізити надіслано в чат').evaluate(isSeen)).toBe(true)
  await page.setViewportSize({ width: 1440, height: 900 })
  const [link = ''] = /http:[^\s"<]+\/pay\/\w+/.exec(await chatOf(page, me, order.id)) ?? []

  const buyer = await browser.newPage({ viewport: { width: 390, height: 844 }, userAgent: 'Android' })
  await buyer.goto(link)
  await expect(buyer.getByRole('status')).toHaveText('Не оплачено')
  await expect(buyer.getByRole('link', { name: 'monobank' })).toHaveAttribute(
    'href',
    /^intent:\/\/bank\.gov\.ua\/qr\/[\w-]+#Intent;scheme=https;package=com\.ftband\.mono;.+;end$/,
  )
  await press(buyer, 'QR — оплатити з іншого телефона')
  const purpose = `Оплата замовлення №${order.order_id}`
  expect(await shownTransfer(buyer)).toEqual(transferLines(order.amount_total.toFixed(2), purpose))

  await page.request.post('/outside/pay-link', { form: { link, payer: 'Савчук Ірина' } })
  // He comes back from the bank's app.
  await expect(async () => {
    await buyer.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
    await expect(buyer.getByRole('status')).toHaveText('Оплачено', { timeout: 500 })
  }).toPass()
  await expect(buyer.getByRole('link', { name: 'monobank' })).toBeHidden()
  await buyer.close()
  const statement = await page.request.get('/api/shops/1/mono/incoming', me)
  expect((await statement.json()).incoming[0]).toMatchObject({
    amount_uah: order.amount_total,
    match: { status: 'paid' },
  })

  await page.reload()
  await openOrder(page, order)
  await panel(page).getByRole('button', { name: 'Оплачено', pressed: true }).click()
  await expect(panel(page).getByRole('button', { name: 'Оплачено', pressed: false })).toBeVisible()
  expect((await readOrder(page, me, order.id)).payment_status).not.toBe('paid')
})

test("an order's card link and its invoice to a firm go into its chat", async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', isOwed)
  await openOrder(page, order)
  await press(page, 'Картою')
  await answer(page, 'Надіслати')
  await expect(panel(page)).toContainText('Посилання надіслано в чат')
  await press(page, 'Для юрособи')
  await page.getByLabel('Платник *').fill('Світлиця')
  await page.getByRole('option', { name: /Світлиця Декор/ }).click()
  await press(page, 'Надіслати в чат')
  await expect(page.getByRole('dialog')).toContainText('Рахунок надіслано в чат покупця')
  const chat = await chatOf(page, me, order.id)
  expect(chat).toContain('/api/acquiring/')
  expect(chat).toContain(`rakhunok-${order.order_id}.pdf`)
  // What is saved by now fills the next opening, not what the first one was filled by.
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toBeHidden()
  await press(page, 'Для юрособи')
  await expect(page.getByLabel('Платник *')).toHaveValue(/Світлиця Декор/)
})

for (const [lack, sections, actions] of [
  ['who sees no chats', ['orders'], ['ttn', 'chat_reply']],
  ['who answers no buyers', ['orders', 'chats'], ['ttn']],
] as const)
  test(`an invoice to a firm goes into no chat from a member ${lack}, and he is told why`, async ({ page }) => {
    const me = await signInWith(page, { sections: [...sections], actions: [...actions] })
    await openOrder(page, await findOrder(page, me, 'marketplace=prom', isOwed))
    await press(page, 'Для юрособи')
    const send = page.getByRole('button', { name: 'Надіслати в чат' })
    await expect(send).toBeDisabled()
    await expect(send).toHaveAttribute('title', /^Немає права/)
  })

test("a firm's invoice follows goods that a colleague changes while it is filled in", async ({ page }) => {
  const me = await signIn(page)
  const { id } = await findOrder(page, me, 'marketplace=rozetka&ttn=no', isOwed)
  const order = await readOrder(page, me, id)
  const { purchase_id, quantity = 0 } = order.items[0] ?? {}
  await openOrder(page, order)
  await press(page, 'Для юрособи')
  await page.getByLabel('Платник *').fill('ТОВ «Тест»')
  const items = [{ purchase_id, quantity: quantity + 1 }]
  await page.request.post(`/api/orders/${id}/rozetka-quantities`, { ...me, data: { items } })
  await press(page, 'Завантажити PDF')
  await expect(page.getByRole('dialog').getByRole('alert')).toContainText('Сума: було')
  await expect(page.getByLabel('Кількість').first()).toHaveValue(String(quantity + 1))
  await expect(page.getByLabel('Платник *')).toHaveValue('ТОВ «Тест»')
  const download = page.waitForEvent('download')
  await press(page, 'Завантажити PDF')
  await download
})

test('whoever leaves the card too early still hears that the buyer was written to', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', isOwed)
  await openOrder(page, order)
  const release = await holdAnswers(page, '**/{send-requisites,payment-link}')
  await press(page, 'Картою')
  await answer(page, 'Надіслати')
  await panel(page).getByTitle('Надіслати в чат замовлення').click()
  await panel(page).getByRole('button', { name: 'Закрити' }).click()
  await expect(panel(page)).toBeHidden()
  release()
  await expect(page.getByText('Посилання надіслано в чат')).toBeVisible()
  await expect(page.getByText('Реквізити надіслано в чат')).toBeVisible()
  await expect(page.getByText(`Замовлення №${order.local_no}`, { exact: true })).toHaveCount(2)
})

test('«Оплачено» asks only where a rule would ship the goods for it', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom&ttn=no', isOwed)
  await openOrder(page, order)
  const mark = panel(page).getByRole('button', { name: 'Оплачено' })
  const isPaid = async () => (await readOrder(page, me, order.id)).payment_status === 'paid'
  await mark.click()
  await expect.poll(isPaid).toBe(true)
  await mark.click()
  await expect.poll(isPaid).toBe(false)

  const rule = { name: '', event: 'paid', enabled: true, conditions: {}, delay: 'now', actions: [{ type: 'ttn' }] }
  await expect(await page.request.post('/api/automations', { ...me, data: rule })).toBeOK()
  await mark.click()
  await expect(page.getByRole('dialog')).toContainText('Створити ТТН')
  await answer(page, 'Скасувати')
  expect(await readOrder(page, me, order.id)).toMatchObject({ ttn: '' })
  expect(await isPaid()).toBe(false)
  await mark.click()
  await answer(page, 'Так, оплачено')
  await expect.poll(isPaid).toBe(true)
})

test('a shop without requisites is asked for them once, and shows the QR', async ({ page }) => {
  const me = await signIn(page, 'operator')
  const order = await findOrder(page, me, 'marketplace=prom', ({ order_id }) => order_id === '371204586')
  await openOrder(page, order)
  await press(page, 'QR на ваш ФОП')
  await page.getByLabel('ПІБ або назва ФОП').fill(SELLER.name)
  await page.getByLabel('ЄДРПОУ або РНОКПП').fill(SELLER.code)
  await page.getByLabel('IBAN').fill(SELLER.iban)
  // A colleague has just had the money: nobody asks the buyer for it again unseen.
  const paid = { marketplace: order.marketplace, source: 'manual' }
  await page.request.post(`/api/orders/${order.id}/mark-paid`, { ...me, data: paid })
  await press(page, 'Зберегти і показати QR')
  await expect(page.getByRole('dialog').getByRole('alert')).toContainText('тепер «оплачено»')
  await expect(panel(page).getByText('QR на ваш ФОП')).toBeHidden()
  await page.request.post(`/api/orders/${order.id}/mark-paid`, { ...me, data: { ...paid, unset: true } })
  await press(page, 'Зберегти і показати QR')
  await expect(page.getByRole('dialog').getByRole('alert')).toContainText('було «оплачено»')
  await press(page, 'Зберегти і показати QR')
  expect(await shownTransfer(page)).toEqual(transferLines('1520.5', `Оплата замовлення №${order.order_id}`))
  await expect(page.getByRole('dialog')).toContainText('/pay/')
  await page.keyboard.press('Escape')
  await expect(panel(page).getByRole('button', { name: 'Оплачено' })).toBeVisible()
  await expect(panel(page).getByRole('button', { name: 'QR на ваш ФОП' })).toBeHidden()
})

test('a refused SMS keeps its text; a sent one reaches the buyer', async ({ page }) => {
  const me = await signIn(page)
  await openOrder(page, await findOrder(page, me, 'marketplace=prom', ({ shop_id }) => shop_id === 1))
  await press(page, 'Ще дії')
  await page.getByText('SMS клієнту').click()
  await page.getByLabel('Текст SMS').fill('refused')
  await press(page, 'Надіслати SMS')
  await expect(panel(page).getByRole('alert')).toBeVisible()
  await expect(page.getByLabel('Текст SMS')).toHaveValue('refused')
  await page.getByLabel('Текст SMS').fill('ї'.repeat(71))
  await expect(panel(page)).toContainText('71 симв · ~2 SMS')
  await press(page, 'Надіслати SMS')
  await expect(panel(page)).toContainText('Надіслано на +380')
  expect(await (await page.request.get('/outbox')).text()).toContain('ї'.repeat(71))
})
