import { pluralUk } from '@/core/format'
import type { SetupHint } from '@/core/hints'
import { shownSku } from '@/stock/stock'
import { kyivDay } from '../core/days'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import { groupBy } from '../finance/sums'
import { activeBatches } from './batchFacts'
import { isBehind, isOnOrder, isOwnCard, withListed } from './cardFacts'
import { isStockShared } from './places'
import { expiryOf, priceListOf } from './rowViews'
import { rowNow, type StockFacts, visibleRows } from './stockFacts'

const MOST_NAMED = 3
const MOST_TO_BUY = 40

/** A scanner, a supplier's receipt or a file brings goods without telling how long they keep. */
const lacksDate = ({ track_expiry, batches }: StockFacts) =>
  track_expiry === true && activeBatches(batches).some(({ expires_at }) => expires_at === null)

function named(rows: readonly StockFacts[]): string {
  const others = rows.length - MOST_NAMED
  const first = rows.slice(0, MOST_NAMED).map(({ id }) => shownSku(id))
  return `${first.join(', ')}${others > 0 ? ` та ще ${others}` : ''}`
}
/** What buyers have ordered, and is neither here nor on its way. */
function piecesToBuy(store: Store, row: StockFacts): number {
  const owed = -Math.min(0, row.qty ?? 0)
  const coming = owed > 0 ? store.incoming.all().filter(({ sku }) => rowNow(store, sku)?.id === row.id) : []
  return owed - sumOf(coming, ({ qty_ordered, qty_received }) => qty_ordered - qty_received)
}
/** What the seller takes along to each of his suppliers. */
function shoppingList(store: Store, rows: readonly StockFacts[]): string {
  const bySupplier = groupBy(rows.slice(0, MOST_TO_BUY), (row) => priceListOf(store, row)?.name)
  const lists = [...bySupplier].map(([name, own]) => {
    const pieces = own.map((row) => `${shownSku(row.id)} × ${piecesToBuy(store, row)}`).join(', ')
    return name ? `«${name}» ${pieces}` : pieces
  })
  const others = rows.length - MOST_TO_BUY
  return `${lists.join('; ')}${others > 0 ? ` та ще ${others}` : ''}`
}
const goods = (count: number) => `${count} ${pluralUk(count, 'товар', 'товари', 'товарів')}`

/** What needs the seller's hand in the stock, the most urgent first. */
export function stockHints(store: Store, now: Date): SetupHint[] {
  const rows = visibleRows(store)
  const today = kyivDay(now)
  const hasBehind = ({ id, qty }: StockFacts) =>
    qty !== null && store.listing.where('sku', id).some((card) => !isOwnCard(card) && isBehind(store, card, qty))
  const gone = rows.filter((row) => (withListed(row, row.qty) ?? 1) <= 0)
  // What is brought only once somebody has ordered it is always sold before it is there.
  const oversold = gone.filter((row) => row.qty !== 0 && !isOnOrder(store, row)).length
  const expired = rows.filter((row) => expiryOf(row, today).expired_qty > 0).length
  const undated = rows.filter(lacksDate)
  // They are on sale since the supplier has more: nothing else tells that somebody has to buy them.
  const toBuy = rows.filter((row) => row.listed_qty && piecesToBuy(store, row) > 0)
  const behind = isStockShared(store) ? rows.filter(hasBehind).length : 0
  const hints: (Omit<SetupHint, 'section' | 'dismissable'> | false)[] = [
    oversold > 0 && {
      id: 'stock_oversold',
      severity: 'critical',
      // The button opens all that is gone, so that is the count.
      title: `Немає в наявності: ${goods(gone.length)}`,
      description: `${oversold} з них продано більше, ніж є: докупіть або попередьте покупців`,
      cta_label: 'Показати',
      cta_action: 'filter:stock:out_of_stock',
    },
    toBuy.length > 0 && {
      id: 'stock_to_buy',
      severity: 'warning',
      title: `Чекає постачання: ${shoppingList(store, toBuy)}`,
      description: 'покупці вже замовили: купіть у постачальника',
    },
    expired > 0 && {
      id: 'stock_expired',
      severity: 'warning',
      title: `Є прострочені партії: ${goods(expired)}`,
      description: 'спишіть або поверніть постачальнику',
      cta_label: 'Показати',
      cta_action: 'filter:stock:expired',
    },
    behind > 0 && {
      id: 'stock_cards_behind',
      severity: 'warning',
      title: `На картках інша кількість, ніж на складі: ${goods(behind)}`,
      description: 'вирівняйте через «Перевірити синхронізацію» в меню',
    },
    undated.length > 0 && {
      id: 'stock_undated',
      severity: 'warning',
      title: `Без терміну придатності: ${named(undated)}`,
      description: 'вкажіть дату: кнопка «+» біля товару → партії',
    },
  ]
  return hints.flatMap((hint) => (hint ? [{ ...hint, section: 'stock', dismissable: true }] : []))
}
