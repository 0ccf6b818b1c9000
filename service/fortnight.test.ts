import { expect, test } from 'vitest'
import type { ManualProductRecord } from '@/catalogue/manualProduct'
import { DEFAULT_ACTIONS, MEMBER_SECTIONS } from '@/core/access'
import type { SetupHint } from '@/core/hints'
import { isOwnSale } from '@/core/vocab/channels'
import { isSentBack } from '@/core/vocab/delivery'
import { nextStatuses, orderPhase, orderStage } from '@/core/vocab/orderPhases'
import type { LowStockRow } from '@/finance/feeds'
import type { KpiFigures, MarketplaceKpi, ShopKpi } from '@/finance/kpi'
import type { PnlRow } from '@/finance/pnl'
import type { OrderList, OrderRecord } from '@/orders/order'
import { chosenOf, shopEntries } from '@/phone/main/shopChoice'
import type { ProductDecisionRecord } from '@/products/decision'
import type { StockLedgerEntry, StockListResponse } from '@/stock/stock'
import { clock } from './core/clock'
import { addDays, DAY, kyivDay, kyivHour, timeBefore } from './core/days'
import { sumOf } from './core/money'
import { restart } from './core/testing'
import { codesOf } from './demo/marketplaces'
import { arriveOrder, type NewOrder, type OrderFacts } from './orders/orderFacts'
import { receiveTransfer } from './payments/incomingMoney'
import { ensureRow, setStock } from './stock/stockFacts'
import { startTestService } from './testService'
import { npCityByName, usualBranch } from './waybills/npDirectory'

// A business works for two weeks. After each day every figure that two screens show is asked of both.

const DAYS = 14
const FIRST_DAY = addDays(kyivDay(clock.now()), 1)
const service = startTestService()
const { inStore } = service
const ownerAsks = service.askAs('owner')
async function done(address: string, body?: unknown) {
  const answer = await ownerAsks(address, body)
  expect(answer.status, `${address}: ${answer.text.slice(0, 300)}`).toBe(200)
  return answer.body
}

// The work ----------------------------------------------------------------------------------------------------------------

type Ending = 'taken' | 'refused' | 'left' | 'canceled' | 'canceled on the way' | 'sent back'
const ENDINGS: Ending[] = ['taken', 'refused', 'taken', 'canceled', 'taken', 'canceled on the way', 'sent back', 'left']
const NOTES: Partial<Record<Ending, string>> = { refused: 'comesback', left: 'uncollected' }
const CHANNELS: [marketplace: string, shop: number, payments: string[]][] = [
  ['prom', 1, ['Оплата при отриманні', 'Пром-оплата', 'Оплата на рахунок']],
  ['prom', 2, ['Пром-оплата', 'Оплата при отриманні']],
  // The second cabinet of the first ФОП.
  ['prom', 3, ['Оплата при отриманні', 'Пром-оплата']],
  ['rozetka', 1, ['Оплата при отриманні', 'RozetkaPay']],
  ['epicentr', 1, ['pay_on_delivery', 'monobank']],
  ['kasta', 2, ['cashondelivery']],
  ['woocommerce', 1, ['cod', 'bacs']],
]
const SKUS = ['TK-450', 'BZB-40', 'VDR-BLU', 'NABIR-CHAI', 'CHL-15']
/** Sold by nobody but the dropper. */
const DROPPED = 'DROP-CUP'
const IN_KIT = inStore((store) => store.kit.get('NABIR-CHAI')?.components[0]?.sku) ?? expect.fail('no such kit')

service.records.mark()

const life = new Map<number, { ending: Ending; born: number }>()

