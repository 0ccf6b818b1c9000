/*
 * Checks the money figures of the service mostly through its HTTP routes: KPI, profit and loss,
 * expenses, tax, the workbook, and what a restricted member gets to see. One started service and
 * its records are shared by all tests, so data left by one is there for the next, and settings
 * have to be put back. Orders are written straight into the store through records.change, then
 * read back as an account through askAs. Hand-reckoned cases use days years ago, away from the
 * last 90 days that the broad comparisons cover.
 */
import { readSheet } from 'read-excel-file/node'
import { expect, test } from 'vitest'
import { chargeDays } from '@/finance/chargeDays'
import type { AbcRow } from '@/finance/feeds'
import type { DailySalesRow, KpiFigures, KpiRecord } from '@/finance/kpi'
import type { PnlReport } from '@/finance/pnl'
import type { OrderRecord } from '@/orders/order'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { addDays, kyivDay } from '../core/days'
import { commonOf, storeOf } from '../core/facts'
import { sumOf } from '../core/money'
import { readTable } from '../core/tables'
import { arriveOrder, type NewOrder } from '../orders/orderFacts'
import { setCost } from '../stock/purchases'
import { ensureRow } from '../stock/stockFacts'
import { startTestService } from '../testService'

const { askAs, addMember, records, app } = startTestService()
const owner = askAs('owner')
const to = kyivDay(clock.now())
/**
 * Both ends count, so 89 days back gives the same 90 days as period=90d.
 */
const from = addDays(to, -89)

/**
 * With one argument the period is a single day.
 */
const kpiOf = async (first: string, last = first, marketplace = 'all'): Promise<KpiRecord> =>
  (await owner(`GET /api/kpi?period=r:${first}:${last}&marketplace=${marketplace}`)).body
const pnlOf = async (first: string, last: string, group = 'fop'): Promise<PnlReport> =>
  (await owner(`GET /api/finance/pnl?from=${first}&to=${last}&group=${group}`)).body

/** The first day that the owner wants in reports. */
const countSince = (analytics_since: string | null) =>
  records.change((open) => {
    const { account } = commonOf(open)
    const known = account.get(DEMO_ACCOUNTS.owner)
    // The other preferences are kept. Null lifts the limit, and a test that sets one has to lift
    // it again for those after it.
    if (known) account.put({ ...known, ui_prefs: { ...known.ui_prefs, analytics_since } })
  })

test('days, marketplaces, ФОПи and months all add up to the same figures', async () => {
  const kpi = await kpiOf(from, to)
  // Without any sales the sums below would agree at zero and prove nothing.
  expect(kpi.revenue).toBeGreaterThan(0)
  const days: DailySalesRow[] = (await owner('GET /api/sales/daily?period=90d')).body
  const shops: KpiRecord[] = (await owner('GET /api/kpi/by-shop?period=90d')).body.shops
  // The comparison is exact, so not even a kopeck may be lost to rounding between the parts and
  // the whole.
  for (const parts of [days, shops, kpi.by_marketplace])
    for (const name of ['revenue', 'revenue_without_cogs', 'profit', 'net_payout'] as const)
      expect(
        sumOf<Partial<KpiFigures>>(parts, (part) => part[name] ?? 0),
        name,
      ).toBe(kpi[name])

  // Each grouping has to give the same totals, and its rows have to add up to them. This holds for
  // shared expenses only because their parts are cut before they are grouped.
  for (const group of ['fop', 'marketplace', 'month']) {
    const { rows, totals } = await pnlOf(from, to, group)
    expect(totals).toMatchObject({ revenue: kpi.revenue, gross_profit: kpi.profit, net_profit: kpi.net_profit })
    for (const name of ['orders', 'revenue', 'deductions', 'cogs', 'expenses_total', 'net_profit'] as const)
      expect(
        sumOf(rows, (row) => row[name] ?? 0),
        `${group} ${name}`,
      ).toBe(totals[name])
  }
  expect((await owner(`GET /api/expenses?from=${from}&to=${to}`)).body.total).toBe(kpi.expenses?.total)
  // Filtering the KPI by marketplace must leave the same share of the expenses as the
  // marketplace's row in the profit report.
  const prom = (await pnlOf(from, to, 'marketplace')).rows.find(({ key }) => key === 'prom')
  expect((await kpiOf(from, to, 'prom')).net_profit).toBe(prom?.net_profit)
})

