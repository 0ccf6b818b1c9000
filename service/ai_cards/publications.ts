/*
 * Moves drafts through translation and through publishing at Prom and Rozetka, one timed step
 * after another. advanceDrafts looks at the due time kept for each party in the draft's next, runs
 * that party's step, and saves the change together with the time of the following step. A step
 * decides by the status stored in the draft where it stands, so a saved draft is all that is
 * needed to go on. Cards are created or renewed in the closing step of each market, after
 * obstacleOf has found nothing in the way.
 */
import { specsOf } from '@/ai_cards/listingDraft'
import { normKey } from '@/core/format'
import { isSameValue, merged } from '@/core/merged'
import { keepOwnPrice } from '../catalogue/feedFacts'
import { addDays, kyivDay, later } from '../core/days'
import type { Due } from '../core/due'
import type { Store } from '../core/facts'
import { hasWord } from '../core/played'
import { shopUnheardText } from '../shops/cabinets'
import { cardsOf, isOwnCard, renewCard } from '../stock/cardFacts'
import { addCard } from '../stock/cardLinks'
import { rowNow, type StockFacts, setStock } from '../stock/stockFacts'
import {
  contentOf,
  type DraftFacts,
  isOutdated,
  offerOn,
  oldPriceOf,
  type PromContent,
  type PromPrices,
  promOfferOf,
  putDraft,
  withPriceOnSale,
} from './draftFacts'
import { inRussian } from './playedWriter'

export const PROM_QUEUE_MS = 15_000
export const PROM_IMPORT_MS = 8_000
export const ROZETKA_STEP_MS = 5_000
const MODERATION_MS = 40_000
const DISCOUNT_DAYS = 30

/** Own goods that came with a price file without quantities: nobody has counted them yet. */
const isUncounted = (store: Store, { id, qty }: StockFacts) =>
  qty === 0 && store.ledger.where('sku', id).length === 0 && cardsOf(store, id).some(isOwnCard)

/** Goods that are in stock already keep their quantity. */
function goodsOf(store: Store, draft: DraftFacts, at: string) {
  // May write to the stock, so it is called only while a card is being added. Goods nobody has
  // counted take the draft's number as their first stock; without a stock row the draft's own
  // article and number are used.
  const row = rowNow(store, draft.sku)
  const told = draft.sentQuantity ?? draft.quantity
  const known =
    row && isUncounted(store, row) ? setStock(store, row.id, told, { at, source: 'initial_import' })?.row : row
  return { sku: known?.id ?? draft.sku, qty: known?.qty ?? told }
}

/**
 * Returns the first reason found, or null. isNew is false when the draft has a card in that shop
 * already, because that card bears the same article and would block its own renewal.
 */
function obstacleOf(store: Store, draft: DraftFacts, marketplace: 'prom' | 'rozetka', shop_id: number, isNew = true) {
  if (!store.shop.get(shop_id)) return 'Магазин видалено'
  const unheard = shopUnheardText(store, { shop_id, marketplace })
  if (unheard) return unheard
  if (hasWord('rejected', draft.title)) return 'Майданчик відхилив товар: назва порушує правила розміщення'
  if (!draft.price || !draft.sku) return 'У товару немає ціни або артикула'
  const isTaken =
    isNew &&
    store.listing
      .where('marketplace', marketplace)
      .some((card) => card.shop_id === shop_id && normKey(card.orig_sku ?? card.sku) === normKey(draft.sku))
  return isTaken ? `У магазині вже є товар з артикулом ${draft.sku}. Вкажіть інший артикул` : null
}

/** What changes in the draft, and how long it is until the step after this one. */
type Step = (store: Store, draft: DraftFacts, at: string) => Partial<DraftFacts> & { waitMs?: number }

const translate: Step = (_store, draft) => {
  const translated = {
    title_ru: inRussian(draft.title).slice(0, 110),
    description_ru: inRussian(draft.description),
    keywords_ru: draft.keywords.map(inRussian),
  }
  // The merge gets the previous translation as its base, the present fields and the fresh
  // translation. On a first run the present fields are the base as well. The fresh result is
  // stored as translated, to be the base next time.
  const { title_ru, description_ru, keywords_ru } = draft
  const now = { title_ru, description_ru, keywords_ru }
  return { ...merged(draft.translated ?? now, now, translated).value, translated }
}

/** Its card in that shop with the draft's present texts and photos; what was changed at Prom since stays. */
function rewordedAt(store: Store, draft: DraftFacts, shop_id: number) {
  // Gives a falsy result when the shop has no card for this draft, which callers have to check. It
  // saves nothing itself; that is left to renewCard.
  const card = store.listing.get(draft.promListings[shop_id] ?? '')
  const known = draft.promContent?.[shop_id] ?? {}
  return card && { ...card, ...merged<Partial<PromContent>>(known, contentOf(draft), card).value }
}

/**
 * A queued draft only becomes publishing here and waits PROM_IMPORT_MS. The next call does the
 * import, and its result has no waitMs, which ends the sequence.
 */
