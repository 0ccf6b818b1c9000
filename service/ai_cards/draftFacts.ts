import { type ListingDraftRecord, specsOf } from '@/ai_cards/listingDraft'
import { kyivDay, later } from '../core/days'
import type { Store } from '../core/facts'
import { type RouteCall, refuse } from '../core/route'
import type { ListingFacts } from '../stock/cardFacts'

/** The price before the discount, and how much that takes off. */
export interface PromOffer {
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

const lacking = (needs: Record<string, unknown>) => Object.keys(needs).filter((name) => !needs[name])

/** What has become of the goods on sale: their price and pieces change in the stock. */
function rozetkaCard(store: Store, { rozetka, rozetkaListing = '' }: DraftFacts) {
  const listing = store.listing.get(rozetkaListing)
  return listing ? { price: listing.price, active: listing.qty !== 0 && !listing.status } : rozetka?.card
}

/** Its discount is prolonged there too, taken away, or over. */
function promDiscount(store: Store, { prom_discount, promListings, published_shop_id }: DraftFacts, at: string) {
  const listing = store.listing.get(promListings[published_shop_id ?? 0] ?? '')
  if (!prom_discount || !listing) return prom_discount
  const until = listing.discount?.until ?? ''
  return until >= kyivDay(at) ? { ...prom_discount, until } : null
}

export function draftRecord(store: Store, draft: DraftFacts, at: string): ListingDraftRecord {
  const {
    next: _next,
    isWaiting: _isWaiting,
    promListings: _listings,
    promOffer: _offer,
    promPrices: _prices,
    promContent: _content,
    sentQuantity: _quantity,
    quantityAt: _quantityAt,
    rozetkaShop: _shop,
    rozetkaListing: _listing,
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
    prom_discount: promDiscount(store, draft, at),
    missing: lacking({ колір: specs.Колір, бренд: specs.Бренд }),
    rozetka: { ...draft.rozetka, card: rozetkaCard(store, draft), problems },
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
