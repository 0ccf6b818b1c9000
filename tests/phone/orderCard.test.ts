import type { StorefrontItem } from '../../src/catalogue/storefront'
import type { OrderRecord } from '../../src/orders/order'
import { newParcel } from '../../src/orders/owes'
import { deletableOrder, findOrder, ordersInOneParcel, readOrder } from '../orders/orderPage'
import { answer } from '../questions'
import { expect, holdAnswers, loseAnswer, test } from '../service'
import { isWaiting } from '../waybills/waiting'
import {
  button,
  countRequests,
  findRow,
  fromMenu,
  goTo,
  issueReceipt,
  openCard,
  PHONE,
  sheet,
  startPhone,
  swipe,
} from './workScreens'

test.use(PHONE)

test('a new Rozetka order is accepted with its waybill, printed, and gets its receipt', async ({ page }) => {
  const me = await startPhone(page)
  const order = await findOrder(
    page,
    me,
    'marketplace=rozetka',
    (one) => isWaiting(one) && !one.has_fiscal_external && String(one.status) === '1',
  )
  const card = await openCard(page, order)
  await button(card, 'Прийняти + ТТН').click()
  await expect(card).toContainText(/✓ ТТН створено: 2045\d{10}/)

  await button(card, 'Друк ТТН').first().click()
  await expect(page.getByTitle('ТТН', { exact: true })).toHaveAttribute('src', /^blob:/)
  await button(sheet(page, 'Друк ТТН'), 'Закрити').click()
  await issueReceipt(page, card)
  await expect(card).toContainText('Замовлення оброблено')
  expect((await readOrder(page, me, order.id)).ttn_printed).toBe(true)
})

/** Nothing is asked about its waybill. */
const isAccepted = (one: OrderRecord) => one.status === 'received' && !newParcel(one).isAhead

test('a waybill whose answer was lost is found, not made again, and the receipt follows', async ({ page }) => {
  const me = await startPhone(page)
  const order = await findOrder(page, me, 'marketplace=prom', (one) => isWaiting(one) && isAccepted(one))
  await page.request.patch(`/api/orders/${order.id}/crm-note`, { ...me, data: { note: 'timeout' } })
  const sent = countRequests(page, /np-auto$/)
  const card = await openCard(page, order)
  await button(card, 'Виписати ТТН').evaluate((one: HTMLElement) => {
    one.click()
    one.click()
  })
  // Whoever taps once more on what was the waybill's button issues no receipt.
  const receipts = countRequests(page, /fiscal-receipt$/)
  await button(card, 'Видати чек').click()
  await button(sheet(page, /^Видати чек/), 'Скасувати').click()
  expect(receipts).toEqual([])
  await expect(card).toContainText((await readOrder(page, me, order.id)).ttn)
  expect(sent).toHaveLength(1)

  await page.request.patch(`/api/orders/${order.id}/crm-note`, { ...me, data: { note: '' } })
  await issueReceipt(page, card)
  await expect(card).toContainText('Замовлення оброблено')
  await expect(card).toContainText((await readOrder(page, me, order.id)).fiscal?.fiscal_code ?? 'no receipt')
})

test('the offline copy never says that an order has no waybill yet', async ({ page }) => {
  const me = await startPhone(page)
  const order = await findOrder(page, me, 'marketplace=prom', isWaiting)
  const sent = countRequests(page, /np-auto$/)
  const card = await openCard(page, order)
  await expect(card).toContainText('Товари в замовленні')
  await page.route(`**/api/orders/${order.id}`, (route) => route.fulfill({ status: 502, body: '' }))
  await button(card, 'Виписати ТТН').click()
  await expect(card).toContainText('✗ Сервер тимчасово недоступний')
  expect(sent).toEqual([])
})

test('the list says what the card has just read', async ({ page }) => {
  const me = await startPhone(page)
  const order = await findOrder(page, me, 'marketplace=prom', (one) => newParcel(one).isUnpaid)
  const row = await findRow(page, order)
  await expect(row).toContainText('Не оплачено')
  await page.request.post(`/api/orders/${order.id}/mark-paid`, { ...me, data: {} })
  await row.click()
  await expect(button(sheet(page, `Замовлення №${order.id}`), /^Оплачено.*так/)).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(row).not.toContainText('Не оплачено')
})

