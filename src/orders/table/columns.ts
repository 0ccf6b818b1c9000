import { isFieldHidden } from '@/core/rights'
import type { OrderRecord } from '../order'

interface ColumnText {
  /** In the chooser and under the pointer while it is dragged. */
  readonly title: string
  readonly header: string
  /** The column without a width takes what is left. */
  readonly width?: number
  /** The row's field by which a click on the header sorts. */
  readonly sortBy?: string
  readonly align?: 'left' | 'right'
  readonly hint?: string
}

/** In their default order. */
const COLUMNS = {
  mkt: { title: 'Площадка', header: 'Площадка', width: 92, sortBy: 'marketplace' },
  items: { title: 'Фото товарів', header: 'Товари', width: 58 },
  names: { title: 'Назви товарів', header: 'Назви товарів', width: 230, align: 'left' },
  client: { title: 'Клієнт', header: 'Клієнт · телефон', width: 172, sortBy: 'client_first_name', align: 'left' },
  amount: { title: 'Сума', header: 'Сума', width: 104, sortBy: 'amount_total', align: 'right' },
  commission: { title: 'Комісія', header: 'Комісія', width: 84, sortBy: 'commission_total', align: 'right' },
  profit: { title: 'Прибуток', header: 'Прибуток', width: 100, sortBy: 'net_profit', align: 'right' },
  payment: { title: 'Оплата', header: 'Оплата', width: 100, sortBy: 'payment_option_name' },
  delivery: { title: 'Доставка', header: 'Доставка', width: 120 },
  status: { title: 'Статус', header: 'Статус', width: 132, sortBy: 'status' },
  crm: { title: 'Мій', header: 'Мій', width: 112 },
  packed: {
    title: 'Запаковано',
    header: 'Упак.',
    width: 84,
    hint: 'Позначка складу: замовлення запаковане. Ставиться вручну кліком, сканером або галочкою комірника в посиланні',
  },
  ttn: { title: 'ТТН', header: 'ТТН' },
  messengers: { title: 'Месенджери', header: 'Месенджери', width: 144 },
  print: {
    title: 'Друк',
    header: 'Друк',
    width: 40,
    hint: 'Друк однієї ТТН. Кілька — галочками зліва → «Друк ТТН» у панелі знизу',
  },
  date: { title: 'Дата', header: 'Дата', width: 84, sortBy: 'date_created', align: 'left' },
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
const TABLE_LEAST_WIDTH = 1180

/** Commission and profit: only where the service knows them, and only for those who may see them. */
function mayShow(key: ColumnKey, marketplace: string): boolean {
  if (key !== 'commission' && key !== 'profit') return true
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

/** The table's least width in pixels, and its columns for a CSS grid. */
export function tableLayout(columns: readonly ColumnKey[]): { least: number; grid: string } {
  const fixed = [CHECK_COLUMN_WIDTH, ORDER_NO_COLUMN_WIDTH]
  const widths = columns.map((key) => COLUMN[key].width)
  const sum = [...fixed, ...widths].reduce<number>((total, width) => total + (width ?? 0), TTN_LEAST_WIDTH)
  const tracks = widths.map((width) => (width ? `${width}px` : `minmax(${TTN_LEAST_WIDTH}px, 1fr)`))
  return {
    least: Math.max(TABLE_LEAST_WIDTH, sum),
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
  commission: number
  profit: number
  paid: number
  awaited: number
}
/** Sums of one page. Cancelled orders neither bring money nor wait for it. */
export function pageTotals(rows: readonly OrderRecord[]): PageTotals {
  const totals = { amount: 0, commission: 0, profit: 0, paid: 0, awaited: 0 }
  for (const row of rows) {
    const amount = Number(row.amount_total) || 0
    totals.amount += amount
    totals.commission += Number(row.commission_total) || 0
    totals.profit += Number(row.net_profit) || 0
    if (row.is_canceled) continue
    if (row.payment_status === 'paid') totals.paid += amount
    if (row.payment_status === 'unpaid') totals.awaited += amount
  }
  return totals
}