test('a commission that a marketplace keeps to itself is not 0 %', async () => {
  const { by_marketplace } = await kpiOf(from, to)
  const shareOf = (code: string) => by_marketplace.find(({ marketplace }) => marketplace === code)?.commission_pct
  expect(shareOf('prom')).toBeGreaterThan(0)
  // Null says that the commission is not known; 0 would read as a sale free of charge.
  expect(shareOf('kasta')).toBeNull()
})

async function workbookOf(first: string, last = first) {
  const login = { email: 'owner@demo.test', password: 'kordyx-demo' }
  // The file is fetched without askAs, as its raw bytes are needed, so the request has to bring
  // its own token.
  const { token } = (await app.inject({ method: 'POST', url: '/api/auth/login', payload: login })).json()
  const url = `/api/accounting/export.xlsx?from=${first}&to=${last}`
  return (await app.inject({ url, headers: { authorization: `Bearer ${token}` } })).rawPayload
}

test('the workbook has the same turnover', async () => {
  const bytes = await workbookOf(from, to)
  // The last row holds the sums, with the label in the first cell and the revenue in the third.
  const [label, , revenue] = (await readTable({ bytes })).at(-1) ?? []
  expect([label, Number(revenue)]).toEqual(['Разом', (await kpiOf(from, to)).revenue])

  // As true dates, which a spreadsheet can sort over the turn of a year.
  const sales = await readSheet(bytes, 'Продажі')
  // Row 0 is the header, so row 1 is the first sale.
  expect(sales[1]?.[0]).toEqual(new Date(from))
  // Its profit lacks what Kasta has kept.
  expect(sales.find(([, , , , channel, , , pieces]) => channel === 'Kasta' && pieces)?.at(-1)).toContain('без комісії')
})

test('the workbook has the income of each ФОП as the tax has it, also from before the day that reports begin with', async () => {
  const { id } = (await owner('POST /api/shops', { name: 'ФОП Третій' })).body.shop
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    // Kasta's orders go to the third ФОП through fulfill_shop_id, while their shop_id stays as it
    // was. Income has to follow the one that ships.
    for (const order of store.order.where('marketplace', 'kasta')) store.order.put({ ...order, fulfill_shop_id: id })
  })
  const { shops } = (await owner('GET /api/finance/single-tax?year=2026')).body
  // The tax was read before this limit and the workbook is read under it. If the sheet heeded the
  // limit, its incomes would lack what was sold before 20 November.
  countSince('2026-11-20')
  const rows = await readSheet(await workbookOf('2026-01-01', '2026-12-31'), 'Підсумки по ФОПах')
  // Lifted before the checks, so that one that fails does not leave the limit to later tests.
  countSince(null)
  const incomes = new Map(rows.map(([name, , revenue]) => [name, revenue]))
  // Four shops make three here, since shops 1 and 3 are cabinets of one ФОП.
  expect(shops).toHaveLength(3)
  // The name stands on both sides so that a failure tells whose income differs.
  for (const { name, income } of shops) expect([name, incomes.get(name)]).toEqual([name, income])
  await owner(`DELETE /api/shops/${id}`)
})

test('the workbook has all goods that came, whichever way', async () => {
  // Adds up the sixth column of today's arrivals, without the header row.
  const pieces = async () =>
    sumOf((await readSheet(await workbookOf(kyivDay(clock.now())), 'Прихід товару')).slice(1), ([, , , , , qty]) =>
      Number(qty),
    )
  const before = await pieces()
  await owner('POST /api/batches', { sku: 'TK-450', qty: 7, unit_cost: 120 })
  const items = [{ material_id: 1, qty_ordered: 5, unit_price: 10 }]
  const order = { supplier_id: null, extra_cost: 0, note: null, items }
  const { id } = (await owner('POST /api/production/purchase-orders', order)).body
  await owner(`POST /api/production/purchase-orders/${id}/receive`, {})
  // 7 pieces came as a batch and 5 by a received purchase order, which makes 12. The difference is
  // taken because other goods may have come today.
  expect(await pieces()).toBe(before + 12)
})

