import { formatUah } from '@/core/format'
import { isoToDmy } from '@/core/time'
import { type SingleTaxReport, type SingleTaxShop, TAX_GROUPS, type TaxGroup } from '@/finance/singleTax'
import { file } from '../core/answers'
import { csv } from '../core/csv'
import { kyivDay } from '../core/days'
import { field } from '../core/fields'
import { rounded, sumOf } from '../core/money'
import { type RouteCall, route } from '../core/route'
import { paidByLinkAlone } from '../payments/payLinkFacts'
import { askedShop, permittedShops, type ShopFacts } from '../shops/shopFacts'
import { payerOf, shownPayers } from './payers'
import { type SoldLine, soldLines } from './soldLines'
import { groupBy, sumLines } from './sums'

/** By the ФОП's id. A group holds from the year for which it was chosen, and the first one for those before it, too. */
interface TaxGroupFacts {
  id: number
  /** From before years were told apart. */
  group?: TaxGroup
  since?: Readonly<Record<number, TaxGroup | null>>
}
declare module '../core/facts' {
  interface Facts {
    taxGroup: TaxGroupFacts
  }
}

function groupIn({ group, since = {} }: Omit<TaxGroupFacts, 'id'>, year: number): TaxGroup | null {
  const years = Object.keys(since).map(Number)
  const chosen = years.findLast((one) => one <= year) ?? (group ? undefined : years[0])
  return (chosen === undefined ? group : since[chosen]) ?? null
}

/** On 1 January; another year has the nearest one known. */
const MIN_WAGES = [
  { since: 2026, wage: 8_647 },
  { since: 2025, wage: 8_000 },
  { since: 2024, wage: 7_100 },
  { since: 2023, wage: 6_700 },
] as const
const minWage = (year: number) => MIN_WAGES.find(({ since }) => year >= since) ?? MIN_WAGES[3]
const limitsOf = (wage: number): Record<TaxGroup, number> => ({ 1: 167 * wage, 2: 834 * wage, 3: 1_167 * wage })

const NOTE =
  'Дохід — повна сума продажів за датою замовлення, без вирахування комісій, за ФОПом, який виконує замовлення. Це орієнтир: для декларації звірте з випискою банку.'

const yearOf = (day: string) => Number(day.slice(0, 4))

type Call = Pick<RouteCall, 'store' | 'user'>

/** What buyers have paid on invoices and links that no order stands behind: no report has it. */
function paidWithoutOrder(call: Call, year: number): number {
  const payers = shownPayers(call)
  const paid = [
    ...call.store.invoice.where('order', null).map((invoice) => ({ ...invoice, at: invoice.paid_at })),
    ...paidByLinkAlone(call.store),
  ]
  return sumOf(
    paid.filter(({ at, shop_id }) => at && yearOf(kyivDay(at)) === year && payers.has(shop_id)),
    ({ amount }) => amount,
  )
}
function noteOf(call: Call, year: number): string {
  const apart = paidWithoutOrder(call, year)
  return [
    NOTE,
    call.store.dropperOrder.all().length > 0 && 'Продажів через дроперів тут немає.',
    apart > 0 && `Оплачених рахунків без замовлення тут немає: за рік ${formatUah(apart, { digits: 'exact' })}.`,
  ]
    .filter(Boolean)
    .join(' ')
}

/** The tax knows nothing of the day from which the owner's reports begin. */
function incomeLines(call: Call, shop: ShopFacts, year: number) {
  const payers = shownPayers(call)
  const payer = payers.get(shop.id)
  return soldLines(call.store).filter(
    (line) => payers.get(line.fulfilling_shop_id) === payer && !line.is_refusal && yearOf(line.day) === year,
  )
}
const incomeOf = (lines: readonly SoldLine[] = []) => sumOf(lines, ({ revenue }) => revenue)

function taxOf(call: Call, shop: ShopFacts, year: number): SingleTaxShop {
  const { id, name } = shop
  const lines = incomeLines(call, shop, year)
  const byMonth = groupBy(lines, ({ day }) => Number(day.slice(5, 7)))
  const income = incomeOf(lines)
  const group = groupIn(call.store.taxGroup.get(payerOf(call, shop).id) ?? {}, year)
  const limit = group && limitsOf(minWage(year).wage)[group]
  return {
    id,
    name,
    group,
    income,
    limit,
    pct: limit && rounded((income / limit) * 100),
    left: limit && rounded(limit - income),
    over: limit !== null && income > limit,
    months: Array.from({ length: 12 }, (_, month) => incomeOf(byMonth.get(month + 1))),
  }
}

function ledgerOf(lines: readonly SoldLine[]): string {
  const rowOf = (title: string, own: readonly SoldLine[]) => {
    const { orders, revenue } = sumLines(own)
    return { 'Дата замовлення': title, Замовлень: orders, 'Дохід, грн': revenue }
  }
  const days = [...groupBy(lines, ({ day }) => day)].map(([day, own]) => rowOf(isoToDmy(day), own))
  return csv([...days, rowOf('Разом', lines)])
}

const YEAR = field.whole(2_000, 2_100)
const GROUP = {
  shop_id: field.id(),
  group: field.maybe(field.whole(1, 3, 'Група має бути 1, 2 або 3')),
  year: YEAR.optional(),
}

export default [
  route(
    'GET /api/finance/single-tax',
    { right: 'finance', query: { year: YEAR.optional() } },
    (call): SingleTaxReport => {
      const { store, query, now } = call
      const thisYear = yearOf(kyivDay(now))
      const { year = thisYear } = query
      const shops = permittedShops(call)
      const sold = soldLines(store).filter((line) => shops.some(({ id }) => id === line.fulfilling_shop_id))
      const years = new Set([thisYear, ...sold.map(({ day }) => yearOf(day))])
      return {
        year,
        years: [...years].sort((one, other) => other - one),
        shops: [...new Set(shownPayers(call).values())].map((shop) => taxOf(call, shop, year)),
        limits: limitsOf(minWage(year).wage),
        min_wage: minWage(year).wage,
        min_wage_year: minWage(year).since,
        note: noteOf(call, year),
      }
    },
  ),

  route('PUT /api/finance/single-tax/group', { right: 'finance', body: GROUP }, (call) => {
    const { store, body, now } = call
    const { id } = payerOf(call, askedShop(call, body.shop_id))
    const known = store.taxGroup.get(id) ?? { id }
    const thisYear = yearOf(kyivDay(now))
    const { year = thisYear } = body
    // Whoever corrects a past year leaves those after it as they are.
    const next = year < thisYear && groupIn(known, year + 1)
    const group = TAX_GROUPS.find((one) => one === body.group) ?? null
    store.taxGroup.put({ ...known, since: { ...known.since, ...(next && { [year + 1]: next }), [year]: group } })
  }),

  route(
    'GET /api/finance/single-tax/ledger.csv',
    { right: 'finance', query: { shop_id: field.id(), year: YEAR } },
    (call) => {
      const shop = askedShop(call, call.query.shop_id)
      const { year } = call.query
      const bytes = ledgerOf(incomeLines(call, shop, year))
      return file({ name: `oblik-dohodiv ${shop.name} ${year}.csv`, type: 'text/csv; charset=utf-8', bytes })
    },
  ),
]
