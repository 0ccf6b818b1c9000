/*
 * Answers with advice on products: a report with a verdict on each article, a short list of
 * insights, and advice on a single card. All three take figures from the decisions module and turn
 * them into words with verdictOn. The report is worked out on each request, while insights and
 * card advice are kept in the store under a key that includes what the user may see. Kept advice
 * is checked for age and for whether it still applies before it is served again.
 */
import { hiddenFieldsOf } from '@/core/access'
import type { AiInsightRecord, AiInsightsReport, ProductDecisionReport } from '@/products/decision'
import type { ProductAdvice, ProductAdviceRecord } from '@/products/sales'
import { askAi } from '../core/ai'
import { timeBefore } from '../core/days'
import { field } from '../core/fields'
import { sumOf } from '../core/money'
import { route } from '../core/route'
import { groupBy, percentOf } from '../finance/sums'
import { figuresReader, productFigures, WINDOW_QUERY } from './decisions'
import { askedListing, CARD_RIGHTS, type Call, isOnOrder, shownListings, shownRevenue, steeringOf } from './listings'
import { type Figures, verdictOn } from './verdicts'

type Insight = AiInsightRecord & { kind: string }

declare module '../core/facts' {
  interface Facts {
    productInsights: { id: string; generated_at: string; insights: Insight[] }
    productAdvice: { id: string; generated_at: string; ai: ProductAdvice }
  }
}

const REPORT_QUERY = { ...WINDOW_QUERY, marketplace: field.text(40).default('prom') }
const force = field.flag().default(false)
const ADVICE_DAYS = 30
const MOST_INSIGHTS = 6
const MOST_OF_A_KIND = 2

/** Advice quotes figures, so it is kept apart for those who see other figures or other ФОПи. */
function sightOf({ store, user, isShopShown }: Call) {
  // Shops 1 and 3 with profit hidden give "1,3:profit". The hidden fields are sorted so that the
  // same set makes the same key whatever its order.
  const shops = store.shop.all().flatMap(({ id }) => (isShopShown(id) ? id : []))
  return `${shops.join()}:${[...hiddenFieldsOf(user)].sort().join()}`
}
/**
 * The times are compared as text, so both must be written in the same sortable format.
 */
const isFresh = ({ generated_at }: { generated_at: string }, now: Date) => generated_at > timeBefore(now, 1)

/**
 * The values are signs to match against the sign of the price difference. An action that is not
 * listed gives undefined, and a difference of 0 gives 0, so neither matches.
 */
const PRICE_WAYS: Record<string, number | undefined> = { raise_price: 1, lower_price: -1, clearance: -1 }
/** A price that competitors suggest stands under the advice only where it says the same. */
const pointsAlike = (action: string, { recommended_diff_pct }: Figures) =>
  Math.sign(recommended_diff_pct) === PRICE_WAYS[action]

function insightsOn(products: readonly Figures[], days: number): Insight[] {
  const urgency = ['high', 'medium', 'low']
  // Sorting keeps the order of equals, so within one severity the goods stay as they came: from
  // productFigures, the best selling first.
  const judged = products
    .map((goods) => ({ goods, ...verdictOn(goods, days) }))
    .filter(({ action }) => action !== 'hold')
    .sort((a, b) => urgency.indexOf(a.severity) - urgency.indexOf(b.severity))
  // The list is already sorted by urgency, so the first two of a kind are its most urgent ones.
  // The limit keeps one frequent kind from filling the whole list.
  const chosen = new Set(
    [...groupBy(judged, ({ action }) => action).values()].flatMap((kind) => kind.slice(0, MOST_OF_A_KIND)),
  )
  // The set runs kind by kind, so filtering the sorted list brings back the order by urgency
  // before the cut. Four kinds with two each make eight, and the two least urgent fall out.
  return judged
    .filter((one) => chosen.has(one))
    .slice(0, MOST_INSIGHTS)
    .map(({ goods, action, severity, headline, hint, reasoning }) => ({
      kind: action,
      priority: severity,
      // On a narrow screen only the title tells what the advice is about.
      title: `${goods.name.split(',')[0]}: ${headline[0]?.toLowerCase()}${headline.slice(1)}`,
      product: goods.name,
      product_id: goods.product_id,
      action: hint,
      reason: reasoning,
    }))
}

/** Kept advice outlives a change of its goods: it is dropped once they are not tracked, or need no restocking. */
function stillApplying(call: Call, marketplace: string, insights: readonly Insight[]) {
  // The listings are read anew, so a card that this user is no longer shown takes its insight with
  // it.
  const cards = shownListings(call, marketplace)
  return insights.filter(({ product_id, kind }) => {
    const card = cards.find((one) => one.product_id === product_id)
    return card && !(kind === 'reorder' && isOnOrder(call.store, card))
  })
}

