/*
 * Serves the requests that send drafts to Prom and Rozetka, suggest or search categories, and
 * report how an import is getting on. The publish routes don't create cards: they check the
 * drafts, bring the stock in line with a typed quantity through sendQuantity, and store a status
 * with a due time. The timed steps of publications go on from there. What a Prom draft keeps here,
 * such as the offer, the other shops and the import id, is what those steps and the status route
 * read later.
 */
import { isGoingToProm, rozetkaSkipReason } from '@/ai_cards/listingDraft'
import { categoryById, marketShop, promGroups, searchCategories, suggestCategory } from '../catalogue/marketCategories'
import { logAction } from '../core/actionLog'
import { later } from '../core/days'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { sumOf } from '../core/money'
import { hasWord } from '../core/played'
import { type RouteCall, refuse, route } from '../core/route'
import { randomCode } from '../core/secrets'
import { cardPrice } from '../stock/cardFacts'
import { isCountedApart } from '../stock/places'
import { rowNow, setCardQty, setStock } from '../stock/stockFacts'
import { hasSameTraits } from '../stock/traits'
import {
  askedDrafts,
  type DraftFacts,
  draftRecord,
  isOutdated,
  pricesSaid,
  promOfferOf,
  putDraft,
  withPriceOnSale,
} from './draftFacts'
import { DRAFT_IDS } from './draftRoutes'
import { PROM_IMPORT_MS, PROM_QUEUE_MS, ROZETKA_STEP_MS } from './publications'

const right = 'listing'
const TARGET = { ids: DRAFT_IDS, shop_id: field.id() }

const suggestions = (address: string, market: 'prom' | 'rozetka') =>
  route(address, { right, query: { ids: field.cut(40_000), shop_id: field.maybe(field.id()) } }, (call) => {
    // Called for its check of the shop alone; the result isn't used.
    marketShop(call, market, call.query.shop_id)
    // Ids without a draft are left out and don't fail the request.
    const drafts = call.query.ids.split(',').flatMap((id) => call.store.listingDraft.get(Number(id)) ?? [])
    // A category already kept in the draft wins; one is suggested from the title only where there
    // is none.
    const items = drafts.map(({ id, title, prom_category, rozetka }) => ({
      id,
      category: (market === 'prom' ? prom_category : rozetka?.category) ?? suggestCategory(market, title),
    }))
    return { items }
  })

/** The stock goes on counting what was sent before, and takes a quantity that was typed since, less what has sold. */
function sendQuantity({ store, at, need }: RouteCall, shop_id: number, draft: DraftFacts): Partial<DraftFacts> {
  // Returns the fields to store in the draft, and may write the stock itself on the way. A draft
  // that was never sent has sentQuantity equal to quantity by default, so it leaves at the next
  // line without touching the stock.
  const { quantity, quantityAt = at, sentQuantity = quantity, promListings, rozetkaListing = '' } = draft
  if (quantity === sentQuantity) return { sentQuantity }
  // What it has become under an earlier article is other goods.
  const sku = rowNow(store, draft.sku)?.id
  // The card in the shop being published to is tried first, then Rozetka's, then those in other
  // Prom shops. Only one that belongs to the present stock row is accepted.
  const listings = [promListings[shop_id] ?? '', rozetkaListing, ...Object.values(promListings)]
  const card = listings.flatMap((id) => store.listing.get(id) ?? []).find((one) => one.sku === sku)
  // Without such a card nothing is written, and the number waits in sentQuantity until a card is
  // added. The right to edit stock is therefore demanded only here.
  if (card) {
    need('stock_edit')
    const why = { at, source: 'manual_edit', note: 'AI-картки' } as const
    // The import itself may have ended only after it was typed.
    const moves = store.ledger
      .where('sku', card.sku)
      .filter(({ created_at, source }) => created_at > quantityAt && source !== 'initial_import')
    const isApart = isCountedApart(store, card.sku)
    // Where the stock was counted or filled up since, that holds. Its moves don't tell which of several cards has sold.
    if (moves.some(({ holder }) => isApart || !holder)) return { sentQuantity: quantity }
    // With 15 typed and 2 sold since, the moves add up to -2 and 13 are left; the result never
    // drops below 0. For goods counted apart no moves remain at this point, so the typed number
    // goes through unchanged.
    const left = Math.max(0, quantity + sumOf(moves, ({ delta }) => delta))
    if (isApart) setCardQty(store, card, left, why)
    else setStock(store, card.sku, left, why)
  }
  return { sentQuantity: quantity }
}

/** Sizes published under one article would be one stock: each would sell the pieces of all. */
function refuseSharedArticle(store: Store, { id, sku, title }: DraftFacts) {
  // Another draft with the same article is allowed if its title shows the same traits; only a
  // differing one is refused.
  const other = store.listingDraft.where('sku', sku).find((one) => one.id !== id && !hasSameTraits(one.title, title))
  if (other)
    refuse(
      409,
      `«${title}» і «${other.title}» мають один артикул ${sku}: залишок у них був би спільний. Дайте кожному свій артикул`,
    )
}

