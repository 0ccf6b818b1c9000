import type { Locator, Page } from '@playwright/test'
import type { OrderRecord } from '../../src/orders/order'
import { findOrder, openOrder, panel, readOrder } from '../orders/orderPage'
import { button, openCard, PHONE, startPhone } from '../phone/workScreens'
import { expect, signIn, test } from '../service'
import { cardOf, openCard as openShopCard, openShops } from '../shops/editorPage'
import { findRow, openStock } from '../stock/stockPage'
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
  'a typed number, over the waybill that somebody has made since': {
    on: 'desk',
    async open(page, order) {
      await openOrder(page, order)
      await button(panel(page), 'Вписати').click()
      await panel(page).getByLabel('Номер ТТН (ручний ввід)').fill('59000000000024')
      return { press: button(panel(page), 'Зберегти'), told: page.locator('body') }
    },
    theirs: (ask, { id }) => ask(`POST /api/orders/${id}/np-auto`),
    difference: 'ТТН: було «—», тепер «2045',
    address: /\/ttn$/,
    sent: { ttn: '59000000000024' },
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

// Forms ----------------------------------------------------------------------------------------------------------------

interface Form {
  /** Opens the form, and changes a field of it. */
  fill: (page: Page, ask: Ask) => Promise<void>
  /** Meanwhile a colleague changes another. */
  theirs: (ask: Ask) => Promise<unknown>
  save: (page: Page) => Promise<void>
  read: (ask: Ask) => Promise<unknown>
  stands: Record<string, unknown>
}
const member = async (ask: Ask) => (await ask('GET /api/team')).items[0]
const material = async (ask: Ask) => (await ask('GET /api/production/materials')).items[0]
async function changeMaterial(ask: Ask, change: object) {
  const { id, code, name, unit, shelf_life_days, reorder_point, note } = await material(ask)
  const whole = { code, name, unit, shelf_life_days, reorder_point, note, ...change }
  await ask(`PATCH /api/production/materials/${id}`, whole)
}
const deal = async (ask: Ask) =>
  (await ask('GET /api/pipelines/1')).stages.flatMap(({ cards }: { cards: { title: string }[] }) => cards)[0]
const inDialog = (name: string) => (page: Page) => button(page.getByRole('dialog').last(), name).click()

const FORMS: Record<string, Form> = {
  'the requisites of a ФОП': {
    async fill(page) {
      await openShops(page, { shopId: 1 })
      await (await openShopCard(page, 'Реквізити для оплати'))
        .getByLabel('Адреса')
        .fill('м. Луцьк, вул. Лесі Українки, 7')
    },
    theirs: (ask) => ask('PATCH /api/shops/1', { iban: 'UA213223130000026007233566001' }),
    save: (page) => button(cardOf(page, 'Реквізити для оплати'), 'Зберегти реквізити').click(),
    read: async (ask) => (await ask('GET /api/shops')).shops[0],
    stands: { legal_address: 'м. Луцьк, вул. Лесі Українки, 7', iban: 'UA213223130000026007233566001' },
  },
  'the key of LiqPay, while a colleague chooses who takes the payments': {
    async fill(page) {
      await openShops(page, { shopId: 1 })
      await (await openShopCard(page, 'Прийом платежів · LiqPay')).getByLabel('Public key').fill('i11112222333')
    },
    // One that only the storefront's settings offer.
    theirs: (ask) =>
      ask('POST /api/manual/payments', {
        shop_id: 1,
        provider: 'wayforpay',
        wfp_account: 'dim',
        wfp_secret: '0123456789abcdef0123',
      }),
    save: (page) => button(cardOf(page, 'Прийом платежів · LiqPay'), 'Зберегти').click(),
    read: async (ask) => (await ask('GET /api/shops')).shops[0],
    stands: { liqpay_public: 'i11112222333', acquire_provider: 'wayforpay' },
  },
  'the text of the automatic SMS, which a colleague has just ended': {
    async fill(page) {
      await openShops(page, { shopId: 1 })
      await (await openShopCard(page, 'SMS · TurboSMS')).getByLabel("Шаблон (необов'язково)").fill('ТТН {ttn}')
    },
    theirs: (ask) => ask('PATCH /api/shops/1/sms/auto-ttn', { enabled: false }),
    save: (page) => page.keyboard.press('Tab'),
    read: async (ask) => (await ask('GET /api/shops')).shops[0],
    stands: { sms_auto_ttn: false, sms_ttn_template: 'ТТН {ttn}' },
  },
  'when orders are accepted by themselves, which a colleague has just ended': {
    async fill(page, ask) {
      await ask('PATCH /api/shops/1/automation/auto-accept', { enabled: true, minutes: 30 })
      await page.goto('/#automations')
      const item = page.getByRole('listitem', { name: 'Самі приймати нові замовлення' })
      await button(item, 'Налаштувати').click()
    },
    theirs: (ask) => ask('PATCH /api/shops/1/automation/auto-accept', { enabled: false }),
    save: (page) => page.getByText('1 год', { exact: true }).first().click(),
    read: async (ask) => (await ask('GET /api/shops')).shops[0],
    stands: { auto_accept_new_orders: false, auto_accept_after_min: 60 },
  },
  'the rights of a colleague': {
    async fill(page, ask) {
      const { id, email, full_name } = await member(ask)
      await ask(`PATCH /api/team/${id}`, { permissions: { sections: ['orders'], actions: ['receipts'] } })
      await page.goto('/#settings')
      await button(page.getByRole('navigation', { name: 'Розділи налаштувань' }), 'Команда').click()
      const card = page.getByRole('article', { name: full_name || email })
      await button(card, 'Редагувати').click()
      await card.getByText('Змінювати ціни й знижки').click()
    },
    async theirs(ask) {
      const { id, permissions } = await member(ask)
      await ask(`PATCH /api/team/${id}`, { permissions: { ...permissions, actions: [] } })
    },
    save: (page) => button(page.locator('form[data-kept]'), 'Зберегти').click(),
    read: async (ask) => {
      const { actions } = (await member(ask)).permissions
      return { prices: actions.includes('prices'), receipts: actions.includes('receipts') }
    },
    stands: { prices: true, receipts: false },
  },
  'a raw material': {
    async fill(page, ask) {
      await page.goto('/#production')
      await button(page, 'Сировина').click()
      await page
        .getByText((await material(ask)).name, { exact: true })
        .first()
        .click()
      await page.getByRole('dialog').getByLabel('Нотатка').fill('Везуть у четвер')
    },
    theirs: (ask) => changeMaterial(ask, { reorder_point: 77 }),
    save: inDialog('Зберегти'),
    read: material,
    stands: { note: 'Везуть у четвер', reorder_point: 77 },
  },
  'a deal that has moved on': {
    async fill(page, ask) {
      await page.goto('/#pipelines')
      await page.getByRole('button', { name: new RegExp(`^${(await deal(ask)).title}`) }).click()
      await inDialog('Редагувати')(page)
      await page.getByRole('dialog').getByLabel('Опис').fill('Просить знижку')
    },
    async theirs(ask) {
      const { stages } = await ask('GET /api/pipelines/1')
      const { id } = await deal(ask)
      await ask(`PATCH /api/pipelines/cards/${id}`, { stage_id: stages[1].id, value_uah: 4321 })
    },
    save: inDialog('Зберегти'),
    read: async (ask) => {
      const { stages } = await ask('GET /api/pipelines/1')
      return stages[1].cards.find(({ value_uah }: { value_uah: number }) => value_uah === 4321)
    },
    stands: { description: 'Просить знижку' },
  },
}

for (const [name, { fill, theirs, save, read, stands }] of Object.entries(FORMS))
  test(`${name}: what a colleague has changed meanwhile stands beside the user's own change`, async ({ page }) => {
    const ask = asking(page, await signIn(page))
    await fill(page, ask)
    await theirs(ask)
    await save(page)
    await expect.poll(() => read(ask)).toMatchObject(stands)
  })

test('where both have changed the same field, the user sees both values and chooses', async ({ page }) => {
  const ask = asking(page, await signIn(page))
  const form = FORMS['a raw material'] as Form
  await form.fill(page, ask)
  await changeMaterial(ask, { note: 'Вже привезли' })
  await form.save(page)
  const question = page.getByRole('dialog', { name: 'Хтось щойно змінив те саме' })
  await expect(question).toContainText('Везуть у четвер')
  await question.getByRole('radio', { name: /Вже привезли/ }).check()
  await button(question, 'Зберегти вибране').click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  expect((await material(ask)).note).toBe('Вже привезли')
})

test('a greeting that a colleague has changed too is asked about, even where the card has heard of it', async ({
  page,
}) => {
  const ask = asking(page, await signIn(page))
  await openShops(page, { shopId: 1 })
  const card = await openShopCard(page, 'Telegram')
  await button(card, /Свій бот магазину/).click()
  const greeting = card.getByLabel('Привітання клієнту (на /start)')
  await greeting.fill('Вітаємо у нас!')
  await ask('PATCH /api/shops/1/telegram-bot/greeting', { greeting: 'Склад переїхав' })
  const reread = page.waitForResponse((answer) => answer.url().endsWith('/api/shops'))
  await (await openShopCard(page, 'Реквізити для оплати')).getByRole('switch').click()
  await reread
  await button(card, 'Зберегти привітання').click()
  const question = page.getByRole('dialog', { name: 'Хтось щойно змінив те саме' })
  await expect(question).toContainText('Вітаємо у нас!')
  await question.getByRole('radio', { name: /Склад переїхав/ }).check()
  await button(question, 'Зберегти вибране').click()
  await expect(greeting).toHaveValue('Склад переїхав')
})

// Late answers, and quick choices ---------------------------------------------------------------------------------------

/** Holds the answers to these writes back until it is called. */
async function holdWrites(page: Page, address: string) {
  let release = () => {}
  const isReleased = new Promise<void>((resolve) => (release = resolve))
  await page.route(address, async (route) => {
    if (route.request().method() === 'GET') return route.fallback()
    const answer = await route.fetch()
    await isReleased
    await route.fulfill({ response: answer })
  })
  return release
}

test('a status that is saved late does not close the SMS that is being written', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', ({ status }) => status === 'received')
  await openOrder(page, order)
  await button(panel(page), 'Змінити статус').click()
  const release = await holdWrites(page, '**/status')
  await button(panel(page), 'Виконано').click()
  await button(panel(page), 'Зберегти').click()
  await button(panel(page), 'Ще дії').click()
  await page.getByRole('menuitem', { name: /SMS/ }).click()
  const text = panel(page).getByRole('region', { name: 'SMS клієнту' }).getByRole('textbox')
  await text.fill('Завтра буде')
  const saved = page.waitForResponse('**/status')
  release()
  await saved
  await expect.poll(async () => (await readOrder(page, me, order.id)).status).toBe('delivered')
  await expect(text).toHaveValue('Завтра буде')
})