test('what the storekeeper is told needs no saving, and stands in his list', async ({ page }) => {
  const me = await startPhone(page)
  const order = await findOrder(page, me, 'marketplace=prom', isWaiting)
  const questions: string[] = []
  page.on('dialog', (question) => questions.push(question.message()))
  await (await openCard(page, order)).getByLabel('Коментар для комірника').fill('Листівка')
  await page.keyboard.press('Escape')
  await expect.poll(async () => (await readOrder(page, me, order.id)).crm_note).toBe('Листівка')
  await button(page, 'Обрати').click()
  await (await findRow(page, order)).click()
  await button(page, 'Комірнику').click()
  await expect(sheet(page, 'Список для комірника')).toContainText('Листівка')
  expect(questions).toEqual([])
})

test('a request that Rozetka took without a number blocks the next one, also after a reload', async ({ page }) => {
  const me = await startPhone(page)
  const order = await findOrder(
    page,
    me,
    'marketplace=rozetka',
    (one) => !one.ttn && !one.is_canceled && one.delivery_service_id === 1,
  )
  await page.request.patch(`/api/orders/${order.id}/crm-note`, { ...me, data: { note: 'late' } })
  const card = await openCard(page, order)
  await button(card, /^(Прийняти \+|Виписати) ТТН$/).click()
  await expect(card).toContainText('✓ Заявку на ТТН прийнято')
  await page.reload()
  await openCard(page, order)
  await expect(button(card, /ТТН…$/)).toBeDisabled()
})

test('a present that was to be paid by card is sent to its receiver, and paid by her at the post office', async ({
  page,
}) => {
  const me = await startPhone(page)
  const phone = '+380509998877'
  const shop = '/api/storefront/dim-kovalchuk'
  const { items } = await (await page.request.get(shop)).json()
  const candle = items.find(({ price }: StorefrontItem) => price === 320)
  const data = {
    customer: { first_name: 'Андрій Мельник', phone },
    items: [{ product_id: candle.id, qty: 1 }],
    address: 'Київ 1, Бойко Оксана 067 111 22 44',
  }
  await page.request.post(`${shop}/order`, { data })
  const order = await findOrder(page, me, 'marketplace=manual', (one) => one.phone === phone)
  const { id } = order
  const card = await openCard(page, order)
  await card.getByLabel('Коментар для комірника').fill('Листівка')
  await button(card, 'Ще').click()
  await button(page, 'Виписати вручну').click()
  const form = sheet(page, 'Виписати ТТН Нова Пошта')
  await button(form, 'Підставити').click()
  await expect(form).toContainText('Відділення №1:')
  await form.getByLabel('Післяплата (грн)').fill('320')
  await button(form, 'Виписати ТТН').click()
  await expect(form).toBeHidden()
  expect(await readOrder(page, me, id)).toMatchObject({
    client_first_name: 'Андрій',
    phone,
    crm_note: 'Листівка',
    collected_on_delivery: 320,
  })
  await expect(await openCard(page, order)).toContainText(/Отримувач.*Бойко.*0671112244/)
})

test('a refused waybill is made by hand from a pasted address', async ({ page }) => {
  const me = await startPhone(page)
  const order = await findOrder(
    page,
    me,
    'marketplace=prom',
    (one) => isWaiting(one) && /відділення/i.test(one.delivery_address),
  )
  await page.route('**/np-auto', (route) => route.fulfill({ status: 400, json: { detail: 'Адресу не впізнано' } }))
  await button(await openCard(page, order), 'Виписати ТТН').click()
  await button(page, 'Виписати вручну →').click()
  const form = sheet(page, 'Виписати ТТН Нова Пошта')
  await expect(button(form, 'Виписати ТТН')).toBeDisabled()
  await form.getByLabel('Швидке заповнення').fill('Іваненко Олена\n0671234567\nКиїв, відділення 1')
  await button(form, 'Розібрати та підставити').click()
  await expect(form).toContainText('Готово — перевір')
  page.removeAllListeners('dialog')
  page.once('dialog', (question) => question.dismiss())
  await button(form, 'Закрити').click()
  await button(form, 'Виписати ТТН').click()
  await expect(form).toBeHidden()
  // Whether Prom is to be told that it is accepted.
  await answer(page, 'Не зараз')
  await expect(await findRow(page, order)).toContainText(/2045\d{10}/)
})