function bringOrders(day: number) {
  inStore((store, at) => {
    for (const [position, [marketplace, shop_id, payments]] of CHANNELS.entries()) {
      const turn = day * CHANNELS.length + position
      const ending = ENDINGS[turn % ENDINGS.length] ?? 'taken'
      const row = store.stock.get(SKUS[turn % SKUS.length] ?? '') ?? expect.fail('no such article')
      const payment_option_name = payments[day % payments.length] ?? ''
      const order: NewOrder = {
        marketplace,
        shop_id,
        status: codesOf(marketplace).new[0] ?? 'pending',
        client_first_name: 'Ірина',
        client_last_name: `Ткач-${turn % 20}`,
        phone: `+38067555${String(1000 + (turn % 20))}`,
        delivery_provider: 'Нова Пошта',
        delivery_address: 'Київ, відділення №2',
        payment_option_name,
        ...(/Пром-оплата|Rozetka|monobank/.test(payment_option_name) && { payment_status: 'paid' }),
        crm_note: NOTES[ending] ?? null,
        lines: [{ sku: row.id, name: row.name, price: 400 + turn, quantity: 1 + (turn % 2) }],
        // Some with a discount, or with a part of it paid.
        ...(turn % 3 === 0 && { amount_total: (400 + turn) * (1 + (turn % 2)) - 37.5 }),
        ...(turn % 5 === 0 && { prepaid: 150 }),
      }
      life.set(arriveOrder(store, order, at).id, { ending, born: day })
    }
  })
}

async function sellHere(day: number) {
  const item = { sku: SKUS[day % 3], qty: 1, price: 500 }
  const customer = { first_name: 'Марія', last_name: 'Гай', phone: '+380509998877' }
  const { id } = await done('POST /api/manual/orders', {
    customer,
    items: [item],
    np_place: { city_name: 'Львів', warehouse_name: 'Відділення №2' },
  })
  life.set(id, { ending: ENDINGS[day % ENDINGS.length] ?? 'taken', born: day })
  await done('POST /api/manual/orders', {
    items: [item],
    shop_id: day % 2 ? 3 : 1,
    instant: true,
    pos: true,
    payment_option: 'Готівка (каса)',
  })
}

/** As the seller does: one of the statuses that the channel offers. */
async function lead(id: number, phase: ReturnType<typeof orderPhase>) {
  const order = orderOf(id)
  const status = nextStatuses(order).find((code) => orderPhase({ ...order, status: code }) === phase)
  if (status) await done(`PATCH /api/orders/${id}/status`, { status, reason: 'another' })
}
const orderOf = (id: number) => inStore((store) => store.order.get(id)) ?? expect.fail(`Order ${id} is gone`)

/** Where no marketplace asks for it, a seller in a hurry sends the goods and never touches the status. */
const isHurried = (id: number, born: number) => born % 2 === 0 && ['prom', 'manual'].includes(orderOf(id).marketplace)

/** Yesterday's orders are accepted, labelled and handed over; what has arrived is ended. */
async function workOff(day: number) {
  const bornBefore = (days: number) => [...life].filter(([, { born }]) => born === day - days)
  const numbers: string[] = []
  for (const [id, { ending, born }] of bornBefore(1)) {
    if (ending === 'canceled') await lead(id, 'canceled')
    else if (!isHurried(id, born)) await lead(id, 'working')
    if (ending !== 'canceled')
      numbers.push((await done(`POST /api/orders/${id}/np-auto`)).ttn_number ?? orderOf(id).ttn)
  }
  if (numbers.length > 0) await ownerAsks(`GET /api/np/print-pdf?ttns=${numbers.join()}`)
  clock.setAhead(clock.ahead() + 3 * 60_000)
  await done('GET /api/orders/summary')
  for (const [id, { ending }] of bornBefore(1)) if (ending === 'canceled on the way') await lead(id, 'canceled')

  for (const [id, { ending, born }] of bornBefore(2)) {
    if (orderOf(id).parcel?.category === 'delivered' && !isHurried(id, born)) await lead(id, 'done')
    if (ending === 'sent back')
      await done(`POST /api/orders/${id}/customer-return`, { ttn: null, reason: 'Не підійшло', now: true })
  }
}

const lviv = npCityByName('Львів') ?? expect.fail('no such town')
const PLACE = { city_ref: lviv.ref, warehouse_ref: usualBranch(lviv, 1)?.ref }

/** Goods come in, are made, counted, and sold by a dropper. */
async function keepStock(day: number, dropper: string) {
  await done('POST /api/batches', { sku: SKUS[day % 3], qty: 6, unit_cost: 150 + day })
  if (day % 4 === 1) await done('POST /api/master-stock/delta', { sku: 'CHL-15', delta: -1 })
  if (day % 4 === 2) {
    const [{ id: bom_id, finished_sku }] = (await done('GET /api/production/boms')).items
    const { id } = await done('POST /api/production/orders', { finished_sku, qty: 2, bom_id })
    await done(`POST /api/production/orders/${id}/complete`, {})
  }
  if (day % 4 === 3) {
    const buyer = { recipient_name: 'Мельник Ольга', recipient_phone: '380671234567', cod_amount: 900 }
    const { id } = await done(`POST /api/drop/${dropper}/orders`, { sku: DROPPED, qty: 2, ...PLACE, ...buyer })
    await done(`POST /api/dropper-orders/${id}/confirm`)
  }
}

