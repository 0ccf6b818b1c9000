/*
 * Draws the analysed goods in two shapes: a sortable table and a memoised card for narrow screens.
 * Both get one RowContext with the period label, the ticks, the insight lookup and the callbacks,
 * and both leave most of their content to the shared cells. The tab builds that context anew on
 * each of its renders, so a row is compared by a text made of what it shows from the context, not
 * by the context object itself.
 */
import { memo } from 'react'
import { Button } from '@/ui_kit/Button'
import { type Column, DataTable } from '@/ui_kit/DataTable'
import type { Sort } from '@/ui_kit/sorting'
import type { ProductDecisionRecord } from '../decision'
import { Figure } from '../pieces'
import {
  AdviceCell,
  hasSuggestedPrice,
  hintInk,
  NameCell,
  Picture,
  ProfitCell,
  RevenueCell,
  type RowContext,
  type RowProps,
  StockCell,
  trendOf,
  VelocityCell,
} from './decisionCells'

/**
 * Spread into the sortable columns. Without `as const` the spread would carry `align` as a plain
 * string instead of the literal 'right'.
 */
const SORTED = { align: 'right', isSortable: true, hint: 'Сортувати' } as const

/**
 * Built anew on each call, because two titles hold the period. The sortable keys are names of
 * record fields, and the tab starts with the sort key `revenue_30d`, so renaming that column means
 * changing the initial sort too.
 */
const columnsOf = (context: RowContext): Column<ProductDecisionRecord>[] => [
  { key: 'picture', title: '', width: 56, cell: (item) => <Picture item={item} size={40} /> },
  { key: 'name', title: 'Товар', cell: (item) => <NameCell item={item} context={context} isWide /> },
  {
    key: 'revenue_30d',
    title: `Виручка ${context.period}`,
    ...SORTED,
    cell: (item) => (
      <b>
        <RevenueCell item={item} />
      </b>
    ),
  },
  { key: 'velocity_30d', title: 'Швид/день', ...SORTED, cell: (item) => <VelocityCell item={item} /> },
  {
    key: 'sold_30d',
    title: 'Продаж',
    ...SORTED,
    // Zero is falsy, so goods without sales are greyed; `undefined` leaves the attribute off for
    // the rest.
    cell: ({ sold_30d }) => <span data-ink={sold_30d ? undefined : 'quiet'}>{Math.round(sold_30d)} шт</span>,
  },
  { key: 'profit_30d', title: `Прибуток ${context.period}`, ...SORTED, cell: (item) => <ProfitCell item={item} /> },
  { key: 'trend', title: 'Тренд', cell: (item) => <Trend item={item} /> },
  { key: 'quantity_in_stock', title: 'Залишок', ...SORTED, cell: (item) => <StockCell item={item} /> },
  {
    key: 'advice',
    title: 'AI порада',
    width: 150,
    // `isWide` picks the short form of the suggested price and shows it only for goods that have a
    // price of their own.
    cell: (item) => <AdviceCell item={item} context={context} isWide />,
  },
  {
    key: 'details',
    title: '',
    align: 'right',
    cell: (item) => (
      <button
        type="button"
        className="kx-op-link"
        title="Вся інфо про товар: продажі, конкуренти, AI поради, графіки"
        onClick={() => context.onOpen(item)}
      >
        Деталі →
      </button>
    ),
  },
]

function Trend({ item }: { item: ProductDecisionRecord }) {
  const { arrow, word, ink } = trendOf(item)
  return (
    <small className="prd-trend" data-ink={ink}>
      {arrow} <span>{word}</span>
    </small>
  )
}

/** All that a row shows beside its record: by this it is drawn anew, and not for each letter of a search. */
const stateOf = ({ item, context }: RowProps) =>
  `${context.period} ${context.selection?.has(item.product_id)} ${JSON.stringify(context.findInsightForProduct(item))}`

interface Props {
  rows: readonly ProductDecisionRecord[]
  sort: Sort
  onSort: (sort: Sort) => void
  context: RowContext
}
/**
 * Takes `context` out of the props and passes rows, sort and onSort through as they came. The
 * ticks are undefined unless discounts are being chosen.
 */
export const DecisionTable = ({ context, ...table }: Props) => (
  <DataTable
    {...table}
    label="Товари"
    className="prd-table"
    columns={columnsOf(context)}
    rowKey={({ product_id }) => product_id}
    rowLabel={({ name }) => name}
    rowState={(item) => stateOf({ item, context })}
    selection={context.selection}
  />
)

/**
 * The record is compared by identity, the context by its text. A card that is skipped keeps the
 * callbacks of its last drawing, so those must not lean on values that can change while both the
 * record and the text stay the same.
 */
const isSameCard = (before: RowProps, now: RowProps) => before.item === now.item && stateOf(before) === stateOf(now)

/** A product on a narrow screen. */
export const DecisionCard = memo(function DecisionCard({ item, context }: RowProps) {
  // The advice box below is drawn only when there is a hint, a suggested price worth showing or an
  // insight, which are the things AdviceCell can show.
  const { period } = context
  return (
    <article className="kx-card kx-panel prd-goods">
      <div className="prd-row">
        <Picture item={item} size={52} />
        <NameCell item={item} context={context} />
      </div>
      <div className="prd-figures">
        <Figure label={`Виручка ${period}`}>
          <RevenueCell item={item} />
        </Figure>
        <Figure label="Темп продажів">
          <VelocityCell item={item} />
        </Figure>
        <Figure label={`Прибуток ${period}`}>
          <ProfitCell item={item} unit=" грн" />
        </Figure>
      </div>
      <Trend item={item} />
      {(item.ai_hint || hasSuggestedPrice(item) || context.findInsightForProduct(item)) && (
        <div className="prd-box">
          <small>AI порада</small>
          <AdviceCell item={item} context={context} />
        </div>
      )}
      <Button data-ink={hintInk(item)} onClick={() => context.onOpen(item)}>
        Деталі
      </Button>
    </article>
  )
}, isSameCard)
