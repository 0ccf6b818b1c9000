import type { Page } from '@playwright/test'
import { missingItems, type OrderRecord } from '../../src/orders/order'
import { newParcel } from '../../src/orders/owes'
import { parcelDoubts } from '../../src/orders/parcelDoubts'
import { isReceiptDue } from '../../src/payments/receipts'
import type { TodayWaybill } from '../../src/waybills/waybillsContract'
import { play } from '../conversations/outside'
import { agreeToAll, answer } from '../questions'
import { expect, holdAnswers, signIn, test } from '../service'
import { panel, readOrder } from './orderPage'

const rows = (page: Page) => page.locator('tbody').getByRole('row')
const bar = (page: Page) => page.getByRole('region', { name: 'Дії з обраними замовленнями' })
const press = (page: Page, name: string | RegExp) => bar(page).getByRole('button', { name }).click()

type Session = Awaited<ReturnType<typeof signIn>>
async function readList(page: Page, { headers }: Session, query: string) {
  const answer = await page.request.get(`/api/orders/list?days=30&page_size=200&${query}`, { headers })
  return (await answer.json()) as { items: OrderRecord[]; total: number }
}
async function openOrders(page: Page, marketplace: string, pageSize = 50) {
  await page.addInitScript((size) => localStorage.setItem('orders_page_size', size), String(pageSize))
  await page.goto(`/#orders/${marketplace}`)
  await expect(rows(page).first()).toBeVisible()
}
const tick = (page: Page, order: OrderRecord) =>
  rows(page).filter({ hasText: order.order_id }).getByRole('checkbox').check()

test('all orders of a filter are chosen over its pages, and exactly these are packed', async ({ page }) => {
  const session = await signIn(page)
  await openOrders(page, 'prom')
  const { total } = await readList(page, session, 'marketplace=prom')
  await page.locator('thead').getByRole('checkbox').first().check()
  await expect(bar(page)).toContainText('Обрано: 50')
  // Not every server names the waybills in its short records.
  await page.route(/ids_only/, async (route) => {
    const answer: { items: OrderRecord[] } = await (await route.fetch()).json()
    const items = answer.items.map(({ id, shop_id, marketplace }) => ({ id, shop_id, marketplace }))
    await route.fulfill({ json: { ...answer, items } })
  })
  await page.getByRole('button', { name: `Обрати всі ${total} за фільтром` }).click()
  await expect(page.getByText(`Обрано всі ${total} замовлень за фільтром.`)).toBeVisible()
  await expect(bar(page).getByRole('button', { name: /^Друк ТТН/ })).toBeVisible()
  await expect(bar(page)).toContainText(`Обрано: ${total}`)
  // So long now that it could begin under the menu.
  await bar(page)
    .getByText('Обрано')
    .click({ position: { x: 12, y: 5 }, trial: true })
  // An open card leaves all of it in sight.
  await rows(page).first().click()
  await expect(panel(page)).toBeVisible()
  const [card, actions] = await Promise.all([panel(page).boundingBox(), bar(page).boundingBox()])
  expect((actions?.x ?? 0) + (actions?.width ?? 0)).toBeLessThan(card?.x ?? 0)
  // Droppers' orders have ticks of their own.
  const view = page.getByRole('group', { name: 'Вигляд' })
  await view.getByRole('button', { name: 'Дропшипінг' }).click()
  await expect(bar(page)).toBeHidden()
  await view.getByRole('button', { name: 'Таблиця' }).click()

  const readOpen = async () =>
    (await readList(page, session, 'marketplace=prom&packed=no')).items.filter((order) => !order.is_canceled)
  const open = await readOpen()
  // Its box stands among the others, and the table still shows it as it was.
  const [dropped] = open.filter(({ ttn, delivery_status }) => ttn && delivery_status?.category === 'created')
  const data = { status: 'canceled', reason: 'duplicate', cancellation_reason: 'Відмова клієнта' }
  expect((await page.request.patch(`/api/orders/${dropped?.id}/status`, { ...session, data })).status()).toBe(200)
  const elsewhere = await readList(page, session, 'marketplace=rozetka&packed=no')
  await press(page, 'Запаковано')
  await expect(page.getByText(`Позначено «Запаковано»: ${open.length - 1} з ${total}`)).toBeVisible()
  await expect(page.getByRole('alert')).toContainText(`Скасовано, не відправляйте: 1№${dropped?.local_no}`)
  expect(await readOpen()).toEqual([])
  expect((await readList(page, session, 'marketplace=rozetka&packed=no')).total).toBe(elsewhere.total)
})

