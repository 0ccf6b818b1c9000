/*
 * Pairs Prom cards with the SKUs of a chosen site's products and moves the cards onto those SKUs.
 * `promCardsOf` picks the cards this user may touch, and `proposePairs` suggests a partner for
 * them. Both POST routes turn their choice into a list of moves for `unify`, which relinks the
 * cards and marks them `is_unified`. The list route counts that mark, and the file route exports
 * the marked cards of one shop.
 */
import { pairKey, type SkuUnifyList, type SkuUnifyPair, type UnifyResult } from '@/catalogue/skuUnify'
import { mayUseShop } from '@/core/access'
import { matches } from '@/core/search'
import { isNoSkuKey } from '@/stock/stock'
import { logAction } from '../core/actionLog'
import { SpecialAnswer } from '../core/answers'
import { field } from '../core/fields'
import { type RouteCall, refuse, route } from '../core/route'
import { workbookFile } from '../core/tables'
import { askedShop } from '../shops/shopFacts'
import { askedCard, askedRow, skuField } from '../stock/asked'
import { cardsOf, type ListingFacts, shopNameOf } from '../stock/cardFacts'
import { linkCard, rowFor } from '../stock/cardLinks'
import { proposePairs, SITE_LABELS, siteProducts, THRESHOLDS } from './skuPairs'

const SOURCE = field.oneOf(Object.keys(SITE_LABELS), 'Невідомий сайт').default('horoshop')
const LIST = {
  source: SOURCE,
  tier: field.oneOf(['all', 'sure', 'likely', 'check']).default('all'),
  limit: field.whole(1, 100_000).default(50),
  q: field.cut(200),
}
/**
 * Pairs may come by name in `pairs`, by confidence through `min_confidence`, or both ways at once.
 * The empty default lets a caller send the threshold alone.
 */
const CONFIRMATION = {
  source: SOURCE,
  pairs: field.list(field.object({ shop_id: field.id(), product_id: field.id(), sku: skuField }), 50_000).default([]),
  min_confidence: field.maybe(field.number(THRESHOLDS.check, 1)),
}
/**
 * One to 25 letters of any script, digits, spaces or `_ . / -`: "AB-12/3" passes, "A+B" does not.
 */
const PROM_ARTICLE = /^[\p{L}\d _./-]{1,25}$/u

/**
 * A card whose SKU has no stock row stays in: only a row marked hidden takes it out.
 */
const promCardsOf = ({ store, user }: RouteCall) =>
  store.listing
    .where('marketplace', 'prom')
    .filter((card) => mayUseShop(user, card.shop_id) && !store.stock.get(card.sku)?.is_hidden)

function withoutPair(cards: readonly ListingFacts[], pairs: readonly SkuUnifyPair[]) {
  // A pair of tier `check` is too doubtful to count, so its card is still treated as having no
  // pair.
  const reliable = new Set(pairs.filter(({ tier }) => tier !== 'check').map(pairKey))
  return cards.filter((card) => isNoSkuKey(card.sku) && !reliable.has(pairKey(card)))
}

/** Rozetka's cards that counted together with a Prom card go with it. */
function unify({ store, at }: RouteCall, moves: readonly { card: ListingFacts; sku: string }[]): UnifyResult {
  const result = { linked: 0, rozetka: 0 }
  for (const { card, sku } of moves) {
    // A card already on the wanted SKU is neither counted nor marked, so confirming the same pair
    // again changes nothing.
    if (card.sku === sku) continue
    // The twins are found by the old SKU, so this has to come before the Prom card and its twins
    // are linked to the new one.
    const twins = cardsOf(store, card.sku).filter(({ marketplace }) => marketplace === 'rozetka')
    for (const twin of twins) linkCard(store, twin, sku, at)
    store.listing.put({ ...linkCard(store, card, sku, at), is_unified: true })
    result.linked += 1
    result.rozetka += twins.length
  }
  if (result.linked > 0) logAction(store, 'stock', `Зведено артикули карток Prom: ${result.linked}`, at)
  return result
}