/** Both ФОПи sell it, each at its own price. */
const SHARED = { name: 'Підставка', pieces: 90, prices: { 1: 200, 2: 240 } as Record<number, number> }
const sharedProducts = async (): Promise<ManualProductRecord[]> =>
  (await done('GET /api/manual/products')).items.filter(({ name_uk }: ManualProductRecord) => name_uk === SHARED.name)

/** It gets other articles, sizes and a file of counts, first from one of them and then from the other. */
async function reshapeShared(day: number) {
  const products = await sharedProducts()
  const product = products[day % 2]
  if (!product) {
    for (const [shop_id, price] of Object.entries(SHARED.prices))
      await done('POST /api/manual/products', { name_uk: SHARED.name, sku: 'STAND', qty: 90, price, shop_id })
    return
  }
  const change = (changes: object) => done(`PATCH /api/manual/products/${product.id}`, { ...product, ...changes })
  const small = Math.floor(product.qty / 2)
  const sizes = { S: small, M: product.qty - small }
  const variations = Object.entries(sizes).map(([size, qty]) => ({ size, sku: `STAND-${size}${day}`, qty }))
  if (day % 4 === 1) await change({ sku: `STAND-${day}` })
  else if (day % 4 === 2) await change({ variations })
  else if (day % 4 === 0) await change({ sku: `STAND-${day}`, variations: [] })
  else {
    const form = new FormData()
    const lines = product.variations.map(({ sku, qty }) => `${sku};${SHARED.name};${qty}`)
    form.set('file', new File([['Артикул;Назва;Кількість', ...lines].join('\n')], 'counts.csv'))
    for (const shop of [1, 2])
      await ownerAsks('POST /api/manual/import-file', form, { 'x-active-shop-id': String(shop) })
  }
}

async function sellShared() {
  for (const { id, shop_id, variations } of await sharedProducts()) {
    const item = { product_id: id, variation_sku: variations[0]?.sku, qty: 1 }
    await done('POST /api/manual/orders', { shop_id, items: [item], instant: true, pos: true })
    SHARED.pieces--
  }
}

async function sharedFigures(): Promise<Figures> {
  const products = await sharedProducts()
  const rows: StockListResponse = await done(`GET /api/master-stock?search=STAND`)
  const of = (shop: number) => products.find(({ shop_id }) => shop_id === shop)
  return {
    'pieces that two ФОПи sell': {
      shelf: SHARED.pieces,
      'ФОП 1': of(1)?.qty,
      'ФОП 2': of(2)?.qty,
      stock: sumOf(rows.items, ({ qty }) => qty ?? 0),
    },
    'price at ФОП 2': { agreed: SHARED.prices[2], catalogue: of(2)?.price },
  }
}

/** A buyer pays to the account, and the order turns out to be a mistake. */
async function takeAndDrop() {
  const [item, customer] = [
    { sku: 'TK-450', qty: 1, price: 777 },
    { first_name: 'Олег', phone: '+380501112299' },
  ]
  const { id } = await done('POST /api/manual/orders', {
    customer,
    items: [item],
    payment_option: 'Переказ на рахунок',
  })
  const transfer = { shop_id: 1, provider: 'mono', amount: 777, payer: 'Олег', purpose: `замовлення №${id}` } as const
  expect(inStore((store, at) => receiveTransfer(store, transfer, at)).order?.id).toBe(id)
  await done(`DELETE /api/manual/orders/${id}`)
}

// What is compared --------------------------------------------------------------------------------------------------------

