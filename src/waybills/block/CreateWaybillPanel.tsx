import { type ReactElement, useState } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { useShops } from '@/core/shop'
import { CARRIERS } from '@/core/vocab/carriers'
import { fulfillingShop, orderFacts } from '@/orders/order'
import { canceledText, parcelDoubt } from '@/orders/parcelDoubt'
import { SelectField } from '@/ui_kit/Field'
import { Note } from '@/ui_kit/Note'
import { type CarrierChoice, carrierChoice, deliveryName, openWays } from '../carrierChoice'
import {
  type CarrierPartProps,
  meestWaybillButton,
  rozetkaDeliveryBlock,
  ukrposhtaWaybillButton,
} from '../carrierParts'
import { NpQuickPanel } from './NpQuickPanel'

void rozetkaDeliveryBlock.fetch()
void ukrposhtaWaybillButton.fetch()
void meestWaybillButton.fetch()

export function CreateWaybillPanel(props: CarrierPartProps) {
  const { order } = props
  if (orderFacts(order).isCanceled) return <Note tone="warning">{canceledText(order)}</Note>
  const doubt = parcelDoubt(order)
  return (
    <>
      {doubt && <Note tone="warning">{doubt}</Note>}
      <CarrierPanel {...props} />
    </>
  )
}

/** The way to a waybill that fits the order's delivery, or the one that is chosen here. */
function CarrierPanel(props: CarrierPartProps) {
  const ways = openWays(props.order, fulfillingShop(props.order, useShops().shops))
  const [chosen, setChosen] = useState('')
  const way = ways.find((one) => one === chosen) ?? carrierChoice(props.order)
  return (
    <>
      {ways.length > 1 && (
        <SelectField
          label="Перевізник"
          value={way}
          options={ways.map((one) => [one, CARRIERS[one].label] as const)}
          onChange={setChosen}
        />
      )}
      <WayPanel {...props} way={way} />
    </>
  )
}

function WayPanel({ way, ...props }: CarrierPartProps & { way: CarrierChoice }): ReactElement {
  switch (way) {
    case 'epicentr_cabinet':
      return (
        <p className="kx-hint">
          Доставка «{deliveryName(props.order)}». Накладну створіть у кабінеті Епіцентру — номер зʼявиться тут сам за
          кілька хвилин.
        </p>
      )
    case 'rozetka_delivery':
    case 'nova_poshta_by_rozetka':
      return <LazyPart part={rozetkaDeliveryBlock} {...props} carrier={1} />
    case 'meest_by_rozetka':
      return <LazyPart part={rozetkaDeliveryBlock} {...props} carrier={4} />
    case 'ukrposhta':
      return <LazyPart part={ukrposhtaWaybillButton} {...props} />
    case 'meest':
      return <LazyPart part={meestWaybillButton} {...props} />
    case 'nova_poshta':
      return <NpQuickPanel {...props} />
  }
}