test("the workbook's purchases are what suppliers are owed for", async () => {
  // Nothing else came on this day, so the row after the header is this receipt.
  const doc_date = '2021-03-09'
  const lines = [{ sku: 'TK-450', qty: 13, unit_cost: 100 }]
  await owner('POST /api/accounting/receipts', { supplier_name: 'Гуртовик', doc_date, delivery_cost: 26, lines })
  const batches: { id: number }[] = (await owner('GET /api/batches?sku=TK-450')).body
  // The receipt has just made its batch, which therefore has the highest id.
  const last = Math.max(...batches.map(({ id }) => id))
  await owner(`POST /api/batches/${last}/write-off`, { qty: 5, note: 'повернення постачальнику' })
  const [, purchase] = await readSheet(await workbookOf(doc_date), 'Прихід товару')
  // 13 came and 5 went back, so 8 × 100 = 800 is owed for goods. The delivery of 26 is owed in
  // full in spite of the return: 826.
  expect(purchase?.slice(5)).toEqual([13, 5, 100, 26, 826])
})

test('hand-reckoned orders: one that is new counts nowhere, a line without cost only in the revenue', async () => {
  const day = '2021-03-10'
  const at = `${day}T10:00:00.000Z`
  const change = (work: (store: ReturnType<typeof storeOf>) => unknown) =>
    records.change((open) => work(storeOf(open, DEMO_ACCOUNTS.owner)))
  change((store) => {
    ensureRow(store, 'CUP', { cost_price: 100 })
    // No cost is given for the lid, so its 400 may count in the revenue but not in the profit.
    ensureRow(store, 'LID')
    const lines = [
      { sku: 'CUP', name: 'Чашка', price: 300, quantity: 2 },
      { sku: 'LID', name: 'Кришка', price: 400, quantity: 1 },
    ]
    const order: NewOrder = { marketplace: 'prom', shop_id: 1, status: 'delivered', commission: 100, lines }
    // The same order is stored three times, and only the delivered one may count as sold.
    for (const status of ['delivered', 'pending', 'canceled']) arriveOrder(store, { ...order, status }, at)
  })
  // Revenue is 2 × 300 + 400 = 1,000, and 900 after the commission. The cups bring 600, cost 200
  // and bear 60 of the commission by their share of the price, so the profit is 340.
  expect(await kpiOf(day)).toMatchObject({
    orders_count: 1,
    revenue: 1_000,
    net_payout: 900,
    profit: 340,
    revenue_without_cogs: 400,
  })
  const summary = (await owner(`GET /api/orders/summary?period=r:${day}:${day}`)).body
  expect(summary).toMatchObject({ count: 3, sold: 1, revenue: 1_000 })
  // The margin is taken from the whole revenue, 340 of 1,000, although the lid has no part in the
  // profit.
  expect((await pnlOf(day, day)).rows).toMatchObject([{ net_profit: 340, margin_pct: 34 }])
  expect((await owner(`GET /api/finance/no-cogs?from=${day}&to=${day}`)).body.items).toMatchObject([
    { sku: 'LID', revenue: 400 },
  ])

  change((store) => {
    // The spoon has no sku, so no cost can be found for it, and the Kasta row has null for its
    // profit instead of 0.
    const lines = [{ name: 'Ложка', price: 50, quantity: 1 }]
    arriveOrder(store, { marketplace: 'kasta', shop_id: 1, status: 'Delivered', lines }, at)
  })
  const rows = (await pnlOf(day, day, 'marketplace')).rows.map(({ key, net_profit }) => [key, net_profit])
  expect(rows).toEqual([
    ['prom', 340],
    ['kasta', null],
  ])

  // A cost entered later also reaches orders already sold. The lid adds 400 − 150 − 40 of
  // commission = 210, and 340 + 210 = 550.
  change((store) => setCost(store, 'LID', 150, clock.now().toISOString()))
  // Kasta tells no commission: the spoon's 50.
  expect(await kpiOf(day)).toMatchObject({ profit: 550, revenue_without_cogs: 50, revenue_without_fee: 50 })

  countSince('2022-01-01')
  // The day now lies before the start of reports and counts for nothing in them, but the tax still
  // has 1,000 + 50.
  expect((await kpiOf(day)).revenue).toBe(0)
  expect((await owner('GET /api/finance/single-tax?year=2021')).body.shops[0].income).toBe(1_050)

  // A day on which nothing with a cost was sold has earned nobody knows what.
  countSince(null)
  change((store) => {
    const lines = [{ name: 'Ложка', price: 50, quantity: 1 }]
    arriveOrder(store, { marketplace: 'prom', shop_id: 1, status: 'delivered', lines }, '2021-03-11T10:00:00.000Z')
  })
  const days: DailySalesRow[] = (await owner(`GET /api/sales/daily?period=r:${day}:2021-03-11`)).body
  expect(days.map(({ profit }) => profit)).toEqual([550, null])
  // The spoon has sold on two marketplaces, and is one of three goods.
  const classes: AbcRow[] = (await owner(`GET /api/analysis/abc?period=r:${day}:2021-03-11`)).body
  // The revenues are 600, 400 and 50 + 50. Were the spoon kept apart by marketplace, there would
  // be four rows.
  expect(classes.map((row) => row.class)).toEqual(['A', 'A', 'B'])
})

