/*
 * Builds the product table's columns: how each figure is drawn, which tone it gets and which
 * header button sorts by it. The cell functions are plain functions of a row, while productColumns
 * ties them to the current sorting and reports header clicks through onSort. Missing figures are
 * drawn as a dash or as an estimate, not as zero, so that unknown and zero stay apart.
 */
import type { ReactNode } from 'react'
import { dotted } from '@/core/format'
import { canSeeCosts } from '@/core/rights'
import { goodsPlace } from '@/core/vocab/goodsPlaces'
import { Pill } from '../AdsControls'
import { MODERATION_VERDICTS } from '../adProject'
import { adsFormatNumber, adsFormatUah } from '../adsFormat'
import type { Column } from '../hub/HubTable'
import { Figure, ProductNameCell } from '../hub/parts'
import { ADS_HUB_PRODUCT_COLUMNS, type ProductColumn, type AdsHubProductRecord as Row } from '../hubRecords'
import type { Sorting } from './productFilters'

export const MODERATION_SORT_HINT =
  'Спершу перевірені: заборонені → обмежені → дозволені. Ще не перевірені правилами — в кінці'

const nameCell = ({ image, name, sku, marketplaces }: Row) => (
  <ProductNameCell img={image} title={name} sub={dotted(sku, ...marketplaces.map(goodsPlace))} />
)

/**
 * The rights check comes first, so a user who may not see costs gets a bare dash, without a
 * tooltip telling whether a cost exists.
 */
function costCell({ cost, cost_source }: Row) {
  if (!canSeeCosts()) return <Figure ink="dim">—</Figure>
  const source = cost_source === 'fifo' ? 'Найстаріша партія з залишком' : 'Собівартість зі Складу'
  return (
    <Figure ink="dim" title={cost === null ? 'Немає собівартості — додайте партію в Складі' : source}>
      {adsFormatUah(cost)}
    </Figure>
  )
}

function marginCell({ margin_pct, margin_uah }: Row) {
  if (margin_pct === null) return <Figure ink="dim">—</Figure>
  // Tone by percentage: 50 and above is good, 0 and below is bad, anything between is neutral. So
  // 50 is good, 49 has no tone and 0 is already bad.
  const ink = margin_pct >= 50 ? 'good' : margin_pct <= 0 ? 'bad' : undefined
  return (
    <Figure ink={ink} note={adsFormatUah(margin_uah)}>
      {adsFormatNumber(margin_pct)}%
    </Figure>
  )
}

/**
 * The two inputs use different scales: buyout_pct is already a percentage, while estimate is a
 * fraction, so 0.8 is shown as 80%. The estimate appears only when buyout_pct is null; an average
 * taken from the shop is marked with a note.
 */
function buyoutCell({ buyout_pct, buyout_source, buyout_finished }: Row, estimate: number) {
  if (buyout_pct === null) return <small title="Мало даних — беремо оцінку">оцінка {Math.round(estimate * 100)}%</small>
  const isOfShop = buyout_source === 'shop'
  const title = isOfShop
    ? `Мало даних по артикулу — середня по магазину (${buyout_finished} доставок)`
    : `По артикулу: ${buyout_finished} завершених доставок за 90 днів`
  return (
    <Figure title={title} note={isOfShop && 'по магазину'}>
      {buyout_pct}%
    </Figure>
  )
}

/**
 * When stock_known is false the number tells only presence: a stock of 3 is shown as a word, not
 * as 3. Zero or less gets the bad tone in either case.
 */
const stockCell = ({ stock, stock_known }: Row) => (
  <Figure ink={stock > 0 ? undefined : 'bad'}>{stock_known ? adsFormatNumber(stock) : stock > 0 ? 'є' : '0'}</Figure>
)

/**
 * A null limit means it could not be worked out, and the tooltip naming the missing cost is kept
 * for users who may see costs. A limit of exactly 0 is bad, since it leaves nothing to pay for
 * ads.
 */
function maxPriceCell({ max_cpa_uah }: Row) {
  if (max_cpa_uah === null)
    return (
      <Figure ink="dim" title={canSeeCosts() ? 'Порахуємо, коли буде собівартість' : undefined}>
        —
      </Figure>
    )
  return <Figure ink={max_cpa_uah > 0 ? 'good' : 'bad'}>{adsFormatUah(max_cpa_uah)}</Figure>
}

/**
 * The default applies when the row has no moderation field, so such a row is shown as allowed. It
 * would not apply to null.
 */
function moderationCell({ moderation = { verdict: 'allowed' } }: Row) {
  const { label, tone } = MODERATION_VERDICTS[moderation.verdict]
  return (
    <Figure note={moderation.verdict !== 'allowed' && moderation.reason}>
      <Pill tone={tone}>{label}</Pill>
    </Figure>
  )
}

/**
 * The estimate falls back to 0.8 while the caller passes undefined, which happens before the first
 * answer has loaded.
 */
export function productColumns(
  { sort, dir }: Sorting,
  onSort: (column: ProductColumn) => void,
  estimate = 0.8,
): Column<Row>[] {
  // The double arrow marks a column that can be sorted but is not the current one. The arrows are
  // hidden from screen readers; the column's sorted value states the same in words.
  const button = (key: ProductColumn, text: string, title?: string) => (
    <button type="button" title={title} onClick={() => onSort(key)}>
      {text}&nbsp;<span aria-hidden="true">{sort !== key ? '↕' : dir === 'asc' ? '↑' : '↓'}</span>
    </button>
  )
  // Accepts several keys because the margin column has two sort buttons: with sort 'margin_pct'
  // and dir 'asc' it gives 'ascending' for the whole column. An empty sort matches no key and
  // gives 'none'.
  const sortedBy = (...keys: string[]) => (!keys.includes(sort) ? 'none' : dir === 'asc' ? 'ascending' : 'descending')
  // The key serves as label, header button and sort state at once, so these cannot drift apart.
  // The margin column is written out by hand since it has two keys.
  const column = (key: ProductColumn, cell: (row: Row) => ReactNode): Column<Row> => {
    const label = ADS_HUB_PRODUCT_COLUMNS[key]
    return { label, header: button(key, label), sorted: sortedBy(key), cell }
  }
  return [
    { ...column('name', nameCell), kind: 'name' },
    column('price', ({ price }) => <Figure>{adsFormatUah(price)}</Figure>),
    column('cost', costCell),
    {
      label: 'Маржа',
      header: (
        <>
          Маржа {button('margin', '₴', 'Сортувати за маржею в гривнях')}
          {button('margin_pct', '%', 'Сортувати за маржею у відсотках')}
        </>
      ),
      sorted: sortedBy('margin', 'margin_pct'),
      cell: marginCell,
    },
    column('buyout', (row) => buyoutCell(row, estimate)),
    column('stock', stockCell),
    {
      ...column('max_cpa', maxPriceCell),
      title: 'Скільки максимум можна заплатити рекламі за одне замовлення і не піти в мінус',
    },
    { ...column('moderation', moderationCell), kind: 'wide', title: MODERATION_SORT_HINT },
  ]
}
