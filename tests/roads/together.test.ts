import type { Locator, Page } from '@playwright/test'
import { settled } from '../../scripts/settled.mjs'
import type { OrderRecord } from '../../src/orders/order'
import type { MarketplaceCardRecord } from '../../src/stock/stock'
import { isPaidInFull } from '../../src/waybills/cashOnDelivery'
import { findOrder, openOrder, panel, readOrder } from '../orders/orderPage'
import { button, openCard, PHONE, sheet, startPhone } from '../phone/workScreens'
import { answer } from '../questions'
import { openScreen, type Screen, screens } from '../screens'
import { expect, holdAnswers, signIn, test } from '../service'
import { cardOf, openCard as openShopCard, openShops } from '../shops/editorPage'
import { findRow, openStock } from '../stock/stockPage'
import { isWaiting } from '../waybills/waiting'
import { type Ask, asking } from './requests'

/** Opens one of the screens that `npm run shots` knows. */
const show = (page: Page, key: string) => openScreen(page, screens.find((one) => one.key === key) as Screen)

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
  /** Which order it is; else one that Prom's buyer pays on delivery. */
  query?: string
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
  'a number typed for an order that is marked as sent, over a colleague’s': {
    on: 'desk',
    query: 'marketplace=epicentr&status=confirmed,confirmed_by_merchant&ttn=no',
    async open(page, order) {
      await openOrder(page, order)
      await button(panel(page), 'Змінити статус').click()
      const sheet = panel(page).getByRole('region', { name: 'Статус замовлення' })
      await button(sheet, 'Відправлено').click()
      await sheet.getByLabel('Номер ТТН (Нова Пошта)').fill('59000000000031')
      return { press: button(sheet, 'Зберегти'), told: sheet }
    },
    theirs: (ask, { id }) => ask(`PATCH /api/orders/${id}/ttn`, { ttn: '20459900000031' }),
    difference: 'ТТН: було «—», тепер «20459900000031»',
    address: /\/status$/,
    sent: { status: 'sent', ttn: '59000000000031' },
  },
  'the same number typed on a phone, whose list is slow to tell of the colleague’s': {
    on: 'phone',
    query: 'marketplace=epicentr&status=confirmed,confirmed_by_merchant&ttn=no',
    async open(page, order) {
      await button(await openCard(page, order), 'Ще').click()
      await button(page, 'Змінити статус').click()
      const form = sheet(page, 'Змінити статус')
      await button(form, 'Відправлено').click()
      await form.getByLabel('Номер ТТН (Нова Пошта)').fill('59000000000032')
      await holdAnswers(page, '**/orders/list**')
      return { press: button(form, 'Зберегти'), told: form }
    },
    theirs: (ask, { id }) => ask(`PATCH /api/orders/${id}/ttn`, { ttn: '20459900000032' }),
    difference: 'ТТН: було «—», тепер «20459900000032»',
    address: /\/status$/,
    sent: { status: 'sent', ttn: '59000000000032' },
  },
  'a status that would bring back an order of one’s own, which a colleague has cancelled': {
    on: 'desk',
    query: 'marketplace=manual&status=delivered&ttn=yes',
    async open(page, order) {
      await openOrder(page, order)
      await button(panel(page), 'Змінити статус').click()
      const sheet = panel(page).getByRole('region', { name: 'Статус замовлення' })
      await button(sheet, 'Прийнято').click()
      return { press: button(sheet, 'Зберегти'), told: sheet }
    },
    theirs: (ask, { id }) => ask(`PATCH /api/orders/${id}/status`, { status: 'canceled' }),
    difference: 'було «чинне», тепер «скасоване»',
    address: /\/status$/,
    sent: { status: 'received' },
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

for (const [name, { on, query, open, theirs, difference, address, sent }] of Object.entries(SENDINGS))
  test(`${name}: nothing is sent until the user has seen the difference`, async ({ page: desk, secondPage }) => {
    const page = on === 'desk' ? desk : await secondPage(PHONE)
    const me = on === 'desk' ? await signIn(page) : await startPhone(page)
    const order = await findOrder(
      page,
      me,
      query ?? 'marketplace=prom',
      (row) =>
        query !== undefined ||
        (isWaiting(row) && row.payment_option_name === 'Оплата при отриманні' && row.payment_status !== 'paid'),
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

test('an order that is cancelled while its parcel is packed is told so before it can be marked', async ({ page }) => {
  page.on('dialog', (question) => question.accept())
  const me = await signIn(page)
  const ask = asking(page, me)
  const order = await findOrder(page, me, 'marketplace=prom&packed=no', isWaiting)
  await ask(`POST /api/orders/${order.id}/np-auto`)
  await openOrder(page, order)
  await button(panel(page), 'Комплектувати').click()
  const dialog = page.getByRole('dialog', { name: 'Комплектування замовлення' })
  await expect(dialog).toBeVisible()
  await ask(`PATCH /api/orders/${order.id}/status`, { status: 'canceled', reason: 'another' })
  await button(dialog, 'Зібрано').click()
  await expect(dialog).toContainText('було «чинне», тепер «скасоване»')
  expect((await readOrder(page, me, order.id)).packed_at).toBeNull()
  await expect(dialog).toContainText('скасовано — не відправляти')
  await expect(button(dialog, 'Зібрано')).toHaveCount(0)
})

test('the till asks before it sells at a price that has changed since its goods were shown', async ({ page }) => {
  const ask = asking(page, await signIn(page))
  const { product_id } = await card('prom', 'TK-450')(ask)
  const goods = first('/api/master-stock/sellable?limit=1&q=TK-450')
  const { name, price: before } = await goods(ask)
  await page.goto('/#pos')
  await page.getByLabel('Штрих-код').fill('TK-450')
  const tile = page.getByRole('region', { name: 'Товари' }).getByTitle(name, { exact: true })
  await expect(tile).toBeVisible()
  await ask(`POST /api/products/${product_id}/price`, { base_price: 777 })
  const { price } = await goods(ask)
  expect(price).not.toBe(before)
  await tile.click()
  const receipt = page.getByRole('region', { name: 'Чек' })
  const requests = countSent(page, /manual\/orders$/)
  const sell = button(receipt, 'Оплачено — продати')
  await sell.click()
  await expect(receipt.getByRole('alert')).toContainText(`було «${before} ₴», тепер «${price} ₴»`)
  await expect(receipt.getByLabel('Ціна')).toHaveValue(String(price))
  await expect(tile).toContainText(`${price} ₴`)
  expect(requests).toEqual([])
  await sell.click()
  await expect.poll(() => requests).toMatchObject([{ items: [{ sku: 'TK-450', price }] }])
})

test('of two managers who answer one buyer the second sees the first answer before his own goes', async ({ page }) => {
  const ask = asking(page, await signIn(page))
  await page.goto('/#chats')
  await page
    .getByRole('region', { name: 'Розмови' })
    .getByRole('button', { name: /Ірина Мельник/ })
    .click()
  const words = page.getByLabel('Відповідь', { exact: true })
  const send = button(page, 'Надіслати')
  const sent = countSent(page, /\/reply$/)
  const { id } = (await ask('GET /api/chats')).items.find(
    (one: { customer_name: string }) => one.customer_name === 'Ірина Мельник',
  )
  await words.fill('Є в наявності')
  await ask(`POST /api/chats/${id}/reply`, { text: 'На жаль, продано' })
  await send.click()
  await expect(page.getByRole('alert')).toContainText('«На жаль, продано»')
  await expect(page.getByRole('log')).toContainText('На жаль, продано')
  expect(sent).toEqual([])
  await send.click()
  await expect.poll(() => sent).toEqual([{ text: 'Є в наявності' }])
})

// Forms ----------------------------------------------------------------------------------------------------------------

interface Form {
  /** Opens the form, and changes a field of it. */
  fill: (page: Page, ask: Ask) => Promise<void>
  /** Meanwhile a colleague changes another. */
  theirs: (ask: Ask) => Promise<unknown>
  save: (page: Page) => Promise<void>
  read: (ask: Ask) => Promise<unknown>
  stands: Record<string, unknown> | unknown[]
}
/** Types into a field of a screen's form. */
const typing = (screen: string, label: string, text: string) => async (page: Page) => {
  await show(page, screen)
  await page.getByLabel(label, { exact: true }).last().fill(text)
}
const first =
  (address: string, list = 'items') =>
  async (ask: Ask) =>
    (await ask(`GET ${address}`))[list][0]
type Read = ReturnType<typeof first>
/** A colleague's form sends the whole record, with one change in it. */
const changing = (read: Read, address: string, change: object) => async (ask: Ask) => {
  const record = await read(ask)
  await ask(address.replace(':id', record.id), { ...record, ...change })
}
const shop = first('/api/shops', 'shops')
const member = first('/api/team')
const material = first('/api/production/materials')
const changeMaterial = (ask: Ask, change: object) =>
  changing(material, 'PATCH /api/production/materials/:id', change)(ask)
const waybill: Read = async (ask) => {
  const document = await first('/api/production/documents?doc_type=waybill')(ask)
  return { ...document, shop_id: document.seller.shop_id }
}
const recipe: Read = async (ask) =>
  (await ask('GET /api/production/boms')).items.find((one: { finished_sku: string }) => one.finished_sku === 'SVCH-PRV')
const weaver: Read = async (ask) => {
  const { items } = await ask('GET /api/production/suppliers')
  return ask(`GET /api/production/suppliers/${items.find((one: { name: string }) => /Поліський/.test(one.name)).id}`)
}
const expense: Read = async (ask) =>
  (await ask('GET /api/expenses?from=2026-12-01&to=2026-12-31')).items.find((one: { comment: string }) =>
    /ProSale/.test(one.comment),
  )
const hoodie: Read = async (ask) =>
  (await ask('GET /api/manual/products')).items.find((one: { name_uk: string }) => one.name_uk.startsWith('Худі'))
const task: Read = async (ask) =>
  (await ask('GET /api/tasks')).items.find((one: { title: string }) => /інвентаризацію/i.test(one.title))
const card =
  (marketplace: string, sku: string): Read =>
  async (ask) =>
    (await ask(`GET /api/master-stock?search=${sku}`)).items
      .flatMap((row: { variations: MarketplaceCardRecord[] }) => row.variations)
      .find((one: MarketplaceCardRecord) => one.marketplace === marketplace)
const order = first('/api/orders/list?marketplace=prom&period=all')
const buyer = first('/api/customers?sort=last_order_at&order=desc')
/** A colleague adds a tag to those that are there. */
const tagging = (read: Read, address: string) => async (ask: Ask) => {
  const { id } = await read(ask)
  const { tags } = await ask(`GET ${address}/${id}`)
  const isOrder = address.endsWith('orders')
  await ask(`PATCH ${address}/${id}${isOrder ? '/tags' : ''}`, { tags: [...(tags ?? []), 'Чорний'] })
}
const dropperLink = first('/api/dropper-links', 'links')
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
    read: shop,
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
    read: shop,
    stands: { liqpay_public: 'i11112222333', acquire_provider: 'wayforpay' },
  },
  'the token of a register, whose tax group a colleague has just changed': {
    async fill(page) {
      await openShops(page, { shopId: 1 })
      await (await openShopCard(page, 'Фіскальні чеки (ПРРО)')).getByLabel('Токен каси').fill('nova-kasa-0123456789')
    },
    theirs: (ask) => ask('POST /api/shops/1/vchasno/setup', { token: 'insha-kasa-0123456789', taxgrp: '5' }),
    save: (page) => button(cardOf(page, 'Фіскальні чеки (ПРРО)'), 'Перепідключити').click(),
    read: shop,
    stands: { vchasno_rro_fn: '4000511277', vchasno_taxgrp: '5' },
  },
  'the text of the automatic SMS, which a colleague has just ended': {
    async fill(page) {
      await openShops(page, { shopId: 1 })
      await (await openShopCard(page, 'SMS · TurboSMS')).getByLabel("Шаблон (необов'язково)").fill('ТТН {ttn}')
    },
    theirs: (ask) => ask('PATCH /api/shops/1/sms/auto-ttn', { enabled: false }),
    save: (page) => page.keyboard.press('Tab'),
    read: shop,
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
    read: shop,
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
  'the sender of Meest': {
    async fill(page) {
      await openShops(page, { shopId: 1 })
      await (await openShopCard(page, 'Meest ПОШТА')).getByLabel('ПІБ повністю').fill('Шевченко Тарас Григорович')
    },
    theirs: (ask) => ask('POST /api/meest/settings', { shop_id: 1, contract_id: 'D-77' }),
    save: (page) => button(cardOf(page, 'Meest ПОШТА'), 'Зберегти').click(),
    read: async (ask) => {
      const { contract_id, sender } = await ask('GET /api/meest/settings?shop_id=1')
      return { contract_id, name: sender.name }
    },
    stands: { contract_id: 'D-77', name: 'Шевченко Тарас Григорович' },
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
  'the code that an order’s QR asks for, while a colleague changes the account': {
    async fill(page, ask) {
      await ask('PATCH /api/shops/1', { edrpou: '' })
      const orders = await ask('GET /api/orders/list?marketplace=prom&period=all&page_size=200')
      await openOrder(
        page,
        orders.items.find((order: OrderRecord) => order.shop_id === 1 && !isPaidInFull(order)),
      )
      await button(panel(page), 'QR на ваш ФОП').click()
      await page.getByLabel('ЄДРПОУ або РНОКПП').fill('3184710381')
    },
    theirs: (ask) => ask('PATCH /api/shops/1', { iban: 'UA213223130000026007233566001' }),
    save: inDialog('Зберегти і показати QR'),
    read: shop,
    stands: { edrpou: '3184710381', iban: 'UA213223130000026007233566001' },
  },
  'the fees that profit is counted with': {
    async fill(page) {
      await openShops(page, { shopId: 1 })
      await openShopCard(page, 'Тарифи для прибутку')
    },
    theirs: changing(shop, 'POST /api/shops/:id/fee-settings', { cod_novapay_tariff: 'standard' }),
    save: (page) => cardOf(page, 'Тарифи для прибутку').getByText('Рахунок RozetkaPay').click(),
    read: shop,
    stands: { cod_novapay_tariff: 'standard', prom_payout: 'account' },
  },
  'a discount at Prom, on a price that a colleague has changed': {
    fill: typing('price', 'Знижка (опційно)', '50'),
    theirs: async (ask) =>
      ask(`POST /api/products/${(await card('prom', 'TK-450')(ask)).product_id}/price`, { base_price: 600 }),
    save: inDialog('Зберегти'),
    read: card('prom', 'TK-450'),
    stands: { price: 550, original_price: 600 },
  },
  'the old price at Kasta': {
    fill: typing('stock-kasta-prices', 'Стара ціна — перекреслена (грн)', '2900'),
    async theirs(ask) {
      const { product_id, original_price } = await card('kasta', 'VSH-M')(ask)
      await ask(`POST /api/products/${product_id}/kasta-price`, { new_price: 2000, old_price: original_price })
    },
    save: inDialog('Зберегти в Kasta'),
    read: card('kasta', 'VSH-M'),
    stands: { price: 2000, original_price: 2900 },
  },
  'an own product': {
    fill: typing('catalog-product', 'Назва (рос)', 'Худи'),
    theirs: changing(hoodie, 'PATCH /api/manual/products/:id', { price: 1555 }),
    save: inDialog('Зберегти'),
    read: hoodie,
    stands: { name_ru: 'Худи', price: 1555 },
  },
  'the markup of a price list': {
    fill: typing('suppliers-settings', 'Резерв, шт.', '3'),
    theirs: changing(first('/api/suppliers/feeds', 'feeds'), 'PATCH /api/suppliers/feeds/:id', { markup_pct: 44 }),
    save: inDialog('Зберегти'),
    read: first('/api/suppliers/feeds', 'feeds'),
    stands: { qty_reserve: 3, markup_pct: 44 },
  },
  'a kit': {
    async fill(page) {
      await show(page, 'kits')
      await page.getByTitle('Змінити складові').first().click()
      await page.getByLabel('Кількість', { exact: true }).first().fill('5')
    },
    async theirs(ask) {
      const { sku, components } = await first('/api/product-kits')(ask)
      await ask('PUT /api/product-kits', { sku, components: [components[0], { ...components[1], qty: 4 }] })
    },
    save: inDialog('Зберегти'),
    read: first('/api/product-kits'),
    stands: { components: [{ qty: 5 }, { qty: 4 }] },
  },
  'the parcel of an article': {
    fill: typing('stock-cards', 'Вага, кг', '0,6'),
    theirs: (ask) => ask('PUT /api/product-dims', { sku: 'TK-450', length_cm: 33 }),
    save: (page) => button(page.locator('.stock-parcel'), 'Зберегти').click(),
    read: (ask) => ask('GET /api/product-dims?sku=TK-450'),
    stands: { weight_kg: 0.6, length_cm: 33 },
  },
  'the link of a dropper, whose payee a colleague has changed': {
    fill: typing('dropship-edit', 'Назва дропера', 'Новий дропер'),
    async theirs(ask) {
      const { id, ship_shop_id, ...link } = await dropperLink(ask)
      const asTyped = ([name, value]: [string, unknown]) =>
        typeof value === 'number' || value === null ? [name, String(value ?? '')] : [name, value]
      const whole = { ...Object.fromEntries(Object.entries(link).map(asTyped)), ship_shop_id }
      await ask(`PATCH /api/dropper-links/${id}`, { ...whole, pay_recipient: 'ФОП Мельник' })
    },
    save: inDialog('Зберегти'),
    read: dropperLink,
    stands: { name: 'Новий дропер', pay_recipient: 'ФОП Мельник' },
  },
  'a recipe': {
    fill: typing('production-recipe', 'Мін. запас', '77'),
    theirs: changing(recipe, 'PUT /api/production/boms', { labor_cost: 99 }),
    save: inDialog('Зберегти рецепт'),
    read: recipe,
    stands: { min_stock: 77, labor_cost: 99 },
  },
  'a supplier of raw materials': {
    fill: typing('production-supplier-editor', 'Телефон', '380671112233'),
    theirs: changing(weaver, 'PATCH /api/production/suppliers/:id', { note: 'Від 2 000 ₴' }),
    save: inDialog('Зберегти'),
    read: weaver,
    stands: { phone: '380671112233', note: 'Від 2 000 ₴' },
  },
  'an expense': {
    fill: typing('expense', 'Сума, ₴', '900'),
    theirs: changing(expense, 'PUT /api/expenses/:id', { comment: 'ProSale у грудні' }),
    save: inDialog('Зберегти'),
    read: expense,
    stands: { amount: 900, comment: 'ProSale у грудні' },
  },
  'a document': {
    async fill(page) {
      await show(page, 'production-document')
      await inDialog('Редагувати')(page)
      await page.getByLabel('Примітка').fill('Договір 7')
    },
    theirs: changing(waybill, 'PATCH /api/production/documents/:id', { buyer_address: 'Луцьк' }),
    save: inDialog('Зберегти'),
    read: waybill,
    stands: { note: 'Договір 7', buyer_address: 'Луцьк' },
  },
  'a task': {
    fill: typing('task-edit', 'Заголовок', 'Інвентаризацію відкладено'),
    theirs: async (ask) => ask(`PATCH /api/tasks/${(await task(ask)).id}`, { priority: 'low' }),
    save: inDialog('Зберегти'),
    read: task,
    stands: { title: 'Інвентаризацію відкладено', priority: 'low' },
  },
  'the tags of an order': {
    async fill(page, ask) {
      await openOrder(page, await order(ask))
      await panel(page).getByLabel('Новий тег').fill('крихке')
    },
    theirs: tagging(order, '/api/orders'),
    save: (page) => page.keyboard.press('Enter'),
    read: async (ask) => (await ask(`GET /api/orders/${(await order(ask)).id}`)).tags.slice(-2),
    stands: ['Чорний', 'крихке'],
  },
  'the tags of a buyer, whom a colleague has just put on the black list': {
    async fill(page) {
      await page.goto('/#customers')
      await page.getByRole('row').nth(1).getByRole('cell').nth(2).click()
      await page.getByRole('dialog').getByText(/^Теги/).last().click()
      await page.getByLabel('Новий тег').fill('опт')
    },
    theirs: tagging(buyer, '/api/customers'),
    save: (page) => page.keyboard.press('Enter'),
    read: async (ask) => (await ask(`GET /api/customers/${(await buyer(ask)).id}`)).tags.slice(-2),
    stands: ['Чорний', 'опт'],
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

/** A colleague writes into the very field that the form has changed. */
const SAME_FIELD: Record<string, { own: string; change: (ask: Ask, text: string) => Promise<unknown>; field: string }> =
  {
    'a raw material': {
      own: 'Везуть у четвер',
      change: (ask, note) => changeMaterial(ask, { note }),
      field: 'note',
    },
    'the sender of Meest': {
      own: 'Шевченко Тарас Григорович',
      change: (ask, sender_name) => ask('POST /api/meest/settings', { shop_id: 1, sender_name }),
      field: 'name',
    },
  }
for (const [name, { own, change, field }] of Object.entries(SAME_FIELD))
  test(`${name}: where both have changed the same field, the user sees both values and chooses`, async ({ page }) => {
    const ask = asking(page, await signIn(page))
    const form = FORMS[name] as Form
    await form.fill(page, ask)
    await change(ask, 'Інше значення')
    await form.save(page)
    const question = page.getByRole('dialog', { name: 'Хтось щойно змінив те саме' })
    await expect(question).toContainText(own)
    await question.getByRole('radio', { name: /Інше значення/ }).check()
    await button(question, 'Зберегти вибране').click()
    await expect(question).toHaveCount(0)
    await expect(page.getByText('Зберігаю…')).toHaveCount(0)
    expect(await form.read(ask)).toMatchObject({ [field]: 'Інше значення' })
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

test('an address that waits in its field while a colleague sets another is asked about', async ({ page }) => {
  const ask = asking(page, await signIn(page))
  await page.goto('/#catalog')
  await button(page, /^Публічна вітрина та оплати/).click()
  page.on('dialog', (question) => question.accept())
  const form = page.getByRole('form', { name: 'Адреса вітрини' })
  await form.getByRole('textbox').fill('nasha-vitryna')
  await ask('POST /api/manual/storefront', { slug: 'insha-vitryna' })
  await button(form, 'Зберегти').click()
  const question = page.getByRole('dialog', { name: 'Хтось щойно змінив те саме' })
  await question.getByRole('radio', { name: /insha-vitryna/ }).check()
  await button(question, 'Зберегти вибране').click()
  await expect(form.getByRole('textbox')).toHaveValue('insha-vitryna')
  expect((await ask('GET /api/manual/storefront')).slug).toBe('insha-vitryna')

  // The user's own removal is no colleague's change.
  await form.getByRole('textbox').fill('nasha-vitryna')
  await button(form, 'Прибрати адресу вітрини').click()
  await expect(form.getByRole('textbox')).toHaveValue('')
  await form.getByRole('textbox').fill('nasha-vitryna')
  await button(form, 'Зберегти').click()
  await expect.poll(async () => (await ask('GET /api/manual/storefront')).slug).toBe('nasha-vitryna')

  // What is typed before the removal has been answered stands over the empty address.
  let answer = () => {}
  const held = new Promise<void>((resolve) => {
    answer = resolve
  })
  await page.route('**/api/manual/storefront', async (route) => {
    if (route.request().method() === 'DELETE') await held
    await route.continue()
  })
  await button(form, 'Прибрати адресу вітрини').click()
  await form.getByRole('textbox').fill('nova-vitryna')
  answer()
  await expect(button(form, 'Прибрати адресу вітрини')).toHaveCount(0)
  await expect(form.getByRole('textbox')).toHaveValue('nova-vitryna')
  await button(form, 'Зберегти').click()
  await expect.poll(async () => (await ask('GET /api/manual/storefront')).slug).toBe('nova-vitryna')
})

// Late answers, and quick choices ---------------------------------------------------------------------------------------

/** Holds the answers to these writes back until it is called. */
async function holdWrites(page: Page, address: string | RegExp) {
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

test('a batch is stored once its own lists are there, whatever else hangs', async ({ page }) => {
  await openStock(page)
  const row = await findRow(page, 'BZB-40')
  await row.getByRole('button', { name: 'Прихід нової партії' }).click()
  const dialog = page.getByRole('dialog').last()
  await dialog.getByLabel('Кількість', { exact: true }).fill('8')
  await dialog.getByLabel('Собівартість за шт').fill('10')
  await page.route('**/api/**', (route) => {
    const isOwn = /\/(master-stock|batches)/.test(route.request().url())
    if (isOwn || route.request().method() !== 'GET') return route.fallback()
  })
  await dialog.getByRole('button', { name: 'Додати партію' }).click()
  await expect(dialog).toHaveCount(0, { timeout: 8_000 })
})

test('a status that is saved late does not close the SMS that is being written', async ({ page }) => {
  const me = await signIn(page)
  const order = await findOrder(page, me, 'marketplace=prom', ({ status, ttn }) => status === 'received' && !ttn)
  await openOrder(page, order)
  await button(panel(page), 'Змінити статус').click()
  const release = await holdWrites(page, '**/status')
  await button(panel(page), 'Виконано').click()
  await button(panel(page), 'Зберегти').click()
  await answer(page, 'Так, виконано')
  // What somebody chose or typed there now would go unsaved.
  await expect(panel(page).locator('.ostat > [inert]')).not.toHaveCount(0)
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

interface Late {
  /** Where the first one is open. */
  screen: string
  send: (page: Page) => Promise<unknown>
  address: string
  /** Leaves it for the next one, and gives what has to stay there. */
  next: (page: Page) => Promise<Locator>
}
const leaveFor = async (page: Page, next: string | RegExp) => {
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.getByRole('button', { name: next }).first().click()
  return page.getByRole('dialog')
}
const LATE: Record<string, Late> = {
  'the article of an order’s line': {
    screen: 'order-link-item',
    send: (page) => page.locator('.olink-list button').first().click(),
    address: '**/items/*/link',
    next: (page) => leaveFor(page, /^Привʼязати/),
  },
  'a kit': {
    screen: 'kits',
    async send(page) {
      await page.getByTitle('Змінити складові').first().click()
      await page.getByLabel('Кількість', { exact: true }).first().fill('2')
      await inDialog('Зберегти')(page)
      // What somebody typed into it now would go with it.
      await expect(page.locator('.kit-editor')).toHaveAttribute('inert')
    },
    address: '**/api/product-kits',
    async next(page) {
      await page.getByTitle('Змінити складові').first().click()
      return page.getByLabel('Кількість', { exact: true }).first()
    },
  },
  'a document that is deleted': {
    screen: 'production-document',
    send: inDialog('Видалити'),
    address: '**/api/production/documents/*',
    next: (page) => leaveFor(page, /^Рахунок №/),
  },
  'an invoice that is deleted': {
    screen: 'invoice',
    send: inDialog('Видалити'),
    address: '**/api/invoices/*',
    next: (page) => leaveFor(page, /^INV-00007/),
  },
  'a first message': {
    screen: 'chat-first-message',
    async send(page) {
      await page.getByLabel('Перше повідомлення').fill('Чи все гаразд?')
      await button(page, 'Надіслати').click()
    },
    address: '**/send-review-request',
    async next(page) {
      await button(page, 'Скасувати').click()
      await page.getByRole('button', { name: /Ірина Мельник/ }).click()
      return page.getByLabel('Відповідь', { exact: true })
    },
  },
}
for (const [name, { screen, send, address, next }] of Object.entries(LATE))
  test(`${name}: an answer that comes late leaves alone what was opened meanwhile`, async ({ page }) => {
    page.on('dialog', (question) => question.accept())
    await show(page, screen)
    const release = await holdWrites(page, address)
    await send(page)
    const opened = await (await next(page)).elementHandle()
    const answered = page.waitForResponse(address)
    release()
    await answered
    await settled(page, 400)
    expect(await opened?.evaluate((element) => element.isConnected)).toBe(true)
  })

const TWICE: Record<string, [screen: string, name: RegExp, address: RegExp, back?: RegExp]> = {
  'goods that are brought on order': ['products', /^під замовлення( ×|\?)$/i, /on-order$/],
  'the insurance of all parcels': ['waybill-rozetka', /^Завжди страхувати/, /rzd-insure$/],
  'who issues the receipts': ['shop-cards-papers', /^Сам Prom$/, /prom-pay-receipt$/, /^Kordyx через цю касу$/],
}
for (const [name, [screen, label, address, back = label]] of Object.entries(TWICE))
  test(`${name}: a second press before the first is saved takes it back`, async ({ page }) => {
    await show(page, screen)
    const sent = countSent(page, address)
    const release = await holdWrites(page, address)
    for (const name of [label, back])
      await page.getByRole('button', { name }).or(page.getByRole('switch', { name })).first().click()
    release()
    await expect.poll(() => sent.length).toBe(2)
    expect(sent[1]).not.toEqual(sent[0])
  })

test('of two fields with buttons of their own both are saved, one right after the other', async ({ page }) => {
  const ask = asking(page, await signIn(page))
  await page.goto('/#settings')
  await button(page.getByRole('navigation', { name: 'Розділи налаштувань' }), /еферал/).click()
  const release = await holdWrites(page, '**/api/referral/*')
  await page.getByLabel('Промокод').fill('OLENA2027')
  await page.getByLabel('Картка для виплат').fill('4111 1111 1111 1111')
  const save = page.locator('.referral-rows').getByRole('button', { name: 'Зберегти', exact: true })
  await save.first().click()
  await save.last().click()
  release()
  await expect(save).toHaveCount(1)
  await expect
    .poll(() => ask('GET /api/referral/me'))
    .toMatchObject({ code: 'OLENA2027', payout_card: expect.stringMatching(/1111$/) })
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

  // No other task may come under the pointer of whoever ticks off the next one.
  await tick.click()
  await expect.poll(async () => (await ask(`GET /api/tasks/${id}`)).completed_at).not.toBeNull()
  await settled(page, 400)
  await expect(tick).toHaveAttribute('aria-pressed', 'true')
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

test('a quantity that is opened and left untouched takes back nothing that was sold meanwhile', async ({ page }) => {
  const ask = asking(page, await openStock(page))
  const row = await findRow(page, 'BZB-40')
  const before = Number(await row.qty.textContent())
  const release = await holdWrites(page, '**/master-stock/delta')
  await row.getByRole('button', { name: 'Списати 1' }).click()
  await row.qty.click()
  await ask('POST /api/master-stock/delta', { sku: 'BZB-40', delta: -3 })
  release()
  await settled(page)
  await page.keyboard.press('Tab')
  await expect(row.qty).toHaveText(String(before - 4))
})

test('discounts that a colleague has extended meanwhile get no days twice', async ({ page }) => {
  const ask = asking(page, await signIn(page))
  await page.addInitScript(() => sessionStorage.setItem('kx_pending_filter_products', 'discount_ending'))
  await page.goto('/#products/prom')
  await page.locator('tbody label').first().click()
  const { product_ids } = await ask('GET /api/products/expired-discounts')
  await ask('POST /api/products/bulk-extend-discount', { product_ids, extend_days: 30 })
  const sent = countSent(page, /bulk-extend-discount$/)
  await button(page, '+30 дн').click()
  await answer(page, 'Продовжити')
  await expect(page.getByText('Ці знижки тим часом уже продовжено')).toBeVisible()
  expect(sent).toEqual([])
})

test('of two own prices typed one after the other the last one stands', async ({ page }) => {
  const ask = asking(page, await signIn(page))
  await page.goto('/#suppliers')
  const price = page.locator('.offer-price').first()
  const release = await holdWrites(page, '**/own-price')
  await price.click()
  await page.keyboard.type('1000\n')
  await expect(price).toHaveText(/1\s000/)
  // Sent beside the first one, the second could arrive before it.
  await expect(price).toBeDisabled()
  release()
  await price.click()
  await page.keyboard.type('2000\n')
  await expect(price).toHaveText(/2\s000/)
  const { id } = await first('/api/suppliers/feeds', 'feeds')(ask)
  await expect.poll(async () => (await ask(`GET /api/suppliers/feeds/${id}/items`)).items[0].own_price).toBe(2000)
})

test('a quantity that is typed over what has been sold meanwhile is asked about, and the new pieces can be added', async ({
  page,
}) => {
  const ask = asking(page, await openStock(page))
  const row = await findRow(page, 'BZB-40')
  const before = Number(await row.qty.textContent())
  await row.qty.click()
  await ask('POST /api/master-stock/delta', { sku: 'BZB-40', delta: -4 })
  await page.keyboard.type(String(before + 5))
  await page.keyboard.press('Enter')
  const question = page.getByRole('dialog', { name: 'Залишок тим часом змінився' })
  await expect(question).toContainText(`${before + 5} шт`)
  await question.getByText(`${before + 1} шт`, { exact: true }).click()
  await button(question, 'Зберегти').click()
  await expect(row.qty).toHaveText(String(before + 1))
  await expect.poll(async () => (await ask('GET /api/master-stock?search=BZB-40')).items[0].qty).toBe(before + 1)
})