// After 28 February the charge returns to the 31st, so each month is reckoned from the first date
// and not from the charge before it. An end on 30 March leaves out the 31st, while a charge that
// falls on the end date itself, as on 16 January, still counts.
test.each([
  ['a short month', '2026-01-31', null, ['2026-01-31', '2026-02-28', '2026-03-31']],
  ['its end', '2026-01-31', '2026-03-30', ['2026-01-31', '2026-02-28']],
  ['today', '2026-03-15', null, ['2026-03-15', '2026-04-15']],
  ['an earlier year', '2025-11-16', '2026-01-16', ['2026-01-16']],
])('a monthly expense minds %s', (_what, date, end_date, days) => {
  const year = { from: '2026-01-01', to: '2026-12-31' }
  // Today is 15 April: a charge due on that day counts, and later ones do not yet.
  expect(chargeDays({ date, end_date, recurring: true }, year, '2026-04-15')).toEqual(days)
})

test('a day with nothing but a refusal shows its loss, as the whole does', async () => {
  const day = '2021-05-10'
  // The parcel decides here: the order's own status says received, yet the sale is counted as
  // refused.
  const parcel = { category: 'refused', label: '' } as const
  const lines = [{ name: 'Чашка', price: 300, quantity: 1 }]
  records.change((open) =>
    arriveOrder(
      storeOf(open, DEMO_ACCOUNTS.owner),
      { marketplace: 'prom', shop_id: 1, status: 'received', parcel, lines },
      `${day}T10:00:00.000Z`,
    ),
  )
  countSince(null)
  const { profit } = await kpiOf(day)
  // The cup has no known cost, but a refusal still loses money, so the profit has to be a number
  // below zero and not null.
  expect(profit).toBeLessThan(0)
  expect((await owner(`GET /api/sales/daily?period=r:${day}:${day}`)).body[0].profit).toBe(profit)
  expect((await owner(`GET /api/finance/pnl?from=${day}&to=${day}`)).body.totals.gross_profit).toBe(profit)
})

test('money is on its way only where the parcel collects it, and yours only where it has come', async () => {
  // This ФОП has no other orders from there.
  const ofShop = { 'x-active-shop-id': '2' }
  const onTheWay = async () =>
    (await owner('GET /api/analytics/buyout?marketplace=magento', undefined, ofShop)).body.cod
  const parcel = { category: 'in_transit', label: '' } as const
  const lines = [{ name: 'Чашка', price: 300, quantity: 1 }]
  const order = { marketplace: 'magento', shop_id: 2, status: 'processing', parcel, lines }
  const [cod, card] = [{ payment_option_name: 'cod' }, { payment_option_name: 'liqpay' }]
  records.change((open) => {
    // Still to come are 300 from the first and 200 from the second, 500 in two parcels. The paid
    // one, the one prepaid in full and the paid card order make 900 in three. The 100 paid in part
    // is not among the prepaid, and the canceled order and the unpaid card count nowhere.
    for (const known of [
      cod,
      { ...cod, prepaid: 100 },
      { ...cod, payment_status: 'paid' as const },
      { ...cod, prepaid: 300 },
      { ...cod, status: 'canceled' },
      { ...card, payment_status: 'paid' as const },
      { ...card, payment_status: 'unpaid' as const },
    ])
      arriveOrder(storeOf(open, DEMO_ACCOUNTS.owner), { ...order, ...known }, clock.now().toISOString())
  })
  expect(await onTheWay()).toEqual({
    in_transit: 500,
    in_transit_n: 2,
    prepaid_in_transit: 900,
    prepaid_in_transit_n: 3,
  })
})

