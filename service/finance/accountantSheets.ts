import { dotted } from '@/core/format'
import { rounded } from '../core/money'
import type { Sheet } from '../core/tables'
import { shopNameOf } from '../stock/cardFacts'
import { lineSum } from '../stock/goodsAccount'
import { channelName, pnlReport } from './pnl'
import { type DayRange, isInRange, permittedLines, type ReportCall } from './reportScope'
import type { SoldLine } from './soldLines'
import { deductedFrom, profitOf } from './sums'

const money = (title: string) => ({ title, width: Math.max(14, title.length + 2), format: '#,##0.00' })
const wide = (title: string, width = 30) => ({ title, width })
/** As true dates: words would sort the 1st of January before the 31st of December. */
const DATE = { title: 'Дата' }
const GOODS = [wide('Артикул', 16), wide('Товар', 48), { title: 'Кількість' }]

const supplierName = ({ store }: ReportCall, id: number) => store.supplier.get(id)?.name

function totalsSheet(call: ReportCall, range: DayRange): Sheet {
  const { rows, totals } = pnlReport(call, range, 'fop')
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

const salesSheet = (call: ReportCall, range: DayRange): Sheet => ({
  name: 'Продажі',
  columns: [
    DATE,
    wide('Замовлення', 16),
    wide('ФОП'),
    wide('Майданчик', 18),
    ...GOODS,
    ...['Сума', 'Комісії та утримання', 'Собівартість', 'Валовий прибуток'].map(money),
    wide('Примітка', 30),
  ],
  rows: permittedLines(call, range).map((line) => [
    new Date(line.day),
    line.order.order_id,
    shopNameOf(call.store, line),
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

const receiptsSheet = (call: ReportCall, range: DayRange): Sheet => ({
  name: 'Прихід товару',
  columns: [
    DATE,
    wide('Постачальник'),
    wide('Накладна', 16),
    ...GOODS,
    { title: 'Повернено' },
    ...['Ціна', 'Доставка', 'Сума'].map(money),
  ],
  rows: call.store.supplierReceipt
    .all()
    .filter(({ status, doc_date }) => status === 'posted' && isInRange(doc_date, range))
    .sort((one, other) => one.doc_date.localeCompare(other.doc_date))
    .flatMap(({ doc_date, doc_no, supplier_id, lines }) =>
      lines.map((line) => [
        new Date(doc_date),
        supplierName(call, supplier_id),
        doc_no,
        line.sku,
        line.name,
        line.qty,
        line.returned ?? null,
        line.price,
        line.delivery,
        rounded(lineSum(line) + line.delivery),
      ]),
    ),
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
