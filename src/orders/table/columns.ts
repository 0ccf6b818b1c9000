import { sumDecimals } from '@/core/numbers'
import { isFieldHidden } from '@/core/rights'
import { isSentBack } from '@/core/vocab/delivery'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { moneyOf } from '@/waybills/cashOnDelivery'
import { isSentBackByBuyer, type OrderRecord } from '../order'
import { owes } from '../owes'

interface ColumnText {
  /** In the chooser and under the pointer while it is dragged. */
  readonly title: string
  readonly header: string
  /** The column without a width takes what is left. */
  readonly width?: number
  /** What its content needs: so narrow it gets before the table scrolls sideways. */
  readonly tight?: number
  /** The row's field by which a click on the header sorts. */
  readonly sortBy?: string
  readonly align?: 'left' | 'right'
  readonly hint?: string
}

/** In their default order. */
const COLUMNS = {
  mkt: { title: 'Площадка', header: 'Площадка', width: 92, tight: 76, sortBy: 'marketplace' },
  items: { title: 'Фото товарів', header: 'Товари', width: 58, tight: 50 },
  names: { title: 'Назви товарів', header: 'Назви товарів', width: 230, tight: 160, align: 'left' },
  client: {
    title: 'Клієнт',
    header: 'Клієнт · телефон',
    width: 172,
    tight: 138,
    sortBy: 'client_first_name',
    align: 'left',
  },
  amount: { title: 'Сума', header: 'Сума', width: 104, tight: 78, sortBy: 'amount_total', align: 'right' },
  commission: { title: 'Комісія', header: 'Комісія', width: 84, tight: 64, sortBy: 'commission_total', align: 'right' },
  profit: { title: 'Прибуток', header: 'Прибуток', width: 100, tight: 72, sortBy: 'net_profit', align: 'right' },
  payment: { title: 'Оплата', header: 'Оплата', width: 100, tight: 88, sortBy: 'payment_option_name' },
  delivery: { title: 'Доставка', header: 'Доставка', width: 120, tight: 96 },
  status: { title: 'Статус', header: 'Статус', width: 132, tight: 98, sortBy: 'status' },
  crm: { title: 'Мій', header: 'Мій', width: 112, tight: 80 },
  packed: {
    title: 'Запаковано',
    header: 'Упак.',
    width: 84,
    tight: 38,
    hint: 'Позначка складу: замовлення запаковане. Ставиться вручну кліком, сканером або галочкою комірника в посиланні',
  },
  ttn: { title: 'ТТН', header: 'ТТН' },
  messengers: { title: 'Месенджери', header: 'Месенджери', width: 144, tight: 128 },
  print: {
    title: 'Друк',
    header: 'Друк',
    width: 40,
    tight: 32,
    hint: 'Друк однієї ТТН. Кілька — галочками зліва → «Друк ТТН» у панелі знизу',
  },
  date: { title: 'Дата', header: 'Дата', width: 84, tight: 60, sortBy: 'date_created', align: 'left' },
} as const satisfies Record<string, ColumnText>

export type ColumnKey = keyof typeof COLUMNS
export const COLUMN: Readonly<Record<ColumnKey, ColumnText>> = COLUMNS
export const ORDER_COLUMNS = Object.keys(COLUMNS) as ColumnKey[]
export const isColumn = (key: unknown): key is ColumnKey => typeof key === 'string' && Object.hasOwn(COLUMNS, key)

const ALWAYS_SHOWN_COLUMNS: readonly ColumnKey[] = ['client', 'amount', 'status', 'crm', 'ttn', 'date']
const MONEY_COLUMNS: readonly ColumnKey[] = ['amount', 'commission', 'profit']

const CHECK_COLUMN_WIDTH = 34
const ORDER_NO_COLUMN_WIDTH = 100
const TTN_LEAST_WIDTH = 190
const TTN_TIGHT_WIDTH = 124
const TABLE_LEAST_WIDTH = 1180
const KOPECKS_WIDTH = 20
/** Of a ФОП that is called by its full name. */
const FULL_NAME_WIDTH = 140

const isShareOfSum = (key: ColumnKey) => key === 'commission' || key === 'profit'
/** Commission and profit: only where the service knows them, and only for those who may see them. */
function mayShow(key: ColumnKey, marketplace: string): boolean {
  if (!isShareOfSum(key)) return true
  return ['all', 'prom', 'rozetka'].includes(marketplace) && !isFieldHidden(key)
}