test('a shared expense is divided to the kopeck where nothing was sold', async () => {
  // The test needs a day without any sale, so that the expense has no turnover to be divided by.
  const date = '2020-05-05'
  const expense = { category: 'rent', amount: 100, date }
  expect((await owner('POST /api/expenses', { ...expense, amount: null })).status).toBe(422)
  const { body: saved } = await owner('POST /api/expenses', expense)
  const charged = async (group: string) => (await pnlOf(date, date, group)).rows.map((row) => row.expenses_total).sort()
  // Three times 33.33 is 99.99, and the kopeck left over goes to one of the parts. The shares must
  // not be rounded separately, or the total would miss it.
  expect(await charged('fop')).toEqual([33.33, 33.33, 33.34])
  // Without a marketplace of its own the expense stays in one row here, as idle days are divided
  // by shop alone.
  expect(await charged('marketplace')).toEqual([100])
  // With its own shop the expense is no longer shared, and that shop bears all of it.
  await owner(`PUT /api/expenses/${saved.id}`, { ...expense, shop_id: 2 })
  expect(await charged('fop')).toEqual([100])
  await owner(`DELETE /api/expenses/${saved.id}`)
  // With the expense gone the day has no rows at all, so shops are not listed with zeros.
  expect(await charged('fop')).toEqual([])
})

test('the monthly expense of a ФОП that was deleted can still be ended', async () => {
  const { body: made } = await owner('POST /api/shops', { name: 'ФОП на один сезон' })
  const rent = { category: 'rent', amount: 100, date: '2020-05-05', recurring: true, shop_id: made.shop.id }
  const { body: saved } = await owner('POST /api/expenses', rent)
  await owner(`DELETE /api/shops/${made.shop.id}`)
  // The deleted shop is let through because the stored expense already has the same shop_id.
  const ended = await owner(`PUT /api/expenses/${saved.id}`, { ...rent, end_date: '2020-06-05' })
  expect(ended.body).toMatchObject({ shop_id: made.shop.id, end_date: '2020-06-05' })
  // The same shop in a new expense has nothing stored to match and is looked up, which fails.
  expect((await owner('POST /api/expenses', rent)).status).toBe(404)
  await owner(`DELETE /api/expenses/${saved.id}`)
})

test('no growth is told where the days before have sales only since their middle', async () => {
  const lines = [{ name: 'Чашка', price: 300, quantity: 1 }]
  const order: NewOrder = { marketplace: 'kasta', shop_id: 1, status: 'Delivered', lines }
  records.change((open) => arriveOrder(storeOf(open, DEMO_ACCOUNTS.owner), order, '2019-01-05T10:00:00.000Z'))
  // These ten days are compared with 31 December to 9 January, but the first sale is on 5 January.
  // Growth against a period that is half empty would mislead, so prev is left out.
  expect((await kpiOf('2019-01-10', '2019-01-19')).prev).toBeUndefined()
  // Five days are compared with 5 to 9 January, which the sales cover from the first day.
  expect((await kpiOf('2019-01-10', '2019-01-14')).prev).toMatchObject({ revenue: 300 })
})

// 3 July to 30 September is 29 + 31 + 30 = 90 days, with charges on the 5th of three months. From
// 1 September 30 days and one charge are left, and from 1 October none.
test.each([
  { what: 'all days', since: null, days: 90, charged: 3, isCompared: true },
  { what: 'a month of them', since: '2020-09-01', days: 30, charged: 1, isCompared: false },
  { what: 'none', since: '2020-10-01', days: 0, charged: 0, isCompared: false },
])('where reports count $what, expenses and averages keep to them', async ({ since, days, charged, isCompared }) => {
  const [first, last] = ['2020-07-03', '2020-09-30']
  const rent = { category: 'rent', amount: 100, date: '2020-07-05', recurring: true, end_date: last }
  const { body: saved } = await owner('POST /api/expenses', rent)
  countSince(since)
  const { expenses, prev, by_marketplace } = await kpiOf(first, last)
  expect(expenses?.total).toBe(100 * charged)
  // The comparison has to be there, or be missing, for the whole and for each marketplace alike.
  expect([prev, ...by_marketplace.map((one) => one.prev)].every((one) => Boolean(one) === isCompared)).toBe(true)
  expect((await owner(`GET /api/sales/daily?period=r:${first}:${last}`)).body).toHaveLength(days)
  const { totals, allocation_note } = await pnlOf(first, last)
  expect(totals.expenses_total).toBe(100 * charged)
  expect((await owner(`GET /api/expenses?from=${first}&to=${last}`)).body.total).toBe(100 * charged)
  // The note tells that something is left out, so it belongs there only while a limit is set.
  expect(allocation_note?.includes('сюди не входять')).toBe(since !== null)
  countSince(null)
  await owner(`DELETE /api/expenses/${saved.id}`)
})

