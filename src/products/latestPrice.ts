import { useRef } from 'react'
import { knownToUser } from '@/core/api/ownEdits'
import { writeRecord } from '@/core/api/writeRecord'
import { merged, ownChanges } from '@/core/merged'
import { ChangedMeanwhile, differences, type Fact } from '@/core/seen'
import type { CardKey, MarketplaceCardRecord } from '@/stock/stock'
import { priceRowKey } from '@/stock/stock'
import { cardIn } from '@/stock/stockData'
import { type FormWords, overKnown } from '@/ui_kit/saveForm'
import { hasPrice, type PriceForm, type PriceRequest } from './pricing'
import { sendPrice } from './pricingData'

export type CardPrice = Pick<MarketplaceCardRecord, keyof CardKey | 'price' | 'original_price'> &
  Partial<Pick<MarketplaceCardRecord, 'discount_active' | 'discount'>>

const beforeDiscount = ({ price, original_price }: CardPrice) =>
  (original_price ?? 0) > (price ?? 0) ? String(original_price) : 'без знижки'
const DISCOUNT: readonly Fact<CardPrice>[] = [['Ціна до знижки', beforeDiscount]]

/** `sku`: the article of its stock row. */
export const cardPrice = (card: CardKey, sku: string) => cardIn(sku, card, 'price', (now): CardPrice => now)

/** Sends what `requestOf` makes of the card as it is now. */
export function savePrice(card: CardPrice, sku: string, requestOf: (now: CardPrice) => Promise<PriceRequest>) {
  let request: PriceRequest = {}
  return writeRecord(cardPrice(card, sku), {
    async send(_, now) {
      request = await requestOf(now)
      await sendPrice(card, request)
    },
    // The same discount again may have been for its last day alone.
    isDone: (after, before) => hasPrice(after, request) && !(request.discount_value && hasPrice(before, request)),
  })
}

interface PriceFields<T> {
  card: CardPrice
  startOf: (card: CardPrice) => T
  setForm: (form: T) => void
}
/**
 * `latest` gives what a price form may send: a colleague's newer price stays where the user has typed none. A form
 * that stays after saving has `begun` anew with what it sent.
 */
export function useLatestPrice<T extends Omit<PriceForm, 'oldPrice'>>(fields: PriceFields<T>) {
  const seen = useRef(fields.card)
  return async function latest(typed: T, now: CardPrice, begun?: T): Promise<T> {
    const { card, startOf, setForm } = fields
    const known = knownToUser(`price:${priceRowKey(card)}`, seen.current, now)
    const opened = startOf(known)
    // A card tells of no discount in numbers: the one in the field counts, also when it was saved before.
    const { discount, unit, until } = typed
    const form = { ...opened, ...ownChanges(begun ?? startOf(seen.current), typed), discount, unit, until }
    const started = form.isProm && !form.discount.trim() ? differences(DISCOUNT, known, now) : []
    // A price that goes without a discount ends the running one, and this one the user has not seen.
    if (started.length > 0) {
      seen.current = now
      setForm(merged(opened, form, startOf(now)).value)
      throw new ChangedMeanwhile(started, now)
    }
    return overKnown({ opened, typed: form, names: { price: 'Ціна' } as FormWords<T>['names'] }, startOf(now))
  }
}
