import { type ListingDraftRecord, specsOf } from '@/ai_cards/listingDraft'
import { isSameValue } from '@/core/merged'
import { hasColour } from '../catalogue/marketCategories'
import { kyivDay, later } from '../core/days'
import type { Store } from '../core/facts'
import { rounded } from '../core/money'
import { type RouteCall, refuse } from '../core/route'
import { cardPrice, type ListingFacts } from '../stock/cardFacts'

/** The price before the discount, and how much that takes off. */
interface PromOffer {
  price: number
  value: number
}
export type PromPrices = Pick<ListingFacts, 'price' | 'discount'>
export type PromContent = Pick<
  ListingFacts,
  'name' | 'name_ru' | 'description' | 'description_ru' | 'brand' | 'images' | 'image_url'
>

export interface DraftFacts extends Omit<ListingDraftRecord, 'missing'> {
  /** When the Russian version, Prom and Rozetka each take their next step. */
  next: { russian: string | null; prom: string | null; rozetka: string | null }
  /** Whether any of them will: all other drafts cost a request nothing. */
  isWaiting: boolean
  /** The listings that it has become at Prom, by shop. */
  promListings: Record<number, string>
  /** The other shops there that get its present texts and photos too. */
  promAlsoTo?: readonly number[]
  /** What was last sent to Prom: a price typed during the import waits for the next one. */
  promOffer: PromOffer | null
  /** The prices that it has set at Prom, by shop. */
  promPrices?: Record<number, PromPrices>
  /** The texts and photos that it has sent to Prom, by shop: what was changed there since stays. */
  promContent?: Record<number, PromContent>
  /** The quantity that it was last sent with, here or there: one that was typed since is what lies in stock now. */
  sentQuantity?: number
  /** When the quantity was typed. */
  quantityAt?: string
  rozetkaShop: number | null
  /** The listing that it has become at Rozetka. */
  rozetkaListing?: string
  /** The texts and photos that it came there with: nothing changes them from here. */
  rozetkaContent?: PromContent & { specs: Record<string, string> }
  /** What the goods cost as they came there. */
  rozetkaPrice?: number
  /** Made to try a price file. Its goods stay the file's first ones until their batch starts. */
  isTest?: boolean
  /** What the translator wrote: what differs from it is the seller's own. */
  translated?: Pick<ListingDraftRecord, 'title_ru' | 'description_ru' | 'keywords_ru'>
}
declare module '../core/facts' {
  interface Facts {
    listingDraft: DraftFacts
  }
}

export const TRANSLATION_MS = 6_000

export const putDraft = (store: Store, draft: DraftFacts): DraftFacts =>
  store.listingDraft.put({ ...draft, isWaiting: Object.values(draft.next).some(Boolean) })

export const addDraft = (store: Store, known: Partial<DraftFacts>, at: string) =>
  putDraft(store, {
    title: '',
    titles: [],
    description: '',
    characteristics: {},
    keywords: [],
    photos: [],
    source_url: null,
    price: null,
    currency: 'UAH',
    sku: '',
    quantity: 1,
    title_ru: '',
    description_ru: '',
    keywords_ru: [],
    status: 'draft',
    prom_import_id: null,
    prom_import_error: null,
    published_at: null,
    published_shop_id: null,
    prom_category: null,
    prom_discount: null,
    rozetka: null,
    next: { russian: later(at, TRANSLATION_MS), prom: null, rozetka: null },
    isWaiting: true,
    promListings: {},
    promOffer: null,
    rozetkaShop: null,
    translated: { title_ru: '', description_ru: '', keywords_ru: [] },
    ...known,
    id: store.listingDraft.nextId(),
  })

export const contentOf = (draft: DraftFacts): PromContent => ({
  name: draft.title,
  name_ru: draft.title_ru,
  description: draft.description,
  description_ru: draft.description_ru,
  brand: specsOf(draft).Бренд ?? '',
  images: draft.photos,
  image_url: draft.photos[0] ?? '',
})

const lacking = (needs: Record<string, unknown>) => Object.keys(needs).filter((name) => !needs[name])

/** What has become of the goods on sale: their price and pieces change in the stock. */
function rozetkaCard(store: Store, { rozetka, rozetkaListing = '' }: DraftFacts) {
  const listing = store.listing.get(rozetkaListing)
  return listing ? { price: listing.price, active: listing.qty !== 0 && !listing.status } : rozetka?.card
}

const promCard = (store: Store, { promListings, published_shop_id }: DraftFacts) =>
  store.listing.get(promListings[published_shop_id ?? 0] ?? '')

