import type { ReactElement } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { orderFacts } from '@/orders/order'
import { canceledText, parcelDoubt } from '@/orders/parcelDoubt'
import { Note } from '@/ui_kit/Note'
import { carrierChoice, deliveryName } from '../carrierChoice'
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

/** The way to a waybill that fits the order's delivery. */
function CarrierPanel(props: CarrierPartProps): ReactElement {
  switch (carrierChoice(props.order)) {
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
