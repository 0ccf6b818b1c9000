import { Check, Copy } from 'lucide-react'
import { useChoice } from '@/core/api/useChoices'
import { Pill } from '@/ui_kit/Pill'
import { useCopied } from '@/ui_kit/useCopied'
import { rowExpiry } from '../expiry'
import { holdRows } from '../rowPlaces'
import { articleText, isNoSkuKey, listedQty, type MasterStockRecord } from '../stock'
import { saveOnOrder } from '../stockData'

export function SkuChip({ sku }: { sku: string }) {
  const { isCopied, copy } = useCopied(1_200)
  if (!sku || isNoSkuKey(sku)) return <span>{articleText(sku)}</span>
  const title = isCopied ? 'Скопійовано!' : 'Копіювати артикул'
  return (
    <span className="stock-sku">
      <span>{articleText(sku)}</span>
      <button type="button" className="stk-quiet" title={title} aria-label={title} onClick={() => copy(sku)}>
        {isCopied ? <Check size={12} /> : <Copy size={12} />}
      </button>
    </span>
  )
}

export function StockExpiryPill({ it }: { it: MasterStockRecord }) {
  const expiry = rowExpiry(it)
  if (!expiry) return null
  if (expiry.tone === 'neutral') return <span>{expiry.text}</span>
  return (
    <Pill tone={expiry.tone} title={expiry.hint}>
      {expiry.text}
    </Pill>
  )
}

export function PriceListMark({ it: { price_list, qty, own_qty } }: { it: MasterStockRecord }) {
  if (!price_list) return null
  const kept = [price_list.keeps_qty && 'залишок', price_list.keeps_price && 'ціну'].filter(Boolean).join(' і ')
  if (!kept) return null
  const listed = listedQty(qty, own_qty)
  const here = listed > 0 ? `, у постачальника ${listed} шт` : ''
  const text = `${kept.charAt(0).toUpperCase()}${kept.slice(1)} веде прайс «${price_list.name}»${here}`
  return (
    <Pill tone="info" title={`${text}. Змінити або відвʼязати можна в «Постачальниках»`}>
      {text}
    </Pill>
  )
}

/** Goods that are brought only once somebody has ordered them. */
export function OnOrderToggle({ it }: { it: MasterStockRecord }) {
  const { value: isOn, choose } = useChoice(`on-order:${it.sku}`, it.on_order, (on) => saveOnOrder(it.sku, on), {
    notice: 'Позначку не збережено',
  })
  function flip() {
    holdRows()
    void choose(!isOn)
  }

  if (it.on_order_auto)
    return (
      <Pill tone="info" title="На Prom цей товар має наявність «Під замовлення»">
        під замовлення
      </Pill>
    )
  if (isOn)
    return (
      <button
        type="button"
        className="kx-pill"
        data-tone="info"
        title="Під замовлення: не буде в «Що докупити» й «Закінчується». Натисніть, щоб зняти"
        onClick={flip}
      >
        під замовлення ×
      </button>
    )
  if ((it.qty ?? 0) > 0) return null
  return (
    <span className="kx-oo-hint">
      <button
        type="button"
        className="stk-quiet"
        data-dotted
        title="Везете товар після замовлення? Позначте — і він не буде в «Що докупити» й «Закінчується»"
        onClick={flip}
      >
        під замовлення?
      </button>
    </span>
  )
}
