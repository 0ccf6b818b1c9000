import { Pencil } from 'lucide-react'
import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { namedFields } from '@/core/api/fieldRefusals'
import { decimalComma, parseAmount } from '@/core/format'
import { useKeptChanges } from '@/core/useKeptChanges'
import { overLatest } from '@/ui_kit/ownChanges'
import { formatOfferMoney } from '../feeds/feedTexts'
import type { Toast } from '../feeds/SuppliersToast'
import type { SupplierOfferRecord } from '../supplierFeed'
import { InlineForm } from './InlineForm'
import { saveOwnPrice } from './offersData'

export interface OfferControlProps {
  feedId: number
  offer: SupplierOfferRecord
  toast: Toast
}

const LABEL = 'Ваша ціна'

export function OwnPriceEditor({ feedId, offer, toast }: OfferControlProps) {
  const { offer_id, own_price, target_price, currency } = offer
  const stored = { price: decimalComma(own_price ?? '') }
  const { form, opened, isTyped, change, drop, giveUp } = useKeptChanges(`own-price:${feedId}:${offer_id}`, stored)
  const [isEditing, setEditing] = useState(isTyped)
  const isOwn = own_price !== null
  const lacksRate = target_price === null && currency !== 'UAH'

  function close() {
    setEditing(false)
    giveUp()
  }
  async function save() {
    // The list is as fresh as the offers: what was typed may have waited for days.
    const { whole } = await overLatest({ opened, typed: form, read: async () => stored, names: { price: LABEL } })
    await saveOwnPrice(feedId, offer_id, parseAmount(whole.price))
    drop()
  }
  function handleSubmit() {
    // The list may be older than what a colleague has set since.
    if (!isTyped) return close()
    if (form.price.trim() && parseAmount(form.price) === null) return toast({ ok: false, msg: 'Вкажіть число' })
    setEditing(false)
    save().catch((problem) => {
      setEditing(true)
      toast({ ok: false, msg: errorText(problem, namedFields) })
    })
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
      title={isOwn ? 'Ваша ціна (вручну) — натисніть, щоб змінити' : hint}
      onClick={() => setEditing(true)}
    >
      {lacksRate ? 'задати' : formatOfferMoney(target_price)}
      {isOwn && <Pencil size={11} />}
    </button>
  )
}
