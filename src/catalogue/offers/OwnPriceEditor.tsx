import { Pencil } from 'lucide-react'
import { useState } from 'react'
import { namedFields } from '@/core/api/fieldRefusals'
import { parseAmount } from '@/core/format'
import { canDo } from '@/core/rights'
import { useRecordForm } from '@/ui_kit/useRecordForm'
import { formatOfferMoney } from '../feeds/feedTexts'
import type { Toast } from '../feeds/SuppliersToast'
import type { SupplierOfferRecord } from '../supplierFeed'
import { InlineForm } from './InlineForm'
import { offerPrice, ownPriceOf, saveOwnPrice } from './offersData'

export interface OfferControlProps {
  feedId: number
  offer: SupplierOfferRecord
  toast: Toast
}

const LABEL = 'Ваша ціна'

export function OwnPriceEditor({ feedId, offer, toast }: OfferControlProps) {
  const { offer_id, target_price, currency } = offer
  const { form, isTyped, change, save, isBusy, giveUp } = useRecordForm(offerPrice(feedId, offer), ownPriceOf(offer), {
    names: { price: LABEL },
    send: ({ price }) => saveOwnPrice(feedId, offer_id, parseAmount(price)),
    otherwise: namedFields,
    notice: 'Ціну не збережено',
  })
  const [isEditing, setEditing] = useState(isTyped)
  const ownPrice = parseAmount(form.price)
  const isOwn = ownPrice !== null
  const lacksRate = !isOwn && target_price === null && currency !== 'UAH'

  function close() {
    setEditing(false)
    giveUp()
  }
  async function handleSubmit() {
    // The list may be older than what a colleague has set since.
    if (!isTyped) return close()
    if (form.price.trim() && !isOwn) return toast({ ok: false, msg: 'Вкажіть число' })
    setEditing(false)
    if (!(await save())) setEditing(true)
  }

  if (isEditing)
    return (
      <InlineForm
        label={LABEL}
        placeholder="авто"
        inputMode="decimal"
        text={form.price}
        isTyped={isTyped}
        onText={(price) => change({ price })}
        onSubmit={handleSubmit}
        onCancel={close}
      />
    )
  const hint = lacksRate
    ? `Ціна постачальника в ${currency} — задайте свою ціну в гривнях`
    : 'Ціна з націнкою — натисніть, щоб задати свою'
  return (
    <button
      type="button"
      className="offer-price"
      data-own={isOwn || undefined}
      disabled={isBusy || !canDo('prices')}
      title={isOwn ? 'Ваша ціна (вручну) — натисніть, щоб змінити' : hint}
      onClick={() => setEditing(true)}
    >
      {lacksRate ? 'задати' : formatOfferMoney(ownPrice ?? target_price)}
      {isOwn && <Pencil size={11} />}
    </button>
  )
}