export default [
  route('GET /api/sku-unify', { right: 'stock', query: LIST }, (call): SkuUnifyList => {
    const { store } = call
    const { source, tier, limit, q } = call.query
    const cards = promCardsOf(call)
    // The tier counts below come from `pairs`, not from `found`, so the tier filter and the search
    // leave them unchanged.
    const pairs = proposePairs(store, cards, source)
    const found = pairs
      .filter((pair) => tier === 'all' || pair.tier === tier)
      .filter((pair) => matches(q, pair.prom_name, pair.prom_sku, pair.sku, pair.source_name, String(pair.product_id)))
    const unified = cards.filter(({ is_unified }) => is_unified)
    const ofTier = (wanted: string) => pairs.filter((pair) => pair.tier === wanted).length
    return {
      stats: {
        source_total: siteProducts(store, source).length,
        prom_total: cards.length,
        linked: unified.length,
        sure: ofTier('sure'),
        likely: ofTier('likely'),
        check: ofTier('check'),
        no_pair: withoutPair(cards, pairs).length,
      },
      sure_threshold: THRESHOLDS.sure,
      items: found.slice(0, limit),
      total: found.length,
      // The site that is asked about is always among them: else there would be no switch to the only one with goods.
      sources: Object.entries(SITE_LABELS)
        .map(([marketplace, label]) => ({ marketplace, label, count: siteProducts(store, marketplace).length }))
        .filter(({ marketplace, count }) => count > 0 || marketplace === source),
      prom_shops: [...new Set(cards.map(({ shop_id }) => shop_id))]
        .sort((a, b) => a - b)
        .map((shop_id) => ({
          shop_id,
          name: shopNameOf(store, { shop_id }),
          links: unified.filter((card) => card.shop_id === shop_id).length,
        })),
    }
  }),
  route('POST /api/sku-unify/confirm', { right: 'stock_edit', body: CONFIRMATION }, (call) => {
    const { source, pairs, min_confidence } = call.body
    // The proposals are worked out anew here, so the threshold applies to the pairs as they stand
    // now, not to the list the user was shown.
    const sure = min_confidence
      ? proposePairs(call.store, promCardsOf(call), source).filter(({ confidence }) => confidence >= min_confidence)
      : []
    // Later entries win in a Map, so a pair sent by hand overrides the proposal for the same card:
    // with A proposed and B sent, the card goes to B.
    const chosen = new Map([...sure, ...pairs].map((pair) => [pairKey(pair), pair]))
    if (chosen.size === 0) refuse(400, 'Оберіть хоча б одну пару')
    // Each card and row is looked up before `unify` links the first one.
    const moves = [...chosen.values()].map(({ shop_id, product_id, sku }) => ({
      card: askedCard(call, { shop_id, product_id, marketplace: 'prom' }),
      sku: askedRow(call.store, sku).id,
    }))
    return unify(call, moves)
  }),
  route('POST /api/sku-unify/prom-ids', { right: 'stock_edit', body: { source: SOURCE } }, (call) => {
    const { store, body, at } = call
    const cards = promCardsOf(call)
    // Cards without a reliable pair get their own product id as SKU: product 1234 goes to the row
    // for "1234".
    const moves = withoutPair(cards, proposePairs(store, cards, body.source)).map((card) => {
      const number = String(card.product_id)
      return { card, sku: rowFor(store, card, number, at).id }
    })
    return unify(call, moves)
  }),
  route('GET /api/sku-unify/prom-file', { right: 'stock', query: { shop_id: field.id() } }, (call) => {
    const shop = askedShop(call, call.query.shop_id)
    const unified = promCardsOf(call).filter((card) => card.shop_id === shop.id && card.is_unified)
    // Kept apart from `rows` so that the difference can be reported: 40 marked cards with 3 unfit
    // SKUs give `x-rows` 37 and `x-skipped` 3.
    const rows = unified
      .filter(({ sku }) => PROM_ARTICLE.test(sku))
      .map((card) => [card.sku, card.name, card.product_id])
    // The order must match the cells of each row above.
    const columns = [
      { title: 'Код_товару', width: 26 },
      { title: 'Назва_позиції', width: 60 },
      { title: 'Унікальний_ідентифікатор' },
    ]
    const workbook = workbookFile(`prom-kody ${shop.name}.xlsx`, [{ name: 'Export Products Sheet', columns, rows }])
    return new SpecialAnswer((reply) =>
      workbook.send(reply.header('x-rows', rows.length).header('x-skipped', unified.length - rows.length)),
    )
  }),
]
