import { TriangleAlert } from 'lucide-react'
import { formatNumber } from '@/core/format'
import { Thumb } from '@/ui_kit/Thumb'
import type { FeedPreviewRecord } from '../supplierFeed'
import { FEED_COLUMN_LABELS, formatOfferMoney } from './feedTexts'

const SAMPLES = 4
const COUNTS = [
  ['with_price', 'з ціною'],
  ['with_qty', 'з кількістю'],
  ['available', 'в наявності'],
  ['with_photos', 'з фото'],
  ['with_sku', 'з артикулом'],
] as const

const columnsText = (columns: FeedPreviewRecord['columns']) =>
  Object.entries(columns)
    .filter(([key]) => FEED_COLUMN_LABELS[key])
    .map(([key, source]) => `${FEED_COLUMN_LABELS[key]} ← «${source}»`)
    .join(' · ')

/** What was found at a link, before it becomes a feed. */
export function FeedPreview({ preview }: { preview: FeedPreviewRecord }) {
  const { summary, columns, currencies, truncated, sample } = preview
  return (
    <section className="lg-section feed-preview">
      <h3>Знайдено {formatNumber(summary.count, 0)} товарів</h3>
      <p className="feed-counts">
        {COUNTS.map(([count, label]) => (
          <span key={count}>
            {label} <b>{summary[count]}</b>
          </span>
        ))}
      </p>
      {Object.keys(columns).length > 0 && <p className="kx-hint">Колонки: {columnsText(columns)}</p>}
      {currencies.length > 0 && (
        <p className="feed-warning">
          <TriangleAlert size={14} />
          Частина цін у {currencies.join(', ')} без курсу — для них ціну не рахуємо (задайте свою ціну вручну).
        </p>
      )}
      {truncated && <p className="feed-warning">Прайс дуже великий — обробимо перші 50 000 товарів.</p>}
      <ul>
        {sample.slice(0, SAMPLES).map(({ offer_id, name, sku, price, currency, pictures }) => (
          <li key={offer_id}>
            <Thumb url={pictures[0]} size={32} />
            <span>{name}</span>
            <small className="kx-mono">{sku}</small>
            <b>{formatOfferMoney(price, currency)}</b>
          </li>
        ))}
      </ul>
    </section>
  )
}
