/*
 * Holds the cells and small rules that the table and the narrow card share, so a product reads the
 * same in both. Cells take the record and, where they need callbacks or insights, the common
 * context; `isWide` marks the table's variant. They change no data themselves: clicks go up
 * through the context. The one live value read here is the made-to-order choice.
 */
import { useChosen } from '@/core/api/useChoices'
import { formatFixed, signed } from '@/core/figures'
import { formatUah } from '@/core/format'
import { FieldGuard } from '@/core/rights'
import { TtnNameInline } from '@/stock/TtnNameInline'
import { Pill } from '@/ui_kit/Pill'
import { Thumb } from '@/ui_kit/Thumb'
import type { Selection } from '@/ui_kit/useSelection'
import { type AiInsightRecord, type ProductDecisionRecord, priorityTone } from '../decision'
import { inkOfSign, whole } from '../figures'

/** What all rows of the list share. */
export interface RowContext {
  marketplace: string
  period: string
  /** Only while discounts are being chosen. */
  selection?: Selection<number>
  /**
   * Called more than once for a row, and its result is part of the text by which rows are
   * compared, so it should be cheap and give the same answer for the same insights.
   */
  findInsightForProduct: (item: ProductDecisionRecord) => AiInsightRecord | undefined
  onOpen: (item: ProductDecisionRecord) => void
  onCompetitors: (item: ProductDecisionRecord) => void
  onChooseOnOrder: (item: ProductDecisionRecord, isOn: boolean) => void
}
interface Of {
  item: ProductDecisionRecord
}
export interface RowProps extends Of {
  context: RowContext
}

/**
 * The fallback for trend words missing from the table below, and the shape that its entries must
 * have.
 */
const STABLE = { arrow: '→', word: 'стабільно', ink: 'quiet' }
const TRENDS: Record<string, typeof STABLE> = {
  rising: { arrow: '↗', word: 'зростання', ink: 'info' },
  declining: { arrow: '↘', word: 'падіння', ink: 'negative' },
}
export const trendOf = ({ velocity_trend }: ProductDecisionRecord) => TRENDS[velocity_trend] ?? STABLE
/**
 * Turns the action of a hint into an ink; an action not listed here is drawn quiet.
 */
const HINT_INKS: Record<string, string> = { success: 'positive', warn: 'warning', danger: 'negative' }
export const hintInk = ({ ai_hint_action }: ProductDecisionRecord) => HINT_INKS[ai_hint_action] ?? 'quiet'

export const Picture = ({ item, size }: Of & { size: number }) => (
  <span className="prd-picture">
    <Thumb url={item.main_image_url} size={size} />
    <i data-zone={item.abc_zone}>{item.abc_zone}</i>
  </span>
)

/** The stock's rows mark the same article. */
export const onOrderKey = ({ sku, product_id }: ProductDecisionRecord) => `on-order:${sku || product_id}`

export function NameCell({ item, context, isWide }: RowProps & { isWide?: boolean }) {
  const { name, sku, price, dup_count, dup_names } = item
  // Read under the key that the tab writes with; the record's own mark is passed along beside it.
  const isOnOrder = useChosen(onOrderKey(item), item.on_order)
  // Shown only in the table and only from two cards up. When the names of the cards are known,
  // they follow the sentence as bullets.
  const cards = `Цей артикул має ${dup_count} картки на маркетплейсі — продажі/залишок підсумовані`
  return (
    <div className="prd-main prd-name">
      <button type="button" className="prd-bare" onClick={() => context.onOpen(item)}>
        <b>{name}</b>
      </button>
      <div className="prd-inline">
        <small>
          Артикул {sku || '—'} · {formatUah(price, { unit: 'грн' })}
        </small>
        <OnOrderMark item={item} isOn={isOnOrder} onChoose={context.onChooseOnOrder} />
        {isOnOrder && <TtnNameInline sku={sku} />}
        {isWide && dup_count > 1 && (
          <Pill tone="accent" title={dup_names.length > 0 ? `${cards}:\n• ${dup_names.join('\n• ')}` : cards}>
            {dup_count} карток
          </Pill>
        )}
        {context.marketplace === 'prom' && item.competitors.count > 0 && (
          <CompetitorBadge item={item} context={context} />
        )}
      </div>
    </div>
  )
}

