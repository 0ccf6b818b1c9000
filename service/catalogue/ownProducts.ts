import { type ManualProductRecord, qtyToSell as offeredQty } from '@/catalogue/manualProduct'
import { isLandingOpen, projectsOf } from '../ads/adFacts'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import { cardsOf, isOwnCard, type ListingFacts } from '../stock/cardFacts'
import { articleOf, sharingArticle } from '../stock/cardLinks'
import { kitsWith } from '../stock/kitFacts'
import { isStockShared, qtyOnShelf, qtyToSell } from '../stock/places'

/**
 * An own product is a card of the channel `manual` under a stock row, which holds its quantity and cost. One with sizes
 * is a card for each size, and this record of what they share.
 */
interface SizedProductFacts
  extends Pick<
    ManualProductRecord,
    'id' | 'shop_id' | 'name_uk' | 'name_ru' | 'sku' | 'price' | 'description' | 'images'
  > {
  /** `hasOwnPrice`: it stays as it is when the product's price changes, also where both are the same now. */
  sizes: { size: string; card: string; hasOwnPrice?: boolean }[]
}
declare module '../core/facts' {
  interface Facts {
    sizedProduct: SizedProductFacts
  }
}

export interface OwnProduct {
  record: ManualProductRecord
  /** One for each of the record's variations, or the only one. */
  cards: ListingFacts[]
}

export function figuresOf(store: Store, card: ListingFacts) {
  const row = store.stock.get(card.sku)
  return { qty: Math.max(0, qtyOnShelf(store, row) ?? 0), cost_price: row?.cost_price ?? null }
}

/** An extra, where a price list tells what his supplier has. */
function offeredOf(store: Store, { sku }: ListingFacts): Pick<ManualProductRecord, 'qty_to_sell'> {
  const row = store.stock.get(sku)
  return row?.listed_qty ? { qty_to_sell: Math.max(0, qtyToSell(store, row) ?? 0) } : {}
}

const sharingOf = (store: Store, cards: readonly ListingFacts[]) => ({
  shared_with: [...new Set(cards.flatMap((card) => sharingArticle(store, card)).map(({ shop_id }) => shop_id))],
  is_on_marketplaces: isStockShared(store) && cards.some(({ sku }) => !cardsOf(store, sku).every(isOwnCard)),
  // Few are: the list of all goods says it of them alone.
  ...(cards.some(({ sku }) => kitsWith(store, sku).length > 0) && { is_in_kit: true }),
  ...(cards.some(({ sku }) => isAdvertised(store, sku) && cardsOf(store, sku).every((one) => cards.includes(one))) && {
    has_landing: true,
  }),
})
const isAdvertised = (store: Store, sku: string) =>
  store.adProject.all().length > 0 && projectsOf(store, sku).some(({ id }) => isLandingOpen(store.landing.get(id)))

function plainProduct(store: Store, card: ListingFacts): OwnProduct {
  const images = card.images ?? (card.image_url ? [card.image_url] : [])
  const record = {
    id: card.product_id,
    shop_id: card.shop_id,
    name_uk: card.name,
    name_ru: card.name_ru ?? null,
    sku: articleOf(card) || null,
    price: card.price || null,
    ...figuresOf(store, card),
    ...offeredOf(store, card),
    description: card.description ?? null,
    images,
    image_url: images[0] ?? null,
    variations: [],
    ...sharingOf(store, [card]),
  }
  return { record, cards: [card] }
}

function sizedProduct(store: Store, { sizes, ...shared }: SizedProductFacts): OwnProduct {
  const cards: ListingFacts[] = []
  const variations: ManualProductRecord['variations'] = []
  for (const { size, card: id, hasOwnPrice } of sizes) {
    const card = store.listing.get(id)
    if (!card) continue
    const price = hasOwnPrice || card.price !== (shared.price ?? 0) ? card.price : null
    cards.push(card)
    variations.push({ size, sku: articleOf(card), price, ...figuresOf(store, card), ...offeredOf(store, card) })
  }
  const qty = sumOf(variations, (one) => one.qty)
  const isListed = variations.some(({ qty_to_sell }) => qty_to_sell !== undefined)
  const qty_to_sell = isListed ? sumOf(variations, offeredQty) : undefined
  const known = { qty, qty_to_sell, cost_price: null, image_url: shared.images[0] ?? null, ...sharingOf(store, cards) }
  return { record: { ...shared, ...known, variations }, cards }
}

/** The newest first. */
export function ownProducts(store: Store): OwnProduct[] {
  const sized = store.sizedProduct.all().map((one) => sizedProduct(store, one))
  const ofSizes = new Set(sized.flatMap(({ cards }) => cards))
  const plain = store.listing.where('marketplace', 'manual').filter((card) => !ofSizes.has(card))
  return [...sized, ...plain.map((card) => plainProduct(store, card))].sort((a, b) => b.record.id - a.record.id)
}

export const withoutCosts = (record: ManualProductRecord): ManualProductRecord => ({
  ...record,
  cost_price: null,
  variations: record.variations.map((size) => ({ ...size, cost_price: null })),
})

/** The card that sells a product, or one of its sizes; nothing where the size is missing or unknown. */
export function cardToSell({ record, cards }: OwnProduct, variationSku: string | null | undefined) {
  if (record.variations.length === 0) return variationSku ? undefined : cards[0]
  return cards[record.variations.findIndex(({ sku }) => sku === variationSku)]
}

/** A line of an order, at the card's own price. */
export const lineOfCard = (card: ListingFacts, quantity: number) => ({
  sku: card.sku,
  channel_sku: articleOf(card),
  name: card.name,
  image_url: card.image_url,
  price: card.price,
  quantity,
})