/**
 * Both tests of hidden figures go through this list, so a new feed of the overview has to be added
 * here to be checked.
 */
const FEEDS = [
  'kpi',
  'kpi/by-shop',
  'sales/daily',
  'products/top',
  'analysis/abc',
  'analytics/buyout',
  'stock/low',
  'stock/value',
  'cashflow/cumulative',
  'cross-marketplace/overview',
]

// Patterns are matched against the raw text of the answer, names included. The quotes around cogs
// keep longer names such as revenue_without_cogs from matching.
test.each([
  ['revenue', /revenue|avg_order|net_payout|margin|share_pct|by_price|in_transit/],
  ['profit', /profit|margin|by_cost/],
  ['commission', /commission|net_payout/],
  ['cogs', /"cogs"|by_cost/],
] as const)('hidden %s is in no feed of the overview, and none is refused', async (figure, telling) => {
  addMember(figure, { sections: ['overview'], actions: [], hidden_fields: [figure], bank: false })
  const member = askAs(figure)
  for (const feed of FEEDS) {
    const { status, text } = await member(`GET /api/${feed}`)
    // A hidden figure is left out of the answer, and the feed itself still has to work.
    expect(status, feed).toBe(200)
    expect(text, feed).not.toMatch(telling)
    // These members have neither the finance action nor the bank, so such names may not appear
    // whichever figure is hidden.
    expect(text, feed).not.toMatch(/expenses|net_profit|balance/)
  }
  // The order of a list would give a hidden figure away, so a request to sort by it has to answer
  // just as the one by quantity does.
  if (figure === 'revenue' || figure === 'profit')
    expect((await member(`GET /api/products/top?metric=${figure}`)).text).toBe(
      (await member('GET /api/products/top?metric=quantity')).text,
    )
  // The profit report is refused as a whole, unlike the feeds above, since these members have no
  // finance action.
  expect((await member(`GET /api/finance/pnl?from=${from}&to=${to}`)).status).toBe(403)
})

/** Numbers that tell nothing of the seller's money. A new one that does belongs into `TELLING_FIELDS`. */
const OPEN_NUMBERS = new Set(
  `shop_id product_id orders_count orders qty quantity quantity_in_stock days_of_stock velocity_per_day
  total_unique_skus on_both on_prom_only on_rozetka_only prom_price rozetka_price avg_price_diff_pct prom_qty rozetka_qty
  taken finished pct prepaid_pct prepaid_finished`.split(/\s+/),
)

test('a new figure of the overview is hidden with the others', async () => {
  const hidden_fields = ['revenue', 'profit', 'commission', 'cogs', 'ltv'] as const
  addMember('without-figures', { sections: ['overview'], actions: [], hidden_fields: [...hidden_fields], bank: false })
  const unknown = new Set<string>()
  for (const feed of FEEDS) {
    const { text } = await askAs('without-figures')(`GET /api/${feed}`)
    // Collects the names whose value is a number, also a negative one. Nulls, quoted numbers and
    // bare numbers inside an array are not seen.
    for (const [, name = ''] of text.matchAll(/"(\w+)":-?\d/g)) if (!OPEN_NUMBERS.has(name)) unknown.add(name)
  }
  // Comparing the list instead of its size makes a failure name the new fields.
  expect([...unknown]).toEqual([])
})

test('the tax of a ФОП counts all its cabinets, also for who may see only one of them', async () => {
  const incomeOf = async (ask: typeof owner) => (await ask('GET /api/finance/single-tax')).body.shops[0].income
  const income = await incomeOf(owner)
  expect(income).toBeGreaterThan(0)
  // Shops 1 and 3 belong to one ФОП, so a member kept to either gets the income of both.
  for (const shop of [1, 3]) {
    addMember(`cabinet-${shop}`, { sections: [], actions: ['finance'], shops: [shop] })
    expect(await incomeOf(askAs(`cabinet-${shop}`))).toBe(income)
  }
})