export default [
  route(
    'GET /api/products/decision',
    { right: 'products', query: { ...REPORT_QUERY, limit: field.whole(1, 10_000).default(10_000) } },
    (call): ProductDecisionReport => {
      const { marketplace, window_days, limit } = call.query
      const products = productFigures(call, marketplace, window_days)
      const inZone = (zone: string) => products.filter(({ abc_zone }) => abc_zone === zone)
      const countOf = (trend: string) => products.filter(({ velocity_trend }) => velocity_trend === trend).length
      const revenueOf = (some: Figures[]) => sumOf(some, ({ revenue_30d }) => revenue_30d ?? 0)
      // The totals cover all products; the limit cuts only the items, and total_items tells how
      // many there were before the cut.
      return {
        kpi: {
          a_count: inZone('A').length,
          b_count: inZone('B').length,
          c_count: inZone('C').length,
          a_share: shownRevenue(call, Math.round(percentOf(revenueOf(inZone('A')), revenueOf(products)) ?? 0)),
          rising_count: countOf('rising'),
          declining_count: countOf('declining'),
        },
        items: products.slice(0, limit).map((goods) => {
          const { action, hint, tone, reasoning } = verdictOn(goods, window_days)
          // With advice to raise the price and a suggestion 4% below the current one, the signs
          // differ and no price is shown.
          const recommended_price = pointsAlike(action, goods) ? goods.recommended_price : null
          return { ...goods, recommended_price, ai_hint: hint, ai_hint_action: tone, ai_hint_explanation: reasoning }
        }),
        total_items: products.length,
      }
    },
  ),
  route(
    'GET /api/products/ai_insights',
    { right: 'products', query: { ...REPORT_QUERY, force } },
    (call): AiInsightsReport => {
      const { store, query, now, at } = call
      const id = `${query.marketplace}:${query.window_days}:${sightOf(call)}`
      const kept = store.productInsights.get(id)
      const applying = stillApplying(call, query.marketplace, kept?.insights ?? [])
      // When all kept insights have stopped applying, new ones are made even if the kept record is
      // still fresh.
      if (kept && isFresh(kept, now) && applying.length > 0 && !query.force)
        return { insights: applying, generated_at: kept.generated_at, cached: true }
      const products = productFigures(call, query.marketplace, query.window_days)
      // Returns before askAi, so a marketplace without products costs no request and leaves the
      // kept record alone.
      if (products.length === 0) return { insights: [], cached: false }
      const asked = { feature: 'decision_insights', prompt: products.map(({ sku }) => sku).join() }
      const insights = askAi(store, asked, at, () => insightsOn(products, query.window_days))
      // Without advice there is no panel, and so no button to ask anew.
      if (insights.length > 0) store.productInsights.put({ id, generated_at: at, insights })
      else store.productInsights.remove(id)
      return { insights, generated_at: at, cached: false }
    },
  ),
  route(
    'POST /api/products/:id/ai-advice',
    { right: CARD_RIGHTS, query: { marketplace: field.text(40).optional(), force } },
    (call): ProductAdviceRecord => {
      const { store, query, now, at } = call
      const card = askedListing(call, query.marketplace)
      const id = `${card.id}:${sightOf(call)}`
      const kept = store.productAdvice.get(id)
      // Without force this route only looks up what is kept and never makes new advice. A miss is
      // a plain answer without advice, and so is a kept call to reorder goods that are already on
      // order.
      if (!query.force)
        return kept && isFresh(kept, now) && !(kept.ai.action === 'reorder' && isOnOrder(store, card))
          ? { cached: true, generated_at: kept.generated_at, ai: kept.ai }
          : { cached: false }
      const ai = askAi(
        store,
        { feature: 'product_advice', prompt: `${card.name} ${steeringOf(store, card)}` },
        at,
        () => {
          // The reader gets this one card alone, so its figures count no duplicates, and the
          // window is 30 days whatever the report uses.
          const goods = figuresReader(call, card.marketplace, ADVICE_DAYS)([card])
          // Hint and tone serve the report's rows; the rest of the verdict is what is kept and
          // returned.
          const { hint: _hint, tone: _tone, ...advice } = verdictOn(goods, ADVICE_DAYS)
          return advice
        },
      )
      store.productAdvice.put({ id, generated_at: at, ai })
      return { cached: false, generated_at: at, ai }
    },
  ),
]