test('a task that is ticked off by mistake and back again stays open', async ({ page }) => {
  const ask = asking(page, await signIn(page))
  await page.goto('/#tasks')
  await page.getByRole('button', { name: 'Список' }).click()
  const { id, title } = (await ask('GET /api/tasks')).items[0]
  const release = await holdWrites(page, `**/api/tasks/${id}`)
  const sent = countSent(page, new RegExp(`/tasks/${id}$`))
  const tick = page.getByRole('button', { name: `Виконано: ${title}` })
  await tick.click()
  await expect(tick).toHaveAttribute('aria-pressed', 'true')
  await tick.click()
  await expect(tick).toHaveAttribute('aria-pressed', 'false')
  release()
  await expect.poll(() => sent).toEqual([{ completed: true }, { completed: false }])
  await expect.poll(async () => (await ask(`GET /api/tasks/${id}`)).completed_at).toBeNull()
})

test('of two quantities typed one after the other the last one stands, on the screen all along', async ({ page }) => {
  const ask = asking(page, await openStock(page))
  const row = await findRow(page, 'BZB-40')
  const release = await holdWrites(page, '**/master-stock/set')
  for (const qty of ['31', '42']) {
    await row.qty.click()
    await page.keyboard.type(qty)
    await page.keyboard.press('Enter')
    await expect(row.qty).toHaveText(qty)
  }
  release()
  await expect(page.getByText('BZB-40: → 42 шт')).toBeVisible()
  await expect(row.qty).toHaveText('42')
  expect((await ask('GET /api/master-stock?search=BZB-40')).items[0].qty).toBe(42)
})