const stepAtProm: Step = (store, draft, at) => {
  if (draft.status === 'queued')
    return { status: 'publishing', prom_import_error: null, published_at: at, waitMs: PROM_IMPORT_MS }
  const shop_id = draft.published_shop_id ?? 0
  const earlier = store.listing.get(draft.promListings[shop_id] ?? '')
  const obstacle = obstacleOf(store, draft, 'prom', shop_id, !earlier)
  if (obstacle) return { status: 'failed', prom_import_error: obstacle }

  // Missing photos don't stop the import: the card is still made or renewed, and the draft ends as
  // partial with a message.
  const hasPhotos = draft.photos.length > 0
  const done = {
    status: hasPhotos ? 'published' : 'partial',
    prom_import_error: hasPhotos ? null : 'Товар створено без фото',
  } as const
  const content = contentOf(draft)
  const promContent = { ...draft.promContent, [shop_id]: content }
  // The price there is that shop's own.
  for (const other of draft.promAlsoTo ?? []) {
    const card = rewordedAt(store, draft, other)
    if (card) renewCard(store, card)
    promContent[other] = content
  }
  const reworded = rewordedAt(store, draft, shop_id)
  // The offer fixed when publishing was asked for takes precedence, so a price edited while the
  // draft waited isn't sent by this import.
  const sent = draft.promOffer ?? promOfferOf(draft)
  // When the offer is outdated, only the texts and photos are renewed; discount, price and stored
  // prices are left alone.
  if (reworded && isOutdated(sent, draft.promPrices?.[shop_id], reworded, at)) {
    renewCard(store, reworded)
    return { ...done, promContent }
  }

  const { price, value } = sent
  const until = addDays(kyivDay(at), DISCOUNT_DAYS)
  // Goods whose discount runs in another shop are to cost the same here when it ends.
  const running = Object.values(draft.promListings)
    .map((id) => store.listing.get(id))
    .find((card) => !earlier && value && card?.discount && isSameValue(sent, offerOn(card, at)))?.discount
  // A discount running in another shop is copied with its own end date. A new one lasts
  // DISCOUNT_DAYS from the Kyiv day, and an offer without a discount value has null.
  const prices: PromPrices = { price, discount: running ?? (value ? { type: 'amount', value, until } : null) }
  if (reworded) keepOwnPrice(store, reworded, price)
  const listing = reworded
    ? renewCard(store, { ...reworded, ...prices })
    : addCard(store, { ...content, ...prices, ...goodsOf(store, draft, at), shop_id, marketplace: 'prom' }, at, {
        category: draft.prom_category?.name ?? '',
      })
  // For a first card in this shop, prices that the publish route stored for it are kept; otherwise
  // the ones just sent are recorded as what the shop was given.
  return {
    ...done,
    prom_discount: value ? { base: price, value, until: prices.discount?.until } : null,
    promListings: { ...draft.promListings, [shop_id]: listing.id },
    promPrices: { ...draft.promPrices, [shop_id]: (!earlier && draft.promPrices?.[shop_id]) || prices },
    promContent,
  }
}

/**
 * Goes from queued to creating, then to created, and adds the card on a third call once
 * MODERATION_MS is over. Obstacles are checked on both later calls, because the shop may be
 * removed or the article taken during the wait.
 */
const stepAtRozetka: Step = (store, draft, at) => {
  const { rozetka } = draft
  const shop_id = draft.rozetkaShop ?? 0
  if (rozetka?.status === 'queued') return { rozetka: { ...rozetka, status: 'creating' }, waitMs: ROZETKA_STEP_MS }
  const error = obstacleOf(store, draft, 'rozetka', shop_id)
  if (error) return { rozetka: { ...rozetka, status: 'failed', error } }
  if (rozetka?.status === 'creating') return { rozetka: { ...rozetka, status: 'created' }, waitMs: MODERATION_MS }

  const offered = withPriceOnSale(store, draft, at)
  const [price, old_price] = [offered.price ?? 0, oldPriceOf(offered)]
  const offer = { ...contentOf(draft), ...goodsOf(store, draft, at), price, old_price }
  const category = rozetka?.category?.name ?? ''
  const { id: rozetkaListing } = addCard(store, { ...offer, shop_id, marketplace: 'rozetka' }, at, { category })
  const rozetkaContent = { ...contentOf(draft), specs: specsOf(draft) }
  // The status stays created. promo_at is set only if there is an old price to show, and otherwise
  // cleared.
  return {
    rozetkaListing,
    rozetkaContent,
    rozetkaPrice: price,
    rozetka: { ...rozetka, promo_at: old_price ? at : null },
  }
}

/**
 * The order counts when several parties are due in one pass: the market steps get the draft as
 * translation has left it.
 */
const STEPS = [
  ['russian', translate],
  ['prom', stepAtProm],
  ['rozetka', stepAtRozetka],
] as const

/**
 * A step that is late is caught up in the same call, because the next time is reckoned from due
 * and not from at. A Rozetka draft due at 12:00:00 is next due at 12:00:05 and 12:00:45, so a run
 * at 12:01:00 takes all three steps. Times are compared as text and must share one format.
 */
export const advanceDrafts: Due = ({ store, at }) => {
  for (let draft of store.listingDraft.where('isWaiting', true))
    for (const [party, step] of STEPS)
      for (let due = draft.next[party]; due && due <= at; due = draft.next[party]) {
        // waitMs is split off so that it isn't stored in the draft. Without it the party's next
        // time becomes null and the inner loop ends.
        const { waitMs, ...change } = step(store, draft, at)
        // The saved draft replaces the loop's variable, as the following step has to see the new
        // status and times.
        draft = putDraft(store, {
          ...draft,
          ...change,
          next: { ...draft.next, [party]: waitMs ? later(due, waitMs) : null },
        })
      }
}