type Ask = typeof ownerAsks
interface Viewer {
  name: string
  ask: Ask
  /** Finance sets all ФОПи side by side, also while one is chosen in the header. */
  chosen?: number
}
type Figure = number | string | boolean | null | undefined
type Figures = Record<string, Record<string, Figure>>
// biome-ignore lint/suspicious/noExplicitAny: many shapes, each read in one place
type Read = (address: string) => Promise<any>
/** What each alert about orders opens. */
const ALERT_FILTERS = {
  unconfirmed: 'status=waiting',
  no_ttn: 'attention=no_ttn',
  refused: 'delivery_status=refused',
  arrived: 'delivery_status=arrived',
  fiscal: 'awaiting_fiscal=true&period=all',
}
const isSold = (order: OrderRecord) =>
  orderPhase(order) !== 'canceled' &&
  !isSentBack(order.delivery_status?.category) &&
  order.customer_return_state !== 'received'
const kopecks = (value: Figure) => (typeof value === 'number' ? Math.round(value * 100) / 100 : value)

/** Each figure under the names of the places that show it. */
async function readFigures({ name, ask, chosen }: Viewer) {
  const read: Read = async (address) => {
    const { status, body, text } = await ask(`GET /api/${address}`)
    expect(status, `${address}: ${text.slice(0, 200)}`).toBe(200)
    return body
  }
  const table: Figures = {}
  const today = kyivDay(clock.now())
  const from = addDays(today, -29)

  const kpi = await read('kpi?period=30d')
  const byShop = (await read('kpi/by-shop?period=30d')).shops
  const days = await read('sales/daily?period=30d')
  const pnl = await read(`finance/pnl?from=${from}&to=${today}&group=fop`)
  const months = await read(`finance/pnl?from=${from}&to=${today}&group=month`)
  const report = chosen ? pnl.rows.find(({ key }: { key: string }) => key === String(chosen)) : pnl.totals
  for (const [name, inReport] of [
    ['revenue', 'revenue'],
    ['profit', 'gross_profit'],
  ] as const)
    table[`${name}, 30 days`] = {
      overview: kpi[name],
      'overview by marketplace': sumOf(kpi.by_marketplace, (row: typeof kpi) => row[name] ?? 0),
      'overview by ФОП': sumOf(byShop, (row: typeof kpi) => row[name] ?? 0),
      'overview by day': sumOf(days, (row: typeof kpi) => row[name] ?? 0),
      finance: report[inReport],
      'finance by month': chosen ? report[inReport] : months.totals[inReport],
    }
  const inOverview = new Map<string, KpiFigures>([
    ...kpi.by_marketplace.map((row: MarketplaceKpi) => [row.marketplace, row]),
    ...byShop.map((row: ShopKpi) => [String(row.shop_id), row]),
  ])
  const byChannel = await read(`finance/pnl?from=${from}&to=${today}&group=marketplace`)
  for (const row of [...pnl.rows, ...(chosen ? [] : byChannel.rows)] as PnlRow[]) {
    const same = inOverview.get(row.key)
    if (!same || (chosen && row.key !== String(chosen))) continue
    table[`sales of ${row.label}`] = { overview: same.revenue, finance: row.revenue }
    table[`profit of ${row.label}`] = { overview: same.profit, finance: row.gross_profit }
  }
  const { text: said } = (await ask('POST /api/onboarding/ask', { question: 'Які продажі за 30 днів?', page: '' })).body
  const toldSum = (what: string) => Number(new RegExp(`${what}: ([−-]?[\\d\\s]+)`).exec(said)?.[1]?.replace(/\s/g, ''))
  table['revenue, in words'] = { overview: Math.round(kpi.revenue), assistant: toldSum('Виручка') }
  table['profit, in words'] = { overview: Math.round(kpi.profit), assistant: toldSum('Прибуток') }
  table['orders sold, 30 days'] = { overview: kpi.orders_count, finance: report.orders }
  table['net profit, 30 days'] = { overview: kpi.net_profit, finance: report.net_profit }
  if (!chosen) {
    const { total } = await read(`expenses?from=${from}&to=${today}`)
    const { totals } = await read('shops/top-products?window_days=30')
    table['revenue of the goods, 30 days'] = { overview: kpi.revenue, products: totals.revenue }
    table['expenses, 30 days'] = { overview: kpi.expenses.total, finance: report.expenses_total, 'their list': total }
  }

  const rows: OrderRecord[] = []
  for (let [page, total] = [1, 1]; rows.length < total; page++) {
    const list = await read(`orders/list?period=30d&page_size=200&page=${page}`)
    rows.push(...list.items)
    total = list.total
  }
  const summary = await read('orders/summary?period=30d')
  const counted = async (filter: string) => (await read(`orders/list?period=30d&page_size=1&${filter}`)).total
  const alerts = (await read('onboarding/alerts')).items as { id: string; by?: Record<string, number>; title: string }[]
  const toldIn = (title = '0') => Number(/\d+/.exec(title)?.[0])
  const alerted = (id: string) => toldIn(alerts.find((one) => one.id === id)?.title)
  table['orders, 30 days'] = { tile: summary.count, list: rows.length }
  const inWork: OrderList = await read('orders/list?period=30d&page_size=200&status=processing')
  const isPaidToSeller = (one: OrderRecord) => one.payment_status === 'paid' && isOwnSale(one.marketplace)
  const isCounted = (one: OrderRecord) =>
    isSold(one) && (isPaidToSeller(one) || orderStage({ ...one, parcel: one.delivery_status }) !== 'new')
  const inTurnover = rows.filter(isCounted)
  table['orders sold, by the list'] = { overview: kpi.orders_count, list: inTurnover.length }
  const sum = sumOf(inTurnover, ({ amount_total }) => amount_total)
  table['revenue, by the list'] = { overview: kpi.revenue, tile: summary.revenue, list: sum }
  const waiting: OrderList = await read('orders/list?period=30d&page_size=200&status=waiting')
  const collected = waiting.items.filter((one) => one.delivery_status?.category === 'delivered')
  table['collected, yet to be accepted'] = { rule: 0, list: collected.length }
  table['in work'] = { tile: summary.processing, list: inWork.total }
  const sentBack = inWork.items.filter((one) => isSentBack(one.delivery_status?.category))
  table['sent back, yet in work'] = { rule: 0, list: sentBack.length }
  table['without a waybill'] = {
    tile: summary.no_ttn,
    list: await counted('attention=no_ttn'),
    alert: alerted('no_ttn'),
  }
  for (const [id, filter] of Object.entries(ALERT_FILTERS))
    table[`alert ${id}`] = { alert: alerted(id), 'what it opens': await counted(filter) }
  table['not paid'] = { tile: summary.unpaid_count, list: await counted('attention=unpaid') }

  const ofThisWork = rows.filter(({ phone }) => phone.startsWith('+38067555'))
  const order = ofThisWork[0] ?? expect.fail('no order of these two weeks')
  const { phone } = order
  const ofBuyer: OrderRecord[] = (await read(`orders/list?search=${encodeURIComponent(phone)}&page_size=200`)).items
  const sold = ofBuyer.filter(isSold)
  const card = await read(`orders/${order.id}`)
  table[`spent by ${phone}`] = {
    buyers: (await read(`customers?q=${encodeURIComponent(phone)}`)).items[0].total_spent_uah,
    "order's card": card.buyer_repeat.spent,
    // The buyer's figures are those of all ФОПи.
    ...(!chosen && { orders: sumOf(sold, ({ amount_total }) => amount_total) }),
  }
  for (const ending of ENDINGS) {
    const ended = ofThisWork.findLast(({ id }) => life.get(id)?.ending === ending)
    if (!ended) continue
    const { economics } = await read(`orders/${ended.id}`)
    table[`profit of an order, ${ending}`] = { list: ended.net_profit, card: economics.profit }
  }

  const counts = await read('tasks/counts')
  for (const due of ['open', 'overdue', 'today', 'week'])
    table[`tasks, ${due}`] = {
      badge: counts[due],
      list: (await read(`tasks?${due === 'open' ? 'status=open' : `due=${due}`}&include_subtasks=true`)).items.length,
    }

  const inStock = async (filter: string) => (await read(`master-stock?page_size=1&filter=${filter}`)).total
  for (const { title, cta_action = '' } of (await read('me/setup-status')).hints as SetupHint[]) {
    const [kind, page, filter = ''] = cta_action.split(':')
    if (kind === 'filter' && page === 'stock')
      table[title] = { hint: toldIn(title), 'what it opens': await inStock(filter) }
  }
  const chats = await read('chats/counts')
  table['unread chats'] = { badge: chats.unread, list: (await read('chats?unread=true&limit=200')).items.length }

  const buyers = await read('customers/stats/summary')
  for (const [lifecycle, count] of Object.entries<number>(buyers.lifecycle_counts))
    table[`${lifecycle} buyers`] = { tile: count, list: (await read(`customers?limit=1&lifecycle=${lifecycle}`)).total }
  Object.assign(table, await cardFigures(read, chosen))
  if (!chosen) Object.assign(table, await phoneFigures(ask))
  if (name !== 'owner') return table
  Object.assign(table, await sharedFigures())

  // One stock for all.
  const { items: stock, stock_sync_enabled: isShared }: StockListResponse = await read('master-stock?page_size=500')
  const forSale = (await read('master-stock/sellable?limit=200')).items
  const low = await read('stock/low?days_threshold=3650')
  const decided = (await read('products/decision?marketplace=prom')).items
  const turnover = (await read(`accounting/turnover?from=${from}&to=${today}`)).rows
  for (const sku of [...SKUS, DROPPED, IN_KIT]) {
    const [row, sold, lasting, product, moved] = [stock, forSale, low, decided, turnover].map((list) =>
      list.find((one: { sku: string }) => one.sku === sku),
    )
    const { summary: history } = await read(`master-stock/${sku}/sales-history?window_days=30`)
    const { shops, totals } = await read(`products/by-sku/${sku}/breakdown?window_days=30`)
    table[`${sku}, sold`] = { stock: history.total_qty, products: totals.sold }
    table[`${sku}, revenue`] = {
      stock: history.total_revenue,
      products: sumOf(shops, (shop: typeof totals) => shop.total_revenue ?? 0),
    }
    const ledger: StockLedgerEntry[] = (await read(`master-stock/${sku}/ledger?limit=1000`)).items
    table[`${sku}, pieces`] = {
      stock: row.qty,
      ...(sold && { 'for sale': sold.qty }),
      ...(ledger.length < 1_000 && { movements: sumOf(ledger, ({ delta }) => delta) }),
      ...(moved && { turnover: moved.end }),
    }
    table[`${sku}, days that it lasts`] = {
      stock: row.days_of_stock,
      ...(lasting && { overview: lasting.days_of_stock }),
      ...(isShared && product && { products: product.days_of_stock }),
    }
    if (moved) table[`${sku}, sells`] = { turnover: moved.sold > moved.returned, stock: !row.is_dead }
  }

  return table
}

