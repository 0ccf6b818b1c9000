import { Pencil } from 'lucide-react'
import { useState } from 'react'
import { errorText, namedFields } from '@/core/api/failures'
import { decimalComma, parseAmount } from '@/core/format'
import { useKept } from '@/core/unsaved'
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

export function OwnPriceEditor({ feedId, offer, toast }: OfferControlProps) {
  const { offer_id, own_price, target_price, currency } = offer
  const shown = decimalComma(own_price ?? '')
  const [text, setText, dropText] = useKept(`own-price:${feedId}:${offer_id}`, shown)
  const [isEditing, setEditing] = useState(text !== shown)
  const isOwn = own_price !== null
  const lacksRate = target_price === null && currency !== 'UAH'

  function close() {
    setEditing(false)
    dropText()
  }
  function handleSubmit() {
    const price = parseAmount(text)
    if (text.trim() && price === null) return toast({ ok: false, text: 'Вкажіть число' })
    setEditing(false)
    saveOwnPrice(feedId, offer_id, price).then(
      () => dropText(text),
      (problem) => {
        setEditing(true)
        toast({ ok: false, text: errorText(problem, namedFields) })
      },
    )
  }

  if (isEditing)
    return (
      <InlineForm
        label="Ваша ціна"
        placeholder="авто"
        inputMode="decimal"
        text={text}
        onText={setText}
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