test('Prom cancels only with a reason', async ({ page }) => {
  const me = await startPhone(page)
  const order = await findOrder(page, me, 'marketplace=prom', isWaiting)
  await button(await openCard(page, order), 'Ще').click()
  await button(page, 'Змінити статус').click()
  const form = sheet(page, 'Змінити статус')
  await button(form, /Скасов/).click()
  await expect(button(form, 'Зберегти')).toBeDisabled()
  await form.getByRole('group', { name: 'Причина скасування' }).getByRole('button').first().click()
  await button(form, 'Зберегти').click()
  await expect(await findRow(page, order)).toContainText('Скасовано')
})

test('an Epicentr order is sent with the number of its waybill', async ({ page }) => {
  const me = await startPhone(page)
  const order = await findOrder(page, me, 'marketplace=epicentr', (one) => !one.ttn && one.status === 'confirmed')
  await button(await openCard(page, order), 'Ще').click()
  await button(page, 'Змінити статус').click()
  const form = sheet(page, 'Змінити статус')
  await button(form, 'Відправлено').click()
  await expect(button(form, 'Зберегти')).toBeDisabled()
  await form.getByLabel('Номер ТТН (Нова Пошта)').fill('20 4512 3456 7890')
  await button(form, 'Зберегти').click()
  await expect(form).toBeHidden()
  expect(await readOrder(page, me, order.id)).toMatchObject({ status: 'sent', ttn: '20451234567890' })
})

test('a Rozetka order is offered only the steps from the status that it has now', async ({ page }) => {
  const me = await startPhone(page)
  const order = await findOrder(page, me, 'marketplace=rozetka', (one) => isWaiting(one) && String(one.status) === '1')
  const form = sheet(page, 'Змінити статус')
  await button(await openCard(page, order), 'Нове').click()
  await button(form, /менеджер/i).click()
  await button(form, 'Зберегти').click()
  await expect(form).toBeHidden()
  const release = await holdAnswers(page, '**/available-statuses')
  await button(await openCard(page, order), 'У менеджера').click()
  await expect(form).toContainText('Завантаження…')
  release()
  await expect(form.getByRole('group', { name: 'Статус' })).toBeVisible()
})

test('a run of receipts names its own count, and a lost answer costs no second receipt', async ({ page }) => {
  const me = await startPhone(page)
  await goTo(page, 'Замовлення')
  await button(page, 'Фільтри').click()
  await page.getByRole('switch', { name: 'Чекають чек' }).click()
  await sheet(page, 'Фільтри').getByText('Післяплата', { exact: true }).click()
  await button(page, /^Показати \d/).click()
  const sent: string[] = []
  page.on('request', (request) => request.url().endsWith('/fiscal-receipt') && sent.push(request.url()))
  await loseAnswer(page, '**/fiscal-receipt', { times: 1 })
  const start = button(page, /Видати всі чеки/)
  // Nobody has answered for the orders of another period.
  await start.click()
  await button(page, 'Період').click()
  await button(page, '90д').click()
  const count = Number(/\d+/.exec(await start.innerText())?.[0])
  await start.click()
  await button(page, 'Видати').click()
  await expect(page.getByText(new RegExp(`Видано \\d+ з ${count}`))).toBeVisible({ timeout: 45_000 })
  expect([sent.length, new Set(sent).size]).toEqual([count, count])
  expect(
    (await me.read(new URL(sent[0] ?? '').pathname.replace('/fiscal-receipt', ''))).fiscal.fiscal_code,
  ).toBeTruthy()
})