export default [
  suggestions('GET /api/listing/drafts/prom-category/suggest', 'prom'),
  suggestions('GET /api/listing/drafts/rozetka-category/suggest', 'rozetka'),
  route('GET /api/listing/drafts/rozetka-category/search', { right, query: { q: field.cut(200) } }, ({ query }) => ({
    items: searchCategories('rozetka', query.q).map(({ id, name }) => ({ id, name })),
  })),

  route(
    'POST /api/listing/drafts/publish',
    { right, body: { ...TARGET, group_id: field.id(), categories: field.record(field.id(), 5_000) } },
    (call) => {
      const { store, body, at } = call
      const shop = marketShop(call, 'prom', body.shop_id)
      if (!promGroups(shop.id).some(({ id }) => id === body.group_id)) refuse(400, 'Оберіть групу на сайті Prom')
      // Drafts on their way to Prom are left out without a message, and only a request with
      // nothing else in it is refused.
      const drafts = askedDrafts(store, body.ids).filter((draft) => !isGoingToProm(draft))
      if (drafts.length === 0) refuse(409, 'Ці товари вже публікуються на Prom')
      // One title with the word for busy puts the whole batch in the queue.
      const queued = drafts.some(({ title }) => hasWord('busy', title))
      // The batch shares one import id, by which the status route finds its drafts.
      const prom_import_id = randomCode()
      for (const stored of drafts) {
        const onSale = store.listing.get(stored.promListings[shop.id] ?? '')
        const draft = onSale ? stored : withPriceOnSale(store, stored, at)
        if (!draft.price || !draft.sku) refuse(400, `«${draft.title}»: вкажіть ціну й артикул`)
        refuseSharedArticle(store, draft)
        // What is on sale there already gets its new price only from those who may change prices.
        const promOffer = promOfferOf(draft)
        // The right to change prices is needed only if the price would really change. An outdated
        // offer doesn't ask for it, since the Prom step then renews just the texts and keeps the
        // price on sale.
        const isNewPrice = onSale && cardPrice(onSale, call.now).price !== draft.price
        if (isNewPrice && !isOutdated(promOffer, draft.promPrices?.[shop.id], onSale, at)) call.need('prices')
        // Takes this shop's entry out of the stored prices, so that it can be put back or left out
        // below.
        const { [shop.id]: here, ...elsewhere } = stored.promPrices ?? {}
        // An unchanged draft is recognised by being the very same object, so withPriceOnSale must
        // return its argument itself when it has nothing to replace.
        const said = draft === stored ? undefined : pricesSaid(stored)
        const known = onSale ? here : said
        // The other shops get the new texts only when this shop's card is being renewed, and only
        // those shown to the caller. A free import is due after 8 seconds; a busy one waits 15 in
        // the queue and then 8 more, 23 in all.
        putDraft(store, {
          // It keeps its own price, and so goes on following the one on sale, also when a discount there ends.
          ...stored,
          promPrices: known ? { ...elsewhere, [shop.id]: known } : elsewhere,
          ...sendQuantity(call, shop.id, draft),
          status: queued ? 'queued' : 'publishing',
          prom_import_id,
          prom_import_error: queued ? 'Prom зайнятий іншим імпортом' : null,
          published_at: at,
          published_shop_id: shop.id,
          promAlsoTo: onSale
            ? Object.keys(draft.promListings)
                .map(Number)
                .filter((id) => id !== shop.id && call.isShopShown(id))
            : [],
          promOffer,
          prom_category:
            categoryById('prom', body.categories[draft.id]) ?? refuse(400, `«${draft.title}»: оберіть категорію`),
          next: { ...draft.next, prom: later(at, queued ? PROM_QUEUE_MS : PROM_IMPORT_MS) },
        })
      }
      logAction(store, 'product', `AI-картки відправлено на Prom: ${drafts.length}`, at, shop.id)
      return { count: drafts.length, queued }
    },
  ),

  route(
    'GET /api/listing/drafts/publish/status',
    { right, query: { import_id: field.filled(100) } },
    ({ store, query, at }) => {
      // An unknown import id finds no drafts and is answered as done and failed.
      const items = store.listingDraft
        .where('prom_import_id', query.import_id)
        .map((draft) => draftRecord(store, draft, at))
      const done = !items.some(isGoingToProm)
      // The set leaves each status once. A single one is the batch's result, while published
      // beside failed makes it partial.
      const [result = 'failed', ...others] = new Set(items.map(({ status }) => status))
      return { done, status: !done ? 'publishing' : others.length > 0 ? 'partial' : result, items }
    },
  ),

  route(
    'POST /api/listing/drafts/publish/rozetka',
    { right, body: { ...TARGET, categories: field.record(field.object({ id: field.id() }), 5_000) } },
    (call) => {
      const { store, body, at } = call
      const shop = marketShop(call, 'rozetka', body.shop_id)
      const drafts = askedDrafts(store, body.ids)
      // Drafts that can't go are collected with a reason and the rest are still sent, unlike at
      // Prom, where a missing category refuses the request.
      const skipped = []
      for (const draft of drafts) {
        const category = categoryById('rozetka', body.categories[draft.id]?.id)
        const reason = rozetkaSkipReason(draftRecord(store, draft, at)) ?? (category ? null : 'без категорії')
        // Checked only for drafts that would be sent, so a skipped one can't fail the request over
        // its article. A clash here does refuse it.
        if (!reason) refuseSharedArticle(store, draft)
        if (reason) skipped.push({ id: draft.id, reason })
        else
          putDraft(store, {
            ...draft,
            ...sendQuantity(call, shop.id, draft),
            rozetka: { ...draft.rozetka, status: 'queued', error: null, category },
            rozetkaShop: shop.id,
            next: { ...draft.next, rozetka: later(at, ROZETKA_STEP_MS) },
          })
      }
      // Nothing is logged when every draft was skipped, and the answer then has a count of 0 with
      // the reasons.
      const count = drafts.length - skipped.length
      if (count > 0) logAction(store, 'product', `AI-картки відправлено на Rozetka: ${count}`, at, shop.id)
      return { count, skipped }
    },
  ),
]
