import { useState } from 'react'
import { useOwnEdits } from '@/core/api/ownEdits'
import { useWrite } from '@/core/api/useWrite'
import { shiftDay } from '@/core/dayTexts'
import { formatPercent } from '@/core/figures'
import { decimalComma, dotted, formatUah, parseAmount } from '@/core/format'
import { isSameValue, merged } from '@/core/merged'
import { kyivToday } from '@/core/time'
import { useUnsaved } from '@/core/unsaved'
import { EndingDiscount } from '@/products/EndingDiscount'
import { type CardPrice, cardPrice, savePrice, useLatestPrice } from '@/products/latestPrice'
import {
  buyerPreview,
  type DiscountUnit,
  type PriceForm,
  ROZETKA_OLD_PRICE,
  saveRequest,
  unitProfit,
} from '@/products/pricing'
import { usePricingContext } from '@/products/pricingData'
import type { MarketplaceCardRecord } from '@/stock/stock'
import { onlyAmount, signedAmount } from '@/stock/typed'
import { MobileDateField } from '../controls'
import { haptic } from '../native'
import { MarketplaceName } from '../screen_kit/MarketplaceName'
import { Choice, TextField } from '../screen_kit/pieces'
import { marketplaceLabel } from '../vocab'
import { SavePrice } from './SavePrice'

const UNITS = [
  ['amount', '₴'],
  ['percent', '%'],
] as const
const DISCOUNT_DAYS = 30

interface Props {
  sku: string
  listing: MarketplaceCardRecord
  onSaving: () => void
  onSaved: () => void
}

function startingForm({ marketplace, price, original_price, discount_active }: CardPrice) {
  const isProm = marketplace === 'prom'
  // Only Prom tells of a discount that runs; without one, what is crossed out there is no price of the goods.
  const isReduced = isProm ? discount_active : (original_price ?? 0) > (price ?? 0)
  const crossedOut = isReduced ? original_price : null
  return {
    isProm,
    price: decimalComma((isProm && crossedOut) || price || ''),
    old: decimalComma((!isProm && crossedOut) || ''),
    discount: '',
    unit: 'amount' as DiscountUnit,
    until: shiftDay(kyivToday(), DISCOUNT_DAYS),
  }
}

const formOf = (typed: ReturnType<typeof startingForm>): PriceForm => ({ ...typed, oldPrice: parseAmount(typed.old) })

export function ListingPriceEditor({ sku, listing, onSaving, onSaved }: Props) {
  // The list may not have been read again since the user's own last price.
  const card = useOwnEdits(cardPrice(listing, sku).key, listing)
  const [typed, setTyped] = useState(() => startingForm(card))
  const [saved, setSaved] = useState(typed)
  useUnsaved(!isSameValue(typed, saved))
  const change = (changed: Partial<typeof typed>) => setTyped({ ...typed, ...changed })
  const form = formOf(typed)
  const latest = useLatestPrice({ card, startOf: startingForm, setForm: setTyped })
  const hasDiscount = form.isProm && (parseAmount(form.discount) ?? 0) > 0
  const writing = useWrite()
  const [isDiscounted, setDiscounted] = useState(form.isProm && Boolean(card.discount_active))

  async function save() {
    onSaving()
    let sent = typed
    await savePrice(listing, sku, async (stored) => {
      sent = await latest(typed, stored, saved)
      const request = saveRequest(formOf(sent), 'Вкажіть дату закінчення знижки')
      if (typeof request === 'string') throw new Error(request)
      // It would stay in the field as if it were saved.
      if (typed.old !== saved.old && parseAmount(typed.old) && !request.price_old)
        throw new Error('Стара ціна має бути більшою за ціну продажу')
      // A price above the crossed-out one has ended it.
      if (!request.price_old) sent = { ...sent, old: '' }
      return request
    })
    // With a colleague's newer price: the old one in the field would pass for the user's own next time.
    setTyped((later) => merged(typed, later, sent).value)
    setSaved(sent)
    haptic()
    setDiscounted(hasDiscount)
    onSaved()
  }

  return (
    <section
      className="ph-card ph-stack"
      data-kept
      aria-label={`${marketplaceLabel(listing.marketplace)} ${listing.shop_name ?? ''}`}
    >
      <p className="ph-hint ph-cut pw-listing-head">
        <MarketplaceName marketplace={listing.marketplace} /> {listing.shop_name}
      </p>
      <div className="ph-two">
        <TextField
          label={form.isProm ? 'Базова ціна' : 'Ціна продажу'}
          inputMode="decimal"
          value={typed.price}
          onChange={(text) => change({ price: signedAmount(text) })}
        />
        {form.isProm ? (
          <TextField
            label="Знижка (опц.)"
            inputMode="decimal"
            placeholder="0"
            value={typed.discount}
            onChange={(text) => change({ discount: onlyAmount(text) })}
          >
            <Choice
              label="Вид знижки"
              look="switch"
              options={UNITS}
              value={typed.unit}
              onChange={(unit) => change({ unit })}
            />
          </TextField>
        ) : listing.marketplace === 'rozetka' ? null : (
          <TextField
            label="Стара ціна (опц.)"
            inputMode="decimal"
            placeholder="0"
            value={typed.old}
            onChange={(text) => change({ old: signedAmount(text) })}
          />
        )}
      </div>
      {listing.marketplace === 'rozetka' && <p className="ph-hint">{ROZETKA_OLD_PRICE}</p>}
      {hasDiscount && (
        <div className="pw-field">
          <span>Знижка діє до</span>
          <MobileDateField label="Знижка діє до" value={typed.until} onChange={(until) => change({ until })} />
        </div>
      )}
      {isDiscounted && !hasDiscount && <EndingDiscount price={card.price} />}
      <Earnings listing={listing} price={buyerPreview(form)?.price} />
      <SavePrice writing={writing} onSave={save} />
    </section>
  )
}

function Earnings({ listing, price }: { listing: MarketplaceCardRecord; price: number | undefined }) {
  const { data, isLoading } = usePricingContext(listing)
  const { cost_price: cost = null, commission_pct: commission = null } = data ?? {}
  // In place of both lines: they would push the next card's fields away from under the finger.
  if (isLoading)
    return (
      <>
        <p className="ph-hint">Рахую прибуток…</p>
        <b>&nbsp;</b>
      </>
    )
  if (cost === null && commission === null) return null
  const left = price && commission !== null && cost !== null ? unitProfit(price, commission, cost) : null
  const known = [
    cost !== null && `Собівартість ${formatUah(cost)}`,
    commission !== null && `Комісія ${formatPercent(commission)}`,
  ]
  return (
    <>
      <p className="ph-hint">{dotted(...known)}</p>
      {cost === null && <p className="ph-hint">Прибуток: вкажіть собівартість</p>}
      {left && (
        <b data-ink={left.profit >= 0 ? 'green' : 'red'}>
          Прибуток з продажу: {formatUah(left.profit)} ({formatPercent(left.profitPct)})
        </b>
      )}
    </>
  )
}