/** What each card of the goods on Prom holds, and what they hold together. */
async function cardFigures(read: Read, chosen?: number): Promise<Figures> {
  const table: Figures = {}
  const { items, stock_sync_enabled: isShared }: StockListResponse = await read('master-stock?page_size=500')
  const decided: ProductDecisionRecord[] = (await read('products/decision?marketplace=prom')).items
  const low: LowStockRow[] = await read('stock/low?marketplace=prom&days_threshold=3650')
  for (const { sku, qty, variations } of items.filter((row) => SKUS.includes(row.sku))) {
    const cards = variations.filter((card) => card.marketplace === 'prom' && (!chosen || card.shop_id === chosen))
    if (cards.length === 0) continue
    const shared = isShared ? Math.max(0, qty ?? 0) : undefined
    const [product, lasting] = [decided, low].map((list) => list.find((one) => one.sku === sku))
    table[`${sku} on Prom, pieces`] = {
      stock: shared ?? sumOf(cards, (card) => card.qty ?? 0),
      products: product?.quantity_in_stock,
      ...(lasting && { overview: lasting.quantity_in_stock }),
    }
    if (lasting)
      table[`${sku} on Prom, days that it lasts`] = {
        products: product?.days_of_stock,
        overview: lasting.days_of_stock,
      }
    for (const card of cards)
      table[`${sku} on Prom of ФОП ${card.shop_id}, pieces`] = {
        stock: shared ?? card.qty,
        'its card': (await read(`products/${card.product_id}/timeline`)).product.quantity_in_stock,
      }
  }
  return table
}