/** The stock changes its price there, and prolongs its discount or takes it away. */
function promNow(store: Store, draft: DraftFacts, at: string) {
  const card = promCard(store, draft)
  if (!card) return {}
  const { price, discount_active } = cardPrice(card, new Date(at))
  const prom_discount = discount_active
    ? { base: card.price, value: rounded(card.price - price), until: card.discount?.until }
    : null
  return { prom_price: price, prom_discount }
}

export function draftRecord(store: Store, stored: DraftFacts, at: string): ListingDraftRecord {
  const draft = withPriceOnSale(store, stored, at)
  const {
    next: _next,
    isWaiting: _isWaiting,
    isTest: _isTest,
    promListings,
    promAlsoTo: _alsoTo,
    promOffer: _offer,
    promPrices: _prices,
    promContent: _content,
    sentQuantity: _quantity,
    quantityAt: _quantityAt,
    rozetkaShop: _shop,
    rozetkaListing: _listing,
    rozetkaPrice: _rozetkaPrice,
    rozetkaContent,
    translated: _translated,
    ...record
  } = draft
  const specs = specsOf(draft)
  const problems = lacking({
    ціна: draft.price,
    артикул: draft.sku,
    фото: draft.photos.length,
    опис: draft.description,
  })
  return {
    ...record,
    ...promNow(store, draft, at),
    prom_shops: Object.keys(promListings)
      .map(Number)
      .filter((id) => store.listing.get(promListings[id] ?? '')),
    missing: lacking({
      колір: specs.Колір || !hasColour(draft.title, draft.prom_category ?? undefined),
      бренд: specs.Бренд,
    }),
    rozetka: {
      ...draft.rozetka,
      card: rozetkaCard(store, draft),
      problems,
      ...(rozetkaContent && { is_outdated: !isSameValue(rozetkaContent, { ...contentOf(draft), specs }) }),
    },
  }
}

export const askedDraft = (store: Store, id: number) =>
  store.listingDraft.get(id) ?? refuse(404, 'Чернетку не знайдено')

export function askedDrafts(store: Store, ids: readonly number[]): DraftFacts[] {
  if (ids.length === 0) refuse(400, 'Оберіть товари')
  return [...new Set(ids)].map((id) => askedDraft(store, id))
}

export function refuseDemo({ user }: Pick<RouteCall, 'user'>) {
  if (user.is_demo) refuse(403, 'У демо-акаунті чернетки не зберігаються')
}

/** The crossed-out price, while it is above the price. */
export function oldPriceOf({ price, rozetka }: DraftFacts): number | null {
  const old = rozetka?.price_old
  return old && price && old > price ? old : null
}

export function promOfferOf(draft: DraftFacts): PromOffer {
  const price = oldPriceOf(draft) ?? draft.price ?? 0
  return { price, value: rounded(price - (draft.price ?? 0)) }
}

/** What a draft says while its goods are sent at the price that they have on sale. */
export function pricesSaid(draft: DraftFacts): PromPrices {
  const { price, value } = promOfferOf(draft)
  return { price, discount: value ? { type: 'amount', value, until: '' } : null }
}

/** What a card costs at Prom now, as a draft would offer it. */
export function offerOn(card: ListingFacts, at: string): PromOffer {
  return { price: card.price, value: rounded(card.price - cardPrice(card, new Date(at)).price) }
}

/**
 * The draft says what it has said before, and the stock has changed the price there since: that one stays. A discount
 * that is over or was taken away comes back, as the draft's line promises.
 */
export function isOutdated(offer: PromOffer, set: PromPrices | undefined, listing: ListingFacts, at: string): boolean {
  const { price, discount } = listing
  const isDiscounted = discount && discount.until >= kyivDay(at)
  if (!set || (price === set.price && (!isDiscounted || isSameValue(discount, set.discount)))) return false
  return isSameValue(offer, { price: set.price, value: set.discount?.value ?? 0 })
}

/** What the goods cost where they are on sale, unless another price was typed here since they were sent there. */
export function withPriceOnSale(store: Store, draft: DraftFacts, at: string): DraftFacts {
  // On its way to a further shop it has no card there yet.
  const atProm = promCard(store, draft) ?? store.listing.get(Object.values(draft.promListings)[0] ?? '')
  const atRozetka = store.listing.get(draft.rozetkaListing ?? '')
  const card = atProm ?? atRozetka
  const isChangedThere = atProm
    ? isOutdated(promOfferOf(draft), draft.promPrices?.[atProm.shop_id], atProm, at)
    : atRozetka && draft.price === draft.rozetkaPrice
  if (!card || !isChangedThere) return draft
  const { price, original_price } = cardPrice(card, new Date(at))
  return { ...draft, price, rozetka: { ...draft.rozetka, price_old: original_price } }
}
