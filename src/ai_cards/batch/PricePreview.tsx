/*
 * Shows what the server made of a price file and what the first generated card looks like.
 * PricePreview sums up the file in counts and passes the sample rows to a table, while TestCard
 * condenses a draft into a short plain text. Both only display what they are given.
 */
import { formatSum, formatUah } from '@/core/format'
import { type Column, DataTable } from '@/ui_kit/DataTable'
import { Thumb } from '@/ui_kit/Thumb'
import type { ListingDraftRecord } from '../listingDraft'
import type { PriceFileItem, PriceFilePreview } from '../priceBatch'

/**
 * Zero is shown as a dash, just like a missing price.
 */
const sum = (value: number | null | undefined) => (value ? formatSum(value) : '—')

/**
 * Defined once outside the component, so the table gets the same array on each render. A quantity
 * of 0 is shown as 0, because ?? replaces only null and undefined, whereas an empty article number
 * becomes a dash.
 */
const COLUMNS: Column<PriceFileItem>[] = [
  { key: 'photo', title: 'Фото', cell: ({ pictures }) => <Thumb url={pictures?.[0]} />, isWideOnly: true },
  { key: 'sku', title: 'Артикул', cell: ({ sku }) => sku || '—' },
  {
    key: 'name',
    title: 'Назва',
    // The title attribute gives the full name on hover.
    cell: ({ name }) => (
      <span className="ai-one-line" title={name}>
        {name}
      </span>
    ),
  },
  { key: 'qty', title: 'К-сть', align: 'right', cell: ({ qty }) => qty?.toLocaleString('uk-UA') ?? '—' },
  { key: 'price', title: 'Закупівля', align: 'right', cell: ({ price }) => sum(price) },
  { key: 'sale', title: 'Ваша ціна', align: 'right', cell: ({ sale_price }) => <b>{sum(sale_price)}</b> },
]

/**
 * Rows are keyed by their place in the sample, so two items with the same name or article number
 * still get different keys.
 */
export const PricePreview = ({ preview: { stats, sample } }: { preview: PriceFilePreview }) => (
  <>
    <p>
      Рядків у файлі: <b>{stats.rows}</b> → товарів: <b>{stats.items}</b>, з фото: {stats.with_photo}, з ціною:{' '}
      {stats.with_price}.{stats.dupes > 0 && ` Повтори пропущено: ${stats.dupes}.`}
      <span data-kind="warn">
        {stats.no_name > 0 && ` Без назви: ${stats.no_name}.`}
        {stats.truncated && ' За один раз — до 2 000 товарів, решту завантажте окремим файлом.'}
      </span>
    </p>
    {sample.length > 0 && (
      <DataTable label="Перші товари файлу" columns={COLUMNS} rows={sample} rowKey={(item) => sample.indexOf(item)} />
    )}
  </>
)

/**
 * Each tag becomes a space, not nothing, so that neighbouring list items don't run together:
 * "<li>Вага</li><li>Колір</li>" reads "Вага Колір". The cut to 600 characters comes last and so
 * counts visible text, not markup.
 */
export const TestCard = ({ draft }: { draft: ListingDraftRecord }) => (
  <div className="ai-studio">
    <span className="ai-label">Пробна картка — з першого рядка</span>
    <b>{draft.title}</b>
    <p>
      {draft.description
        .replace(/<[^>]*>/g, ' ')
        .replace(/\s+/g, ' ')
        .slice(0, 600)}
      …
    </p>
    <p className="ai-quiet">
      Характеристик: {Object.keys(draft.characteristics ?? {}).length} · пошукових запитів: {draft.keywords.length}
      {draft.price ? ` · ціна ${formatUah(draft.price, { digits: 'exact' })}` : ''} · уже в «Товари для публікації»
    </p>
  </div>
)