/** The phone shows one ФОП at a time, or all of them, with what it calls all their marketplaces. */
async function phoneFigures(ask: Ask): Promise<Figures> {
  const table: Figures = {}
  const [all, ...entries] = shopEntries((await ask('GET /api/shops')).body.shops)
  if (!all) return expect.fail('The phone shows no ФОП')
  for (const { id, name } of [all, ...entries]) {
    const { marketplace } = chosenOf([all, ...entries], { shopId: id, mp: undefined, isAll: true, direction: [0, 0] })
    const read = async (address: string) =>
      (await ask(`GET /api/${address}`, undefined, id ? { 'x-active-shop-id': String(id) } : {})).body
    const figures = async (channel: string) => {
      const { revenue, orders_count } = await read(`kpi?period=30d&marketplace=${channel}`)
      return [revenue, orders_count, (await read(`orders/list?period=30d&page_size=1&marketplace=${channel}`)).total]
    }
    table[`revenue, sales and orders of ${name}`] = {
      phone: (await figures(marketplace)).join(),
      workspace: (await figures('all')).join(),
    }
  }
  return table
}

async function disagreements(viewer: Viewer): Promise<string[]> {
  return Object.entries(await readFigures(viewer)).flatMap(([what, places]) => {
    const shown = Object.entries(places).map(([place, value]) => [place, kopecks(value)] as const)
    const isSame = new Set(shown.map(([, value]) => value)).size <= 1
    return isSame ? [] : `${viewer.name}: ${what}: ${shown.map((one) => one.join(' ')).join(' ≠ ')}`
  })
}