test('a member who is kept to one ФОП has its profit, expenses, tax and workbook, and no more', async () => {
  addMember('second', { sections: ['overview'], actions: ['finance'], shops: [2] })
  const member = askAs('second')
  const range = `from=${from}&to=${to}`
  const { rows } = await pnlOf(from, to)
  const own = rows.find(({ key }) => key === '2')
  const { body: report } = await member(`GET /api/finance/pnl?${range}`)
  // The member's totals have to be the owner's row for shop 2, with its part of the shared
  // expenses included.
  expect(report.totals).toMatchObject({ revenue: own?.revenue, net_profit: own?.net_profit })
  expect(report.shops).toHaveLength(1)
  expect((await member(`GET /api/expenses?${range}`)).body.total).toBeCloseTo(own?.expenses_total ?? 0)
  expect((await member('GET /api/finance/single-tax')).body.shops).toMatchObject([{ id: 2 }])
  // Foreign shops answer 404 and not 403, so the member does not learn that they exist.
  expect((await member('GET /api/finance/single-tax/ledger.csv?shop_id=1&year=2026')).status).toBe(404)
  const expense = { category: 'rent', amount: 100, date: to, shop_id: 1 }
  expect((await member('POST /api/expenses', expense)).status).toBe(404)
  const { body: foreign } = await owner('POST /api/expenses', expense)
  // The expense is there, as the owner has just made it, so the 404 comes from the permission.
  expect((await member(`DELETE /api/expenses/${foreign.id}`)).status).toBe(404)
  await owner(`DELETE /api/expenses/${foreign.id}`)
})

test('what a buyer has paid in advance is not still to come, although he chose to pay on delivery', async () => {
  const onTheWay = async () => (await owner('GET /api/analytics/buyout')).body.cod
  const { items } = (await owner('GET /api/orders/list?period=all&payment=cod&delivery_status=arrived')).body
  // An order already marked as paid would move nothing, so an unpaid one is looked for.
  const { id, amount_total } = items.find((order: OrderRecord) => order.payment_status !== 'paid')
  const before = await onTheWay()
  await owner(`POST /api/orders/${id}/mark-paid`, { source: 'manual' })
  const after = await onTheWay()
  expect(after.arrived_n).toBe(before.arrived_n - 1)
  // The whole amount moves over to the prepaid side, which may be missing from the answer before
  // the first such order.
  expect(after.prepaid_arrived - (before.prepaid_arrived ?? 0)).toBeCloseTo(amount_total)
})

test('a tax group gives its limit, and the ledger ends with the income', async () => {
  const shop = async () => (await owner('GET /api/finance/single-tax?year=2026')).body.shops[0]
  await owner('PUT /api/finance/single-tax/group', { shop_id: 1, group: 1 })
  const { limit, income, left, months } = await shop()
  expect(limit).toBe(1_444_049)
  expect(left).toBeCloseTo(limit - income)
  expect(sumOf<number>(months, (sum) => sum)).toBe(income)
  const { text } = await owner('GET /api/finance/single-tax/ledger.csv?shop_id=1&year=2026')
  // The ledger's last cell is the running income of the year, written with a decimal comma.
  expect(text.trim().split(';').at(-1)).toBe(String(income).replace('.', ','))
  // A null group takes the limit away again, and with it the percentage and the warning.
  await owner('PUT /api/finance/single-tax/group', { shop_id: 1, group: null })
  expect(await shop()).toMatchObject({ limit: null, pct: null, over: false })
})

test('a tax group holds from its year on, and one that is corrected leaves the years after it', async () => {
  // Without a year the choice holds from 2026 on, as the second check shows.
  const choose = (group: number | null, year?: number) =>
    owner('PUT /api/finance/single-tax/group', { shop_id: 2, group, year })
  const groups = async () => {
    const shops = [2025, 2026, 2027].map(async (year) => owner(`GET /api/finance/single-tax?year=${year}`))
    return (await Promise.all(shops)).map(({ body }) => body.shops[1].group)
  }
  expect(await groups()).toEqual([3, 3, 3])
  await choose(2)
  expect(await groups()).toEqual([3, 2, 2])
  // 2026 has a choice of its own by now, so correcting 2025 does not carry over to it.
  await choose(1, 2025)
  expect(await groups()).toEqual([1, 2, 2])
  // Null is a choice as well: it ends the group from 2027 on and does not fall back to the one
  // before.
  await choose(null, 2027)
  expect(await groups()).toEqual([1, 2, null])
})

