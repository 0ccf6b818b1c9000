import { dotted } from '@/core/format'
import { ownSku } from '@/stock/stock'
import { kyivDay } from '../core/days'
import { rounded } from '../core/money'
import type { Sheet } from '../core/tables'
import { shopNameOf } from '../stock/cardFacts'
import { lineSum } from '../stock/goodsAccount'
import { expenseShares } from './expenseFacts'
import { shownPayers } from './payers'
import { channelName, figuresOf } from './pnl'
import { type DayRange, isInRange, type ReportCall } from './reportScope'
import { type SoldLine, soldLines } from './soldLines'
import { deductedFrom, groupBy, profitOf } from './sums'

const money = (title: string) => ({ title, width: Math.max(14, title.length + 2), format: '#,##0.00' })
const wide = (title: string, width = 30) => ({ title, width })
/** As true dates: words would sort the 1st of January before the 31st of December. */
const DATE = { title: 'Дата' }
const GOODS = [wide('Артикул', 16), wide('Товар', 48), { title: 'Кількість' }]

const supplierName = ({ store }: ReportCall, id: number) => store.supplier.get(id)?.name

/** As for the tax: all days count, and a sale is the income of the ФОП that fulfils it. */
const linesIn = ({ store }: ReportCall, range: DayRange) => soldLines(store).filter(({ day }) => isInRange(day, range))

function totalsSheet(call: ReportCall, range: DayRange): Sheet {
  const { store } = call
  const payers = shownPayers(call)
  const sold = linesIn(call, range).map((line) => ({ ...line, shop_id: line.fulfilling_shop_id }))
  const isShown = ({ shop_id }: { shop_id: number | null }) => shop_id === null || payers.has(shop_id)
  const lines = sold.filter(isShown)
  const shares = expenseShares(call, range, sold).filter(isShown)
  const payerOf = ({ shop_id }: { shop_id: number | null }) => payers.get(shop_id ?? 0)
  const [linesOf, sharesOf] = [groupBy(lines, payerOf), groupBy(shares, payerOf)]
  const rows = [...new Set([...linesOf.keys(), ...sharesOf.keys()])]
    .map((payer) => ({
      label: payer?.name ?? 'Спільні витрати',
      ...figuresOf(store, linesOf.get(payer) ?? [], sharesOf.get(payer) ?? []),
    }))
    .sort((one, other) => other.revenue - one.revenue)
  const totals = figuresOf(store, lines, shares)
  const sums = ['Оборот', 'Комісії та утримання', 'Собівартість', 'Валовий прибуток', 'Витрати', 'Чистий прибуток']
  return {
    name: 'Підсумки по ФОПах',
    columns: [wide('ФОП'), { title: 'Замовлень' }, ...sums.map(money)],
    rows: [...rows, { ...totals, label: 'Разом' }].map((row) => [
      row.label,
      row.orders,
      row.revenue,
      row.deductions,
      row.cogs,
      row.gross_profit,
      row.expenses_total,
      row.net_profit,
    ]),
  }
}

const noteOn = ({ is_refusal, cogs, lacks_fee }: SoldLine) =>
  is_refusal ? 'відмова від посилки' : dotted(cogs === null && 'без собівартості', lacks_fee && 'без комісії') || null

const salesSheet = (call: ReportCall, range: DayRange, payers = shownPayers(call)): Sheet => ({
  name: 'Продажі',
  columns: [
    DATE,
    wide('Замовлення', 16),
    wide('ФОП'),
    wide('Чек і дохід ФОПа'),
    wide('Майданчик', 18),
    ...GOODS,
    ...['Сума', 'Комісії та утримання', 'Собівартість', 'Валовий прибуток'].map(money),
    wide('Примітка', 30),
  ],
  rows: linesIn(call, range)
    .filter(({ fulfilling_shop_id }) => payers.has(fulfilling_shop_id))
    .map((line) => [
      new Date(line.day),
      line.order.order_id,
      shopNameOf(call.store, line),
      payers.get(line.fulfilling_shop_id)?.name,
      channelName(line.marketplace),
      line.sku,
      line.name,
      line.quantity,
      line.revenue,
      deductedFrom(line),
      line.cogs,
      profitOf(line),
      noteOn(line),
    ]),
})