test('what a card learns late moves no button from under the finger', async ({ page }) => {
  const me = await startPhone(page)
  const first = await findOrder(page, me, 'marketplace=prom', (one) => isWaiting(one) && one.phone !== '')
  const viber = /^Шаблони? /
  await expect(button(await openCard(page, first), viber)).toBeEnabled()
  await page.keyboard.press('Escape')
  const next = await findOrder(page, me, 'marketplace=prom', (one) => isWaiting(one) && one.phone !== first.phone)
  let release = () => {}
  const released = new Promise<void>((done) => (release = done))
  await page.route(`**/api/orders/${next.id}**`, async (route) => {
    const answer = await route.fetch()
    const buyer_repeat = { repeat: true, orders: 12, spent: 14_523 }
    await released
    await route.fulfill({ response: answer, json: { ...(await answer.json()), buyer_repeat } })
  })
  const card = await openCard(page, next)
  const packed = button(card, /^Запаковано/)
  await packed.click({ trial: true })
  const before = await packed.boundingBox()
  release()
  await expect(button(card, viber)).toBeEnabled()
  await expect(card).toContainText('Всього до сплати')
  await expect(card).toContainText('Повторний · 12 замовлень')
  expect(await packed.boundingBox()).toEqual(before)

  // The last order had no such texts: where they come under a finger, it opens no Viber.
  await page.evaluate(() => localStorage.setItem('kx_last:viber_texts', 'false'))
  await page.reload()
  // Half a second later it counts.
  const atFirst = page.evaluate(
    () =>
      new Promise((resolve) =>
        new MutationObserver((_, watch) => {
          const buttons = [...document.querySelectorAll('.pw-order-card button')]
          const texts = buttons.find((one) => /^Шаблони? /.test(one.textContent))
          if (!texts) return
          watch.disconnect()
          resolve(texts.matches(':disabled') ? 'rests' : 'counts')
        }).observe(document, { childList: true, subtree: true }),
      ),
  )
  await openCard(page, next)
  expect(await atFirst).toBe('rests')
  await expect(button(card, viber)).toBeEnabled()
})

test('a held row starts a selection, and its pick list gets a link', async ({ page }) => {
  await startPhone(page)
  await goTo(page, 'Замовлення')
  const row = page.locator('.pw-order').first()
  await row.click({ delay: 700 })
  await expect(row).toHaveAttribute('aria-pressed', 'true')
  await page.getByRole('button', { name: 'Комірнику' }).click()
  await button(page, 'Посилання для комірника').click()
  await expect(page.getByText('запаковано 0 з 1')).toBeVisible()
  await button(page, 'Відкликати').click()
  await expect(page.getByText('Посилання відкликано')).toBeVisible()
})

test('a packer packs, is offered no waybill or receipt, and no change of the stock', async ({ page }) => {
  const me = await startPhone(page, 'packer')
  const order = await findOrder(page, me, 'marketplace=prom', (one) => isWaiting(one) && !one.packed)
  const card = await openCard(page, order)
  await button(card, /^Запаковано/).click()
  await expect.poll(async () => (await readOrder(page, me, order.id)).packed).toBe(true)
  await button(card, 'Ще').click()
  await expect(button(page, /Виписати ТТН|Видати чек/)).toHaveCount(0)
  await page.keyboard.press('Escape')
  await page.keyboard.press('Escape')

  await goTo(page, 'Склад')
  await expect(button(page, 'Сканер приймання')).toHaveCount(0)
  await button(page, 'Товар у дорозі').click()
  await expect(sheet(page, 'Товар у дорозі').getByRole('article').first()).toBeVisible()
  await expect(button(page, /^(\+ Додати|Оприбуткувати|Скасувати поставку)/)).toHaveCount(0)
  await page.keyboard.press('Escape')
  await page.locator('.pw-goods button').first().click()
  await button(page, 'Партії').click()
  await expect(sheet(page, 'Партії')).toContainText('Залишок')
  await expect(button(page, /^(Додати|Списати|Видалити партію|\+ Нова)/)).toHaveCount(0)
})