test('the cabinets of one ФОП share its income and limit', async () => {
  const order = { marketplace: 'prom', status: 'delivered', lines: [{ name: 'Чашка', price: 300, quantity: 1 }] }
  const [, { edrpou }] = (await owner('GET /api/shops')).body.shops
  // It was entered by itself, with the tax number that the second ФОП has.
  const { id: twin } = (await owner('POST /api/shops', { name: 'Ще один магазин', edrpou })).body.shop
  records.change((open) => {
    // Each shop sells for 300. Shops 1 and 3 make 600 together, and the twin's 300 goes to the
    // second ФОП through the shared tax number, without a third entry in the list.
    for (const shop_id of [1, 3, twin])
      arriveOrder(storeOf(open, DEMO_ACCOUNTS.owner), { ...order, shop_id }, '2020-05-10T10:00:00.000Z')
  })
  expect((await owner('GET /api/finance/single-tax?year=2020')).body.shops).toMatchObject([
    { id: 1, income: 600 },
    { id: 2, income: 300 },
  ])
  await owner(`DELETE /api/shops/${twin}`)
  const { text } = await owner('GET /api/finance/single-tax/ledger.csv?shop_id=1&year=2020')
  // The ledger is asked for by one cabinet and still ends with the income of the whole ФОП.
  expect(text.trim().split(';').at(-1)).toBe('600')
})

test.each([
  ['Пром-оплата', 25],
  ['Накладений платіж', 18],
])(
  'who sells at Prom is paid by it, and who ships by the carrier: «%s» costs what that ФОП pays',
  async (name, cost) => {
    const fees = { cod_novapay_tariff: null, cod_novapay_bank: null, prom_payout: null }
    // Each shop gets a setting for one kind of payment only, so the cost found tells whose
    // settings were used. Prom's payment takes 25 from the 1,000 by those of the selling shop 1,
    // and payment on delivery takes 18 by those of the shipping shop 2.
    await owner('POST /api/shops/1/fee-settings', { ...fees, prom_payout: 'account' })
    await owner('POST /api/shops/2/fee-settings', { ...fees, cod_novapay_tariff: 'standard' })
    const order = { marketplace: 'prom', shop_id: 1, fulfill_shop_id: 2, fulfill_manual: true, status: 'received' }
    const lines = [{ name: 'Чашка', price: 1000, quantity: 1 }]
    const { id } = records.change((open) =>
      arriveOrder(
        storeOf(open, DEMO_ACCOUNTS.owner),
        { ...order, payment_option_name: name, lines },
        clock.now().toISOString(),
      ),
    )
    const { deductions } = (await owner(`GET /api/orders/${id}`)).body.economics
    // The order may have other deductions too, so the cost only has to be among them.
    expect(deductions.map(({ amount }: { amount: number }) => amount)).toContain(cost)
    for (const shop of [1, 2]) await owner(`POST /api/shops/${shop}/fee-settings`, fees)
  },
)

test('simple profit is the price less the cost of goods', async () => {
  // The mode is not switched back, so tests of the owner's full profit belong above this one.
  await owner('POST /api/finance/profit-mode', { simple: true })
  const { revenue = 0, revenue_without_cogs = 0, cogs = 0, profit, net_payout } = await kpiOf(from, to)
  // Commissions and other deductions are left out in this mode, so the payout is all of the
  // revenue.
  expect(net_payout).toBe(revenue)
  // Sales without a known cost are taken out, or their whole price would pass for profit.
  expect(profit).toBeCloseTo(revenue - revenue_without_cogs - cogs)
})

test('a seller who has entered no cost sees no profit', async () => {
  const order = {
    marketplace: 'prom',
    shop_id: 1,
    status: 'delivered',
    lines: [{ name: 'Чашка', price: 300, quantity: 1 }],
  }
  // The order goes to another account, one in which no cost has been entered.
  records.change((open) => arriveOrder(storeOf(open, DEMO_ACCOUNTS.new), order, clock.now().toISOString()))
  const seller = askAs('new')
  // The revenue is known, but a profit of 300 or 0 would both be wrong, so it has to be null.
  expect((await seller('GET /api/kpi')).body).toMatchObject({ revenue: 300, profit: null, net_profit: null })
  expect((await seller('GET /api/sales/daily')).body.at(-1)).toMatchObject({ revenue: 300, profit: null })
  const { rows, totals } = (await seller(`GET /api/finance/pnl?from=${from}&to=${to}`)).body
  for (const figures of [rows[0], totals])
    expect(figures).toMatchObject({ revenue: 300, gross_profit: null, net_profit: null, margin_pct: null })
  // Goods whose profit is unknown are left out of the ranking and not put at its end.
  expect((await seller('GET /api/products/top?metric=profit')).body).toEqual([])
})