interface Arrived {
  day: string
  from: string | null | undefined
  document: string | null
  sku: string
  name: string
  qty: number
  returned?: number
  price: number | null
  delivery: number | null
  sum: number | null
}

/** What a supplier's receipt has brought. */
const byReceipt = (call: ReportCall): Arrived[] =>
  call.store.supplierReceipt
    .where('status', 'posted')
    .flatMap(({ doc_date: day, doc_no: document, supplier_id, lines }) =>
      lines.map((line) => ({
        ...line,
        day,
        document,
        from: supplierName(call, supplier_id),
        sum: rounded(lineSum(line) + line.delivery),
      })),
    )

/** What was taken in without one: by the scanner, as a new batch, by a file, from the way, or from the own production. */
const byBatch = ({ store }: ReportCall): Arrived[] =>
  store.stock.all().flatMap(({ id: sku, name, batches }) =>
    batches
      .filter(({ receipt_id, was_there }) => !receipt_id && !was_there)
      .map(({ purchased_at, notes: from, qty_total: qty, unit_cost: price }) => {
        const sum = price === null ? null : rounded(qty * price)
        return { day: kyivDay(purchased_at), from, document: null, sku, name, qty, price, delivery: null, sum }
      }),
  )

const ofMaterials = ({ store }: ReportCall): Arrived[] =>
  store.rawArrival.all().map(({ po_id, price, delivery, qty, ...arrival }) => ({
    ...arrival,
    from: store.rawPurchase.get(po_id)?.supplier_name,
    document: `Сировина, закупка #${po_id}`,
    qty,
    price,
    delivery,
    sum: rounded(qty * price + delivery),
  }))

const receiptsSheet = (call: ReportCall, range: DayRange): Sheet => ({
  name: 'Прихід товару',
  columns: [
    DATE,
    wide('Постачальник або примітка'),
    wide('Накладна', 26),
    ...GOODS,
    { title: 'Повернено' },
    ...['Ціна', 'Доставка', 'Сума'].map(money),
  ],
  rows: [...byReceipt(call), ...byBatch(call), ...ofMaterials(call)]
    .filter(({ day }) => isInRange(day, range))
    .sort((one, other) => one.day.localeCompare(other.day))
    .map(({ day, from, document, sku, name, qty, returned = null, price, delivery, sum }) => [
      new Date(day),
      from,
      document,
      ownSku(sku),
      name,
      qty,
      returned,
      price,
      delivery,
      sum,
    ]),
})

/** Those for raw materials are booked in the production. */
function paymentsOf(call: ReportCall) {
  const { supplierPayment, rawPayment, rawSupplier, rawPurchase } = call.store
  const forGoods = supplierPayment.all().map((one) => ({ ...one, supplier: supplierName(call, one.supplier_id) }))
  const forMaterials = rawPayment.all().map(({ supplier_id, po_id, ...payment }) => ({
    ...payment,
    supplier: rawSupplier.get(supplier_id ?? 0)?.name ?? rawPurchase.get(po_id ?? 0)?.supplier_name,
    note: po_id === null ? 'Сировина' : `Сировина, закупка #${po_id}`,
  }))
  return [...forGoods, ...forMaterials]
}

const paymentsSheet = (call: ReportCall, range: DayRange): Sheet => ({
  name: 'Оплати постачальникам',
  columns: [DATE, wide('Постачальник'), money('Сума'), wide('Примітка', 40)],
  rows: paymentsOf(call)
    .filter(({ paid_at }) => isInRange(paid_at.slice(0, 10), range))
    .sort((one, other) => one.paid_at.localeCompare(other.paid_at))
    .map(({ paid_at, supplier, amount, note }) => [new Date(paid_at), supplier, amount, note]),
})

export const accountantSheets = (call: ReportCall, range: DayRange): Sheet[] =>
  [totalsSheet, salesSheet, receiptsSheet, paymentsSheet].map((sheetOf) => sheetOf(call, range))
