import { decimalComma, normKey } from '@/core/format'
import { channelColor, channelLabel } from '@/core/vocab/channels'
import { type CardKey, isNoSkuKey, type MarketplaceCardRecord, priceRowKey, type SkuLinkRecord } from './stock'

/** What can be done with one card of a stock row. */

const OWN_LABELS: Readonly<Record<string, string>> = { woocommerce: 'WooCommerce', manual: 'Свої' }
export const cardChannel = (marketplace: string) => ({
  label: OWN_LABELS[marketplace] ?? (channelLabel(marketplace) || '—'),
  color: channelColor(marketplace),
})

const isAt = ({ marketplace, shop_id, product_id }: CardKey, ...marketplaces: string[]) =>
  marketplaces.includes(marketplace) && Boolean(shop_id && product_id)

export const hasContentEditor = (card: CardKey) => isAt(card, 'prom')
/** While the stock is not shared. */
export const hasOwnQty = (card: CardKey) => isAt(card, 'prom', 'rozetka', 'kasta')
export const mayDetach = (card: CardKey, groupSize: number, isLinked: boolean) =>
  isAt(card, 'prom', 'rozetka') && (groupSize > 1 || isLinked)

export const hasDiscount = ({ price, original_price }: MarketplaceCardRecord) =>
  price !== null && original_price !== null && original_price > price

export const linkOf = (links: readonly SkuLinkRecord[], card: CardKey) =>
  links.find((link) => priceRowKey(link) === priceRowKey(card))

/** The card's article at its marketplace, where that is not the row's. */
export function foreignArticle(link: SkuLinkRecord | undefined, sku: string): string | null {
  if (!link?.orig_sku || isNoSkuKey(link.master_sku)) return null
  return normKey(link.orig_sku) === normKey(sku) ? null : link.orig_sku
}

/** The links of a row whose cards it does not list itself. */
export const unlistedLinks = (links: readonly SkuLinkRecord[], sku: string, cards: readonly CardKey[]) =>
  links.filter(
    (link) =>
      normKey(link.master_sku) === normKey(sku) && !cards.some((card) => priceRowKey(card) === priceRowKey(link)),
  )

/** What the dialog for all cards begins with. Where they differ, one card's price isn't meant for the others. */
export function startingPrice(cards: readonly MarketplaceCardRecord[]): string {
  const [price, ...others] = new Set(cards.map((card) => card.price))
  return others.length > 0 ? '' : decimalComma(price ?? '')
}

type InBothLanguages = Record<'uk' | 'ru', string>

/** What goes to Prom, a request for each language: also of the one that is out of sight by now. */
export const changedContent = (opened: InBothLanguages, titles: InBothLanguages, descriptions: InBothLanguages) =>
  (['uk', 'ru'] as const).flatMap((language) => {
    // A title that nobody has touched may have been changed elsewhere since.
    const name = (titles[language] !== opened[language] && titles[language].trim()) || null
    const description = descriptions[language].trim() || null
    return name || description ? { language, name, description } : []
  })