test('who has packed all on the last page is not told that no other order waits', async ({ page }) => {
  // It would bring new orders.
  await page.route('**/api/sync/**', (route) => route.fulfill({ json: {} }))
  const session = await signIn(page)
  const { items } = await readList(page, session, 'marketplace=prom')
  const mark = (orders: OrderRecord[], packed: boolean) =>
    page.request.post('/api/orders/pack-bulk', { headers: session.headers, data: { orders, packed } })
  // None that is cancelled can be packed.
  const waiting = items.filter((order) => !order.is_canceled).slice(0, 51)
  await mark(items, true)
  await mark(waiting, false)
  await openOrders(page, 'prom')
  await page.getByRole('combobox', { name: 'Запаковано' }).selectOption('no')
  await page.getByRole('button', { name: 'Далі →' }).click()
  await expect(page.getByText('1 замовл.', { exact: true })).toBeVisible()
  await page.locator('thead').getByRole('checkbox').first().check()
  await press(page, 'Запаковано')
  // The notice stands clear of the bar, whose next press would take the mark back; nor does it close an order's card.
  const notice = page.getByRole('status').filter({ hasText: 'Позначено «Запаковано»: 1 з 1' })
  await expect(async () => {
    const [told, actions] = await Promise.all([notice.boundingBox(), bar(page).boundingBox()])
    expect((told?.y ?? Number.NaN) + (told?.height ?? 0)).toBeLessThan(actions?.y ?? 0)
  }).toPass()
  await expect(page.getByText('50 замовл.', { exact: true })).toBeVisible()
  await rows(page).first().click()
  await expect(panel(page)).toBeVisible()
  await notice.getByRole('button', { name: 'Скасувати' }).click()
  await expect(notice).toBeHidden()
  await expect(panel(page)).toBeVisible()
})