test('a run of receipts ends with its session, and the next person sees nothing of it', async ({ page }) => {
  await startPhone(page)
  async function showAwaiting() {
    await button(page, 'Фільтри').click()
    await page.getByRole('switch', { name: 'Чекають чек' }).click()
    await button(page, /^Показати \d/).click()
  }
  let release = () => {}
  const held = new Promise<void>((resolve) => {
    release = resolve
  })
  await page.route('**/fiscal-receipt', (route) => held.then(() => route.fulfill({ status: 400, json: {} })))
  const sent = countRequests(page, /fiscal-receipt$/)
  await showAwaiting()
  await button(page, /Видати всі чеки/).click()
  await button(page, 'Видати').click()
  await expect.poll(() => sent.length).toBe(1)

  await fromMenu(page, 'Вийти')
  await page.getByLabel('Email').fill('owner@demo.test')
  await page.getByLabel('Пароль', { exact: true }).fill('kordyx-demo')
  await button(page, 'Увійти').click()
  await expect(button(page, 'Фільтри')).toBeVisible()
  release()
  await showAwaiting()
  await expect(button(page, /Видати всі чеки/)).toBeVisible()
  expect(sent).toHaveLength(1)
})

test('a manual order is swiped away', async ({ page }) => {
  const me = await startPhone(page)
  const order = await deletableOrder(page, me)
  const row = await findRow(page, order)
  await expect(page.locator('.pw-order')).not.toHaveCount(30)
  await swipe(page, row, -90, 0)
  await button(page, `Видалити замовлення №${order.id}`).click()
  await expect(row).toHaveCount(0)
  expect((await page.request.get(`/api/orders/${order.id}`, me)).status()).toBe(404)
})

test('who sends what nobody has paid is asked first, and can take the waybill out again', async ({ page }) => {
  const me = await startPhone(page)
  const order = await findOrder(page, me, 'marketplace=prom', (one) => isWaiting(one) && newParcel(one).isAhead)
  const asked: string[] = []
  page.on('dialog', (question) => asked.push(question.message()))
  const card = await openCard(page, order)
  await button(card, 'Виписати ТТН').click()
  // What has come may wait in the statement.
  await expect(page.locator('.kx-question')).toContainText(/ще не оплатив|У «Звірці» є незараховані/)
  await answer(page, 'Виписати ТТН')
  await expect(card).toContainText(/✓ ТТН створено: 2045\d{10}/)
  await button(card, 'Ще').click()
  await button(sheet(page, 'Ще'), 'Прибрати ТТН').click()
  await expect(button(card, 'Виписати ТТН')).toBeVisible()
  await expect(card).not.toContainText('ТТН створено')
  expect((await readOrder(page, me, order.id)).ttn).toBe('')
  expect(asked).toEqual([expect.stringContaining('Видалити ТТН')])
})

test('an order leaves a parcel of several without their waybill, and the next parcel can take others along', async ({
  page,
}) => {
  const me = await startPhone(page)
  const [leaving, , waiting] = await ordersInOneParcel(page, me, ['TK-450', 'TK-450', 'TK-450'], '20450000000017')
  if (!leaving || !waiting) throw new Error('No such orders')
  await page.request.delete(`/api/orders/${waiting.id}/ttn`, me)
  const asked: string[] = []
  page.on('dialog', (question) => asked.push(question.message()))
  const card = await openCard(page, leaving)
  await expect(card).toContainText('20450000000017')
  await button(card, 'Ще').click()
  await button(sheet(page, 'Ще'), 'Прибрати ТТН').click()
  await expect(card).toContainText(`Разом із №${waiting.local_no} посилка візьме 180 грн`)
  expect(asked).toEqual([expect.stringContaining('Сама накладна лишиться')])
  await button(card, 'Ще').click()
  await button(sheet(page, 'Ще'), 'Виписати вручну').click()
  await page.getByLabel('Післяплата (грн)').fill('180')
  await expect(button(page, `Це й за №${waiting.local_no}`)).toBeVisible()
})
