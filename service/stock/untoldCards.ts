import { pluralUk } from '@/core/format'
import { endOutage, tellSyncError } from '../automations/outages'
import { HOUR, kyivClock, kyivDay, later, MINUTE, shownDay } from '../core/days'
import type { Due } from '../core/due'
import type { Store } from '../core/facts'
import { endedKeyText } from '../shops/endedKeys'
import { cardLabel, cardsOf, heldAt, isUntold, type ListingFacts, pushQty } from './cardFacts'
import { partsOf, rowNow } from './stockFacts'

const placesOfCards = (cards: readonly ListingFacts[]) => [...new Set(cards.map(cardLabel))]

/** The marketplaces that have not taken yet how many are left of these goods. */
export const untoldPlaces = (store: Store, skus: readonly string[]): string[] =>
  placesOfCards(
    skus
      .flatMap((sku) => partsOf(store, rowNow(store, sku)?.id ?? sku))
      .flatMap(({ sku }) => cardsOf(store, sku))
      .filter((card) => isUntold(store, card)),
  )

const OUTAGE = 'stock'
const PAUSE = 10 * MINUTE

/** Else a marketplace that was down for a moment would go on selling what is gone. */
export const tellCardsAgain: Due = ({ store, at }) => {
  // Hidden goods are left to their marketplaces.
  const untold = store.listing.all().filter((card) => isUntold(store, card) && !store.stock.get(card.sku)?.is_hidden)
  if (untold.length === 0) return endOutage(store, OUTAGE)
  const { since, tried_at, ...known } = store.outage.get(OUTAGE) ?? { id: OUTAGE, since: at }
  if (tried_at && tried_at > later(at, -PAUSE)) return
  const left = untold.filter((card) => pushQty(store, [card], heldAt(card) ?? 0).failed.length > 0)
  if (left.length === 0) return endOutage(store, OUTAGE)
  store.outage.put({ ...known, since, tried_at: at })
  // Of a dead key the seller hears by itself.
  const unexplained = left.filter((card) => endedKeyText(store, card.shop_id, card.marketplace) === null)
  if (since > later(at, -HOUR) || unexplained.length === 0) return
  const goods = new Set(unexplained.map(({ sku }) => sku)).size
  const began = kyivDay(since) === kyivDay(at) ? kyivClock(since) : shownDay(since)
  const text = `Не приймають нових залишків з ${began}: ${placesOfCards(unexplained).join(', ')}. ${goods} ${pluralUk(goods, 'товар продається', 'товари продаються', 'товарів продаються')} там за старою кількістю. Kordyx передасть нову, щойно її зможуть прийняти.`
  tellSyncError(store, OUTAGE, { rights: ['stock'], text }, at)
}