test('orders whose new status is refused are named with the reason', async ({ page }) => {
  const session = await signIn(page)
  await openOrders(page, 'all', 200)
  const { items } = await readList(page, session, 'marketplace=all')
  const pending = items.find((one) => one.marketplace === 'prom' && one.status === 'pending')
  const done = items.find((one) => one.marketplace === 'prom' && one.status === 'delivered')
  const other = items.find((one) => one.marketplace === 'rozetka')
  if (!pending || !done || !other) throw new Error('The page lacks such orders')
  for (const order of [pending, done, other]) await tick(page, order)

  await press(page, 'Змінити статус')
  const dialog = page.getByRole('dialog', { name: 'Змінити статус' })
  await expect(dialog).toContainText('Обрано: 3 замовлень · 2 маркетплейси')
  await dialog.getByRole('button', { name: 'Prom (2)' }).click()
  await dialog.getByRole('button', { name: 'Скасовано' }).click()
  await expect(dialog.getByRole('button', { name: 'Застосувати · 2' })).toBeDisabled()
  await dialog.getByRole('button', { name: 'Прийнято' }).click()
  await dialog.getByLabel('Коментар продавця').fill('Дякуємо')
  let letGo = () => {}
  const isFree = new Promise<void>((resolve) => {
    letGo = resolve
  })
  await page.route(/bulk-status/, (route) => isFree.then(() => route.continue()))
  await dialog.getByRole('button', { name: 'Застосувати · 2' }).click()
  // What is ticked while the marketplace works stays ticked.
  const later = items.find((one) => one.marketplace === 'prom' && ![pending, done].includes(one))
  if (!later) throw new Error('The page lacks such an order')
  await tick(page, later)
  letGo()
  await expect(page.getByText('1 з 2 оновлено, помилок: 1')).toBeVisible()
  await expect(
    page.getByText(`${done.local_no ? `№${done.local_no}` : `#${done.order_id}`} — Prom не дозволяє`),
  ).toBeVisible()
  await expect(bar(page)).toContainText('Обрано: 1')
  expect((await readOrder(page, session, pending.id)).status).toBe('received')
  expect((await readOrder(page, session, other.id)).status).toBe(other.status)
  // Its buyer has not been told yet; the other one's was never meant to be.
  await tick(page, done)
  await press(page, 'Змінити статус')
  await expect(dialog.getByLabel('Коментар продавця')).toHaveValue('')
  await page.keyboard.press('Escape')
  await rows(page).filter({ hasText: later.order_id }).getByRole('checkbox').uncheck()
  await press(page, 'Змінити статус')
  await expect(dialog.getByLabel('Коментар продавця')).toHaveValue('Дякуємо')
})

test('a change of status that fails keeps the selection, and the comment for its buyers alone', async ({ page }) => {
  await signIn(page)
  await openOrders(page, 'prom')
  await rows(page).first().getByRole('checkbox').check()
  await page.route(/bulk-status/, (route) => route.fulfill({ status: 503, json: { detail: 'Prom не відповідає' } }))
  await press(page, 'Змінити статус')
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('button', { name: 'Прийнято' }).click()
  await dialog.getByLabel('Коментар продавця').fill('Дякуємо')
  await dialog.getByRole('button', { name: /Застосувати/ }).click()
  await expect(page.getByText('Помилка зміни статусу')).toBeVisible()
  await expect(page.getByText('Prom не відповідає')).toBeVisible()
  await expect(bar(page)).toContainText('Обрано: 1')
  await press(page, 'Змінити статус')
  await expect(dialog.getByLabel('Коментар продавця')).toHaveValue('Дякуємо')
  await page.keyboard.press('Escape')
  await rows(page).first().getByRole('checkbox').uncheck()
  await rows(page).nth(1).getByRole('checkbox').check()
  await press(page, 'Змінити статус')
  await expect(dialog.getByLabel('Коментар продавця')).toHaveValue('')
})

test('sales waybills of the chosen orders are one print, and those without one are named', async ({ page }) => {
  const session = await signIn(page)
  await page.addInitScript(() => {
    window.print = () => {
      if (window.parent !== window) window.parent.document.title = document.body.textContent ?? ''
    }
  })
  await openOrders(page, 'prom', 200)
  const { items } = await readList(page, session, 'marketplace=prom')
  const good = items.filter((one) => !one.is_canceled).slice(0, 2)
  const canceled = items.filter((one) => one.is_canceled).slice(0, 1)
  for (const order of [...good, ...canceled]) await tick(page, order)
  await press(page, 'Видаткові накладні')
  await expect(page.getByText(`Без накладної: №${canceled[0]?.local_no} — Замовлення скасовано`)).toBeVisible()
  for (const order of good) await expect(page).toHaveTitle(new RegExp(`Видаткова накладна № ${order.local_no}`))
  expect((await page.title()).match(/Видаткова накладна/g)).toHaveLength(2)
  await expect(
    rows(page).filter({ hasText: good[0]?.order_id }).getByRole('img', { name: 'Видаткову надруковано' }),
  ).toBeVisible()
})

test('labels open by carrier; a number that Rozetka does not know holds up no other', async ({ page, context }) => {
  const session = await signIn(page)
  const toSend = await readList(page, session, 'marketplace=prom&delivery_status=created')
  const calledOff = toSend.items.find((one) => !one.is_canceled)
  if (!calledOff) throw new Error('No parcel is to be sent')
  await page.request.patch(`/api/orders/${calledOff.id}/status`, {
    headers: session.headers,
    data: { status: 'canceled', reason: 'another' },
  })
  await openOrders(page, 'all', 200)
  await tick(page, calledOff)
  const { items } = await readList(page, session, 'marketplace=all')
  const np = items.filter((one) => one.ttn && !one.is_canceled && one.delivery_provider === 'Нова Пошта').slice(0, 2)
  const rozetka = items.filter((one) => one.marketplace === 'rozetka' && /^RMP/.test(one.ttn)).slice(0, 2)
  expect([np.length, rozetka.length]).toEqual([2, 2])
  for (const order of [...np, ...rozetka]) await tick(page, order)

  const asked: string[] = []
  const missing = rozetka[0]?.ttn ?? ''
  await page.route(/np\/print-pdf/, (route) => {
    asked.push(new URL(route.request().url()).searchParams.get('ttns') ?? '')
    return route.continue()
  })
  await page.route(/labels\/batch/, (route) => {
    const ttns: string[] = route.request().postDataJSON()
    asked.push(ttns.join())
    if (!ttns.includes(missing)) return route.continue()
    return route.fulfill({ status: 404, json: { detail: { errors: [`ТТН не знайдено: ${missing}`] } } })
  })
  await press(page, 'Друк ТТН · 4')
  await expect(page.getByText('Пропущено 1 ТТН — не знайдено в Rozetka')).toBeVisible()
  await expect(page.getByText(`${missing}. Решту надруковано.`)).toBeVisible()
  expect(asked).toEqual([np.map((one) => one.ttn).join(), rozetka.map((one) => one.ttn).join(), rozetka[1]?.ttn])
  expect(context.pages().length).toBe(3)
})

test('who prints the labels of the day before hears whose buyer wants no parcel', async ({ page }) => {
  const session = await signIn(page)
  const { items } = await (await page.request.get('/api/np/ttn-today?days=1', session)).json()
  const { ttn } = items.find((one: TodayWaybill) => !one.ttn_printed && one.marketplace === 'prom')
  const [order] = (await readList(page, session, `marketplace=prom&search=${ttn}`)).items
  if (!order) throw new Error('No label is to be printed')
  const wish = { channel: 'telegram:1', name: 'Ганна', phone: order.phone, text: 'Прошу скасувати моє замовлення' }
  await play(page, 'chat', wish)
  await openOrders(page, 'prom', 200)
  await tick(page, order)
  await press(page, /^Друк ТТН/)
  await expect(page.getByRole('alert')).toContainText('Покупець просить не відправляти: 1')
})

test('receipts: each sale that is over and paid is asked for once, whatever the server makes of the filter', async ({
  page,
}) => {
  const session = await signIn(page)
  const { shops } = await (await page.request.get('/api/shops', session)).json()
  // What waits for good stands on a page before them.
  await page.route('**/api/orders/list?*page_size=200&awaiting_fiscal=true*', async (route) => {
    const url = route.request().url().replace('&awaiting_fiscal=true', '')
    const answer = await (await route.fetch({ url: url.replace('page=2', 'page=1') })).json()
    const others = answer.items.filter((row: OrderRecord) => !isReceiptDue(row, shops))
    const items = url.includes('page=2') ? answer.items : others
    await route.fulfill({ json: { ...answer, items, total: others.length + answer.items.length } })
  })
  await openOrders(page, 'all')
  const items = (await readList(page, session, 'marketplace=all')).items.filter((row) => isReceiptDue(row, shops))
  const total = items.length
  const [first, second] = items
  const third = items.find(({ marketplace }) => marketplace === 'rozetka')
  const asked: string[] = []
  await page.route(/fiscal-receipt/, (route) => {
    const id = /orders\/(\d+)/.exec(route.request().url())?.[1] ?? ''
    asked.push(id)
    if (id === String(first?.id)) return route.abort()
    if (id === String(second?.id)) return route.fulfill({ status: 500, body: '' })
    const refusal = id === String(third?.id) && { rozetka_attached: false, rozetka_error: 'Запізно' }
    return route.fulfill({ json: { ok: true, ...refusal } })
  })
  await page.route(`**/api/orders/${first?.id}`, async (route) => {
    const order = await (await route.fetch()).json()
    const isIssued = asked.includes(String(first?.id))
    await route.fulfill({ json: { ...order, fiscal: isIssued ? { fiscal_code: 'TEST-1' } : null } })
  })
  await page.getByRole('button', { name: /^Чекають чек/ }).click()
  await page.getByRole('button', { name: `Видати всі · ${total}` }).click()
  await page.getByRole('button', { name: 'Так, видати' }).click()
  const result = page.getByText(`Видано ${total - 1} з ${total} · помилок 1`)
  await expect(result).toHaveAttribute('title', `#${second?.id}: 500`)
  await expect(page.getByText(`#${third?.order_id}: Запізно`)).toBeVisible()
  expect(asked).toHaveLength(total)
  expect(new Set(asked).size).toBe(total)
  // The list goes on being read.
  await page.unrouteAll({ behavior: 'ignoreErrors' })
})

test('waybills in bulk: each order gets one, also when its answer is lost', async ({ page }) => {
  const session = await signIn(page)
  await openOrders(page, 'prom', 200)
  const { items } = await readList(page, session, 'marketplace=prom&ttn=no')
  const orders = items.filter((one) => one.delivery_provider === 'Нова Пошта' && !one.is_canceled).slice(0, 3)
  expect(orders).toHaveLength(3)
  for (const order of orders) await tick(page, order)
  const [unknown, lost, refused] = orders
  const asked: string[] = []
  await page.route(/np-auto/, async (route) => {
    const id = /orders\/(\d+)/.exec(route.request().url())?.[1] ?? ''
    asked.push(id)
    if (id === String(refused?.id)) return route.fulfill({ status: 409, json: { detail: 'Відділення закрито' } })
    if (id === String(unknown?.id)) {
      const made = await (await route.fetch()).json()
      return route.fulfill({ json: { ...made, pushed_to_marketplace: false, push_error: 'Токен недійсний' } })
    }
    if (id !== String(lost?.id)) return route.continue()
    await route.fetch()
    await route.abort()
  })
  const messages: string[] = []
  page.on('dialog', async (dialog) => {
    messages.push(dialog.message())
    await dialog.accept()
  })
  await agreeToAll(page)
  await press(page, 'Виписати ТТН · 3')
  await expect(page.getByText('ТТН виписано: 2 з 3')).toBeVisible()
  await expect.poll(() => messages).toHaveLength(2)
  expect(messages[1]).toMatch(/^ТТН створено, але не надіслано на маркетплейс:\n\n.* — Токен недійсний\n\nВпишіть /)
  expect(messages[0]).toBe(`Не вдалося виписати (1):\n\n№${refused?.local_no} — Відділення закрито`)
  expect(asked).toEqual(orders.map(({ id }) => String(id)))
  const made = await Promise.all(orders.map(async ({ id }) => (await readOrder(page, session, id)).ttn !== ''))
  expect(made).toEqual([true, true, false])
})

test('waybills in bulk leave out on request what is not credited, make none twice, and accept the others at Prom', async ({
  page,
}) => {
  const session = await signIn(page)
  await openOrders(page, 'prom', 200)
  const { items } = await readList(page, session, 'marketplace=prom&ttn=no')
  const waiting = items.filter((one) => one.delivery_provider === 'Нова Пошта' && one.status === 'pending')
  const full = await Promise.all(waiting.map(({ id }) => readOrder(page, session, id)))
  const doubtful = full.find((one) => newParcel(one).doubt)
  const [sent, other] = full.filter((one) => parcelDoubts(one).length === 0 && missingItems(one).length === 0)
  if (!doubtful || !sent || !other) throw new Error('There are no such orders to send')
  for (const order of [doubtful, sent, other]) await tick(page, order)
  await press(page, 'Виписати ТТН · 3')
  const question = 'Виписати ТТН і для 1 замовлення з незарахованою оплатою?'
  await expect(page.getByRole('dialog', { name: question })).toBeVisible()
  // Meanwhile a colleague is quicker.
  await page.request.post(`/api/orders/${sent.id}/np-auto`, session)
  await answer(page, 'Ні, лише решті')
  await expect(page.getByRole('dialog', { name: 'Виписати ТТН Нової Пошти для 2 замовлень?' })).toBeVisible()
  await answer(page, 'Виписати')
  await expect(page.getByText('ТТН виписано: 1 з 2')).toBeVisible()
  await expect(page.getByText('Вже мали ТТН: 1.')).toBeVisible()
  await expect(page.getByRole('dialog', { name: 'Прийняти 2 замовлення і на Prom?' })).toBeVisible()
  await answer(page, 'Прийняти')
  await expect(page.getByText('2 з 2 оновлено')).toBeVisible()
  expect((await readOrder(page, session, other.id)).status).toBe('received')
  expect(await readOrder(page, session, doubtful.id)).toMatchObject({ status: 'pending', ttn: '' })
})

test('what a run asks at its end waits for the question that is open then', async ({ page }) => {
  const session = await signIn(page)
  await openOrders(page, 'prom', 200)
  const { items } = await readList(page, session, 'marketplace=prom&ttn=no')
  const waiting = items.find((one) => one.status === 'pending' && one.delivery_provider === 'Нова Пошта')
  const accepted = items.find((one) => one.status === 'received')
  if (!waiting || !accepted) throw new Error('There are no such orders')
  const release = await holdAnswers(page, /np-auto/)
  await tick(page, waiting)
  await press(page, 'Виписати ТТН · 1')
  await answer(page, 'Виписати')
  await expect(bar(page).getByRole('button', { name: 'Виписую… 1/1' })).toBeVisible()
  await rows(page).filter({ hasText: accepted.order_id }).click()
  await panel(page).getByRole('button', { name: 'Змінити статус' }).click()
  await panel(page).getByText('Виконано', { exact: true }).click()
  await panel(page).getByRole('button', { name: 'Зберегти' }).click()
  const question = page.getByRole('dialog', { name: /без ТТН уже в покупця/ })
  await expect(question).toBeVisible()
  release()
  await expect(page.getByText('ТТН виписано: 1 з 1')).toBeVisible()
  await expect(async () => {
    if (await question.isVisible()) await question.getByRole('button', { name: 'Ще ні' }).click({ timeout: 500 })
    await expect(question).toBeHidden({ timeout: 500 })
  }).toPass({ intervals: [600] })
  await expect(page.getByRole('dialog', { name: /^Прийняти замовлення №\d+ і на Prom\?$/ })).toBeVisible()
})

test('an order whose number Rozetka gives later is not sent to it a second time', async ({ page }) => {
  const session = await signIn(page)
  await openOrders(page, 'rozetka', 200)
  const { items } = await readList(page, session, 'marketplace=rozetka&ttn=no')
  const order = items.find((one) => one.delivery_provider === 'Нова Пошта' && !one.is_canceled)
  if (!order) throw new Error('There is no order to send')
  await tick(page, order)
  let asked = 0
  await page.route(/accept-and-ttn/, (route) => {
    asked++
    return route.fulfill({ json: { rozetka_delivery: true } })
  })
  const messages: string[] = []
  page.on('dialog', async (dialog) => {
    messages.push(dialog.message())
    await dialog.accept()
  })
  await press(page, 'Виписати ТТН · 1')
  await answer(page, 'Виписати')
  await expect(page.getByText('ТТН виписано: 1 з 1')).toBeVisible()
  await expect(page.getByText('Ще без номера: 1.')).toBeVisible()
  await press(page, 'Виписати ТТН · 1')
  await answer(page, 'Виписати')
  await expect.poll(() => messages.at(-1)).toContain('Розетка вже прийняла заявку')
  expect(asked).toBe(1)
})

for (const [name, filter] of [
  ['stay in the list', null],
  ['leave the filter with their waybills', /^Без ТТН/],
] as const)
  test(`every waybill made in bulk is offered for printing when the orders ${name}`, async ({ page }) => {
    const session = await signIn(page)
    await openOrders(page, 'prom', 200)
    if (filter) {
      const answered = page.waitForResponse(/orders\/list.*attention/)
      await page.getByRole('button', { name: filter }).click()
      await answered
      await expect(page.locator('tbody[aria-busy=true]')).toHaveCount(0)
    }
    const { items } = await readList(page, session, 'marketplace=prom&attention=no_ttn')
    const orders = items.filter((one) => one.delivery_provider === 'Нова Пошта').slice(0, 3)
    for (const order of orders) await tick(page, order)
    page.on('dialog', (dialog) => dialog.accept())
    await agreeToAll(page)
    await press(page, 'Виписати ТТН · 3')
    await expect(page.getByText('ТТН виписано: 3 з 3')).toBeVisible()
    await expect(bar(page).getByRole('button', { name: 'Друк ТТН · 3' })).toBeVisible()
  })
