/*
 * Lists goods sold without a purchase cost in a range of dates, each as a button that leads to the
 * stock page to fill the cost in. The read starts when the list is mounted, and its waiting,
 * failed and empty states each have their own text.
 */
import { decimalComma, formatUah } from '@/core/format'
import { handOff } from '@/core/handoff'
import { canSeePage } from '@/core/rights'
import { useNoCogs } from '../financeData'
import type { DateRange } from '../financePeriods'
import { marketplaceLabel } from '../marketplaces'
import type { NoCogsItem } from '../pnl'
import { FeedFailure } from './FeedFailure'

const placeName = (code: string) => (code === 'own' ? 'Мій магазин' : marketplaceLabel(code))

function aboutText({ sku, marketplaces, qty, orders }: NoCogsItem) {
  const article = sku ? `Артикул ${sku}` : 'Без артикула'
  return `${article} · ${marketplaces.map(placeName).join(', ')} · ${decimalComma(qty)} шт у ${orders} замовл.`
}

/**
 * Goods without an article are searched for by name. The query is handed over along with the
 * change of the hash that opens the stock page.
 */
const findInStock = ({ sku, name }: NoCogsItem) =>
  handOff('stock-search', { q: sku || name }, () => location.assign('#stock'))

export function NoCogsList({ range }: { range: DateRange }) {
  const read = useNoCogs(range)
  const items = read.data?.items
  // Items are looked at before the error, so a list that is at hand is shown even when the feed
  // also reports a failure.
  if (!items) return read.error ? <FeedFailure feed={read} /> : <p className="fin-note">Шукаю товари…</p>
  if (items.length === 0)
    return <p className="fin-note">Таких товарів не знайдено — можливо, собівартість уже вказали.</p>
  return (
    <div className="kx-card fin-rows">
      {items.map((item) => (
        <button
          key={item.sku || item.name}
          type="button"
          title="Відкрити на Складі — там вказати собівартість"
          disabled={!canSeePage('stock')}
          onClick={() => findInStock(item)}
        >
          <span className="fin-cut">{item.name}</span>
          <b>{formatUah(item.revenue)}</b>
          <span className="fin-note">{aboutText(item)}</span>
        </button>
      ))}
    </div>
  )
}
