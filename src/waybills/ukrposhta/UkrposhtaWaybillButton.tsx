import { useState } from 'react'
import { dotted } from '@/core/format'
import { CARRIER_ICONS } from '@/core/vocab/delivery'
import { newParcel } from '@/orders/owes'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Note } from '@/ui_kit/Note'
import { MorphSpinner } from '@/ui_kit/spinners'
import type { CarrierPartProps } from '../carrierParts'
import { CarrierAccessLink } from '../form/CarrierAccessLink'
import { useWaybillAttempt } from '../form/useWaybillAttempt'
import { makeOneWaybill } from '../oneWaybill'
import { orderTotal, parcelAddress } from '../recipient'
import { UnpaidNote } from '../UnpaidNote'
import { requestUkrposhtaWaybill } from '../waybillData'
import '../waybills.css'
import './ukrposhta.css'

/** A Ukrposhta waybill in one click, from what the order says of its buyer. */
export default function UkrposhtaWaybillButton({ order }: CarrierPartProps) {
  const [number, setNumber] = useState('')
  const { isMaking, problem, attempt } = useWaybillAttempt(order)
  const { name, phone, address } = parcelAddress(order)

  const handleCreate = () =>
    attempt(async () => {
      if (!name || !phone || !address)
        throw new Error("Бракує даних отримувача (ім'я / телефон / адреса). Перевір замовлення.")
      const made = await makeOneWaybill(order, (meant) =>
        requestUkrposhtaWaybill(meant, {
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
      <Note tone="positive">
        <b>ТТН Укрпошти створено: {number}</b>
        <p>Отримувач: {name}</p>
      </Note>
    )
  const { isUnpaid } = newParcel(order)
  const { src, size } = CARRIER_ICONS.UP
  return (
    <div className="wb-panel">
      <UnpaidNote order={order} />
      <Button
        kind="primary"
        className="wb-create up-create"
        data-dim={isUnpaid || undefined}
        disabled={isMaking}
        onClick={handleCreate}
      >
        {isMaking ? <MorphSpinner size={16} /> : <img src={src} alt="" width={size} height={size} />}
        {isMaking ? 'Створюю ТТН…' : 'Виписати ТТН Укрпошта'}
      </Button>
      {name && <p className="kx-hint">Отримувач: {dotted(name, phone)}</p>}
      <ErrorNote>{problem}</ErrorNote>
      <CarrierAccessLink order={order} carrier="ukrposhta" />
    </div>
  )
}
