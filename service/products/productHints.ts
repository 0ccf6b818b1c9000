/*
 * Builds the overview's warning about Prom discounts that are about to end, or no hint at all when
 * there are none. It keeps to the shops on screen and to tracked cards without a status.
 */
import { pluralUk } from '@/core/format'
import type { SetupHint } from '@/core/hints'
import { endingDiscounts } from '../stock/endingDiscounts'
import { type Call, isTracked } from './listings'

export function productHints({ store, now, isShopShown }: Call): SetupHint[] {
  const cards = endingDiscounts(store, now).filter(
    (card) => isShopShown(card.shop_id) && isTracked(store, card) && !card.status,
  )
  // Counts articles, not cards: one article in two cabinets is one discount to renew.
  const count = new Set(cards.map(({ sku }) => sku)).size
  if (count === 0) return []
  return [
    {
      id: 'products_discount_ending',
      section: 'overview',
      severity: 'warning',
      // Short, and the number first: a phone shows one line of it.
      title: `${count} ${pluralUk(count, 'знижка Prom закінчується', 'знижки Prom закінчуються', 'знижок Prom закінчуються')}`,
      description: 'продовжіть їх усі разом',
      cta_label: 'Показати',
      cta_action: 'filter:products:discount_ending',
      dismissable: true,
    },
  ]
}