interface MarkProps extends Of {
  isOn: boolean
  onChoose: RowContext['onChooseOnOrder']
}
function OnOrderMark({ item, isOn, onChoose }: MarkProps) {
  // A mark that the marketplace itself reports is a plain label, not a button, so it cannot be
  // taken off here.
  if (isOn && item.presence === 'order')
    return (
      <Pill tone="info" title="На Prom цей товар має наявність «Під замовлення»">
        Під замовлення
      </Pill>
    )
  // Unmarked goods that are in stock get no offer. With a stock of 0 the question appears, and a
  // marked product keeps its button even with 5 in stock.
  if (!isOn && item.quantity_in_stock > 0) return null
  const title = isOn
    ? 'Натисніть, щоб зняти позначку'
    : 'Товар везете після замовлення? Тоді він не буде в «Що докупити» і «Закінчується»'
  return (
    <button type="button" className="prd-bare" title={title} onClick={() => onChoose(item, !isOn)}>
      {isOn ? <Pill tone="info">Під замовлення ×</Pill> : <small className="prd-dotted">під замовлення?</small>}
    </button>
  )
}

/**
 * The cheapest offer gets the tick. Otherwise the gap to the lowest price is shown, 12 as "+12%",
 * and a gap of null leaves that place blank.
 */
const CompetitorBadge = ({ item, context }: RowProps) => (
  <button
    type="button"
    className="prd-bare"
    title="Натисни щоб побачити список конкурентів"
    onClick={() => context.onCompetitors(item)}
  >
    <Pill>
      {item.competitors.count} конк
      <span data-ink={item.i_am_cheapest ? 'positive' : 'warning'}>
        {item.i_am_cheapest ? '✓ топ' : item.price_vs_min !== null && `+${item.price_vs_min}%`}
      </span>
      мін {formatUah(item.competitors.min_price, { unit: 'грн' })}
    </Pill>
  </button>
)

export const RevenueCell = ({ item }: Of) => (
  <FieldGuard field="revenue">{formatUah(item.revenue_30d, { unit: 'грн' })}</FieldGuard>
)

/**
 * The weekly figure takes its ink from the record's trend word, not from comparing the two speeds
 * drawn here.
 */
export const VelocityCell = ({ item }: Of) => (
  <>
    {formatFixed(item.velocity_30d, 2)}
    <small className="prd-under" data-ink={trendOf(item).ink}>
      7д: {formatFixed(item.velocity_7d, 2)}
    </small>
  </>
)

export function ProfitCell({ item: { profit_30d: profit, revenue_30d: revenue }, unit = '' }: Of & { unit?: string }) {
  // Leaves before the division, so a revenue of 0 never becomes a divisor. The type check catches
  // null and undefined but lets a profit of 0 through.
  if (typeof profit !== 'number' || revenue === 0)
    return (
      <span data-ink="quiet" title="Немає собівартості товару — прибуток не порахувати">
        —
      </span>
    )
  // A profit of 250 on a revenue of 1000 gives a margin of 25%. A revenue of null passes the check
  // above, and then the profit stands without a margin.
  return (
    <FieldGuard field="profit">
      <span data-ink={inkOfSign(profit)}>
        {whole(profit)}
        {unit}
      </span>
      {revenue !== null && <small className="prd-under">маржа {Math.round((profit / revenue) * 100)}%</small>}
    </FieldGuard>
  )
}

export function StockCell({ item: { quantity_in_stock: left, days_of_stock: days } }: Of) {
  // Nothing left comes first, then a supply under 14 days: 13 warns, 14 does not. Days that are
  // not a number give no warning.
  const ink = left <= 0 ? 'negative' : typeof days === 'number' && days < 14 ? 'warning' : undefined
  return <span data-ink={ink}>{Math.round(left)} шт</span>
}

export const hasSuggestedPrice = ({ recommended_price, recommended_diff_pct }: ProductDecisionRecord) =>
  Boolean(recommended_price) && Math.abs(recommended_diff_pct) >= 1

/**
 * An insight takes precedence over the record's own hint in text, ink and tooltip alike. The
 * suggested price is independent of that choice and can stand under either.
 */
export function AdviceCell({ item, context, isWide }: RowProps & { isWide?: boolean }) {
  const insight = context.findInsightForProduct(item)
  const { recommended_price: suggested, recommended_diff_pct: change } = item
  // A suggestion needs a price and a change of at least 1% either way: 0.6 is left out, -1 is
  // shown. The table also asks that the product has a price above zero; the card does not.
  const isSuggested = hasSuggestedPrice(item) && (!isWide || item.price > 0)
  return (
    <>
      <span
        data-ink={insight ? priorityTone(insight.priority) : hintInk(item)}
        title={insight?.reason ?? item.ai_hint_explanation}
      >
        {insight ? `✦ ${insight.action}` : item.ai_hint}
      </span>
      {isSuggested && (
        <small className="prd-under" data-ink={change > 0 ? 'positive' : 'warning'} title={item.recommended_reason}>
          {isWide ? `→ ${whole(suggested)}` : `Реком.: ${formatUah(suggested, { unit: 'грн' })}`} ({signed(change)}%)
          {item.recommended_suspicious && ' ⚠'}
        </small>
      )}
    </>
  )
}