export function visibleColumns(
  order: readonly ColumnKey[],
  hidden: ReadonlySet<ColumnKey>,
  marketplace: string,
  rows: readonly OrderRecord[],
): ColumnKey[] {
  return order.filter((key) => {
    if (key === 'crm') return rows.some((row) => row.crm_status_id)
    return ALWAYS_SHOWN_COLUMNS.includes(key) || (!hidden.has(key) && mayShow(key, marketplace))
  })
}
export const chooserColumns = (order: readonly ColumnKey[], marketplace: string): ColumnKey[] =>
  order.filter((key) => !ALWAYS_SHOWN_COLUMNS.includes(key) && mayShow(key, marketplace))

/** In a wide window, which draws its page at 90 %. */
const SIDEBAR_AND_MARGINS = 261
/** The least window whose table has room for full names. */
export const roomyWindow = (columns: readonly ColumnKey[]) =>
  SIDEBAR_AND_MARGINS + 0.9 * (tableLayout(columns).least + FULL_NAME_WIDTH - COLUMNS.mkt.width)

/** The least window in which the table needn't scroll sideways. */
export const fittingWindow = (columns: readonly ColumnKey[]) => SIDEBAR_AND_MARGINS + 0.9 * tableLayout(columns).tight

interface TableLayout {
  /** In pixels: where every column has its own width, and where none has more than it needs. */
  least: number
  tight: number
  /** The columns for a CSS grid. */
  grid: string
}
export function tableLayout(columns: readonly ColumnKey[], isRoomy = false): TableLayout {
  const fixed = [CHECK_COLUMN_WIDTH, ORDER_NO_COLUMN_WIDTH]
  const widths = columns.map((key) => (isRoomy && key === 'mkt' ? FULL_NAME_WIDTH : COLUMN[key].width))
  const kopecks = sumDecimals() && KOPECKS_WIDTH
  // Amounts are mostly whole.
  const needs = columns.map((key) => COLUMN[key].tight && COLUMN[key].tight + (isShareOfSum(key) ? kopecks : 0))
  const sumOf = (parts: readonly (number | undefined)[], ttn: number) =>
    [...fixed, ...parts].reduce<number>((total, width) => total + (width ?? 0), ttn)
  const tracks = columns.map((_, place) =>
    widths[place] ? `minmax(${needs[place]}px, ${widths[place]}px)` : `minmax(${TTN_TIGHT_WIDTH}px, 1fr)`,
  )
  return {
    least: Math.max(TABLE_LEAST_WIDTH, sumOf(widths, TTN_LEAST_WIDTH)),
    tight: sumOf(needs, TTN_TIGHT_WIDTH),
    grid: [...fixed.map((width) => `${width}px`), ...tracks].join(' '),
  }
}

/** A footer cell under one money column, or under a run of other columns. */
interface FooterSegment {
  readonly money?: ColumnKey
  readonly span: number
  readonly hasTtn: boolean
}
export function footerSegments(columns: readonly ColumnKey[]): FooterSegment[] {
  const segments: FooterSegment[] = [{ span: 2, hasTtn: false }]
  for (const key of columns) {
    const last = segments.at(-1)
    if (MONEY_COLUMNS.includes(key)) segments.push({ money: key, span: 1, hasTtn: false })
    else if (!last || last.money) segments.push({ span: 1, hasTtn: key === 'ttn' })
    else segments[segments.length - 1] = { span: last.span + 1, hasTtn: last.hasTtn || key === 'ttn' }
  }
  return segments
}

interface PageTotals {
  amount: number
  /** None where no row tells it: it may just have been hidden from this person. */
  commission: number | undefined
  profit: number | undefined
  paid: number
  awaited: number
}
/** Sums of one page. Money for goods that came back is given back, and cash on delivery is the carrier's to collect. */
export function pageTotals(rows: readonly OrderRecord[]): PageTotals {
  const toldSum = (field: 'commission_total' | 'net_profit') => {
    const told = rows.flatMap((row) => row[field] ?? [])
    return told.length > 0 ? told.reduce((sum, one) => sum + (Number(one) || 0), 0) : undefined
  }
  const sales = rows.filter(
    (row) => !row.is_canceled && !isSentBackByBuyer(row) && !isSentBack(row.delivery_status?.category),
  )
  const totals = { amount: 0, paid: 0, awaited: 0 }
  for (const row of rows) {
    const amount = Number(row.amount_total) || 0
    const { isDue, sum } = owes(row)
    totals.amount += amount
    const isKept = !row.is_canceled && !isSentBackByBuyer(row)
    if (isKept && !isCashOnDelivery(row.payment_option_name)) totals.paid += moneyOf(row).paid
    if (isDue) totals.awaited += sum
  }
  // What refused parcels have cost is always known: without the profit of any sale it would pass for the page's.
  const isProfitKnown = sales.length === 0 || sales.some(({ net_profit }) => net_profit != null)
  const profit = isProfitKnown ? toldSum('net_profit') : undefined
  return { ...totals, commission: toldSum('commission_total'), profit }
}
