import { useState } from 'react'
import { CARRIER_ICONS } from '@/core/delivery'
import { MorphSpinner } from '@/ui_kit/spinners'
import type { CarrierPartProps } from '../carrierParts'
import { makeWaybill } from '../oneWaybill'
import { Problem } from '../Problem'
import { orderTotal, parcelAddress } from '../recipient'
import { useWaybillAttempt } from '../useWaybillAttempt'
import { createUkrposhtaWaybill } from '../waybillData'
import '../waybills.css'
import './ukrposhta.css'

/** A Ukrposhta waybill in one click, from what the order says of its buyer. */
export default function UkrposhtaWaybillButton({ order }: CarrierPartProps) {
  const [number, setNumber] = useState('')
  const { isMaking, problem, attempt } = useWaybillAttempt(order)

  const handleCreate = () =>
    attempt(async () => {
      const { name, phone, address } = parcelAddress(order)
      if (!name || !phone || !address)
        throw new Error("Бракує даних отримувача (ім'я / телефон / адреса). Перевір замовлення.")
      const made = await makeWaybill(order.id, () =>
        createUkrposhtaWaybill({
          order_pk: order.id,
          recipient_name: name,
          recipient_phone: phone,
          recipient_address: address,
          declared_price: orderTotal(order),
          description: `Замовлення #${order.id}`,
        }),
      )
      setNumber(made?.barcode || made?.uuid || '')
    })

  if (number)
    return (
      <div className="wb-result" role="status">
        <b>ТТН Укрпошти створено: {number}</b>
      </div>
    )
  const isUnpaid = order.payment_status === 'unpaid'
  const { src, size } = CARRIER_ICONS.UP
  return (
    <div className="wb-panel">
      {isUnpaid && (
        <p className="wb-warning">
          <b>Клієнт ще не оплатив</b>. Не виписуй ТТН поки не надійде оплата.
        </p>
      )}
      <button
        type="button"
        className="kx-btn primary wb-create up-create"
        data-dim={isUnpaid || undefined}
        disabled={isMaking}
        onClick={handleCreate}
      >
        {isMaking ? <MorphSpinner size={16} /> : <img src={src} alt="" width={size} height={size} />}
        {isMaking ? 'Створюю ТТН…' : 'Виписати ТТН Укрпошта'}
      </button>
      <Problem>{problem}</Problem>
    </div>
  )
}
