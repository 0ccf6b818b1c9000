import { useRef } from 'react'
import { merged } from '@/core/merged'
import { ChangedMeanwhile, differences, type Fact, readBefore } from '@/core/seen'
import type { CardKey, MarketplaceCardRecord } from '@/stock/stock'
import { readCard } from '@/stock/stockData'
import { type FieldNames, overLatest } from '@/ui_kit/ownChanges'
import type { PriceForm } from './pricing'

export type CardPrice = Pick<MarketplaceCardRecord, keyof CardKey | 'price' | 'original_price'> &
  Partial<Pick<MarketplaceCardRecord, 'discount_active'>>

const beforeDiscount = ({ price, original_price }: CardPrice) =>
  (original_price ?? 0) > (price ?? 0) ? String(original_price) : 'без знижки'
const DISCOUNT: readonly Fact<CardPrice>[] = [['Ціна до знижки', beforeDiscount]]

interface PriceFields<T> {
  card: CardPrice
  /** The article of its stock row. */
  sku: string
  startOf: (card: CardPrice) => T
  setForm: (form: T) => void
}
/**
 * `latest` gives what a price form may send: a colleague's newer price stays where the user has typed none. A form that
 * stays after saving calls `startAnew`: else its own price would pass for a colleague's the next time.
 */
export function useLatestPrice<T extends Pick<PriceForm, 'isProm' | 'price' | 'discount'>>(fields: PriceFields<T>) {
  const seen = useRef(fields.card)
  const readNow = () => readBefore(readCard(fields.sku, fields.card))
  async function latest(form: T): Promise<T> {
    const { startOf, setForm } = fields
    const now = await readNow()
    if (!now) return form
    const opened = startOf(seen.current)
    const started = form.isProm && !form.discount.trim() ? differences(DISCOUNT, seen.current, now) : []
    // A price that goes without a discount ends the running one, and this one the user has not seen.
    if (started.length > 0) {
      seen.current = now
      setForm(merged(opened, form, startOf(now)).value)
      throw new ChangedMeanwhile(started, now)
    }
    const read = async () => startOf(now)
    return (await overLatest({ opened, typed: form, read, names: { price: 'Ціна' } as FieldNames<T> })).whole
  }
  async function startAnew() {
    seen.current = (await readNow().catch(() => undefined)) ?? seen.current
  }
  return { latest, startAnew }
}