/** What the carrier has received back is the seller's to unpack. */
const isUnderWay = ({ parcel, return_state, stock_deducted, ttn_printed }: OrderFacts) =>
  stock_deducted &&
  return_state !== 'received_back' &&
  (return_state === 'back_in_transit' ||
    return_state === 'at_branch' ||
    ['in_transit', 'arrived', 'refused'].includes(parcel?.category ?? '') ||
    (parcel?.category === 'created' && ttn_printed))

/** What should have moved on. */
const stuck = (isLate: (order: OrderFacts) => boolean) =>
  inStore((store) =>
    store.order.all().flatMap((order) => {
      const { id, marketplace, parcel, return_state } = order
      return isLate(order) && isUnderWay(order) ? `${marketplace} ${id}: ${parcel?.category} ${return_state}` : []
    }),
  )

test.each([
  ['one stock for all cards', true],
  ['cards that count by themselves', false],
])(
  'with %s all places tell the same, day after day, and nothing stays on its way',
  async (_name, enable) => {
    service.records.rewind()
    restart()
    life.clear()
    SHARED.pieces = 90
    await done('POST /api/master-stock/sync-confirm', { enable })
    const actions = [...DEFAULT_ACTIONS, 'settings', 'finance']
    service.addMember('second', { sections: [...MEMBER_SECTIONS], actions, bank: true, shops: [2] })
    const viewers: Viewer[] = [
      { name: 'owner', ask: ownerAsks },
      { name: 'ФОП 2', chosen: 2, ask: (address, body) => ownerAsks(address, body, { 'x-active-shop-id': '2' }) },
      { name: 'member', ask: service.askAs('second') },
    ]
    const monthAgo = timeBefore(clock.now(), 40)
    inStore((store) => {
      // Years of trade would only take time.
      for (const { id, date_created } of store.order.all()) if (date_created < monthAgo) store.order.remove(id)
      ensureRow(store, DROPPED, { name: 'Чашка', cost_price: 90 })
      setStock(store, DROPPED, 40, { at: monthAgo, source: 'manual_edit' })
    })
    const terms = { name: 'Дропер', sku_list: [DROPPED.toLowerCase()], prices: { [DROPPED.toLowerCase()]: 200 } }
    const { token } = await done('POST /api/dropper-links', { ...terms, ship_mode: 'seller' })

    const wrong: string[] = []
    for (let day = 0; day < DAYS; day++) {
      clock.setAhead(clock.ahead() + Date.parse(kyivHour(addDays(FIRST_DAY, day), 10)) - clock.ms())
      bringOrders(day)
      await sellHere(day)
      await keepStock(day, token)
      await reshapeShared(day)
      await sellShared()
      if (day % 5 === 0) await takeAndDrop()
      await workOff(day)
      const isLate = ({ id }: OrderFacts) => (life.get(id)?.born ?? day) <= day - 2 && life.get(id)?.ending !== 'left'
      const found = [...stuck(isLate), ...(await Promise.all(viewers.map(disagreements))).flat()]
      wrong.push(...found.map((text) => `day ${day + 1}: ${text}`))
    }
    expect(wrong).toEqual([])

    clock.setAhead(clock.ahead() + 30 * DAY)
    await done('GET /api/orders/summary')
    expect(stuck(() => true)).toEqual([])
  },
  300_000,
)
