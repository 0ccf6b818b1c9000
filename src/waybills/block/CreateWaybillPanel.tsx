import { type ReactElement, useEffect, useState } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { useShops } from '@/core/shop'
import { CARRIERS } from '@/core/vocab/carriers'
import { OrderDoubt } from '@/orders/OrderDoubt'
import { fulfillingShop, orderFacts } from '@/orders/order'
import { type ParcelDoubt, parcelDoubts, wayAfterCancelling } from '@/orders/parcelDoubts'
import { noteRead } from '@/orders/readDoubts'
import { SelectField } from '@/ui_kit/Field'
import { Note } from '@/ui_kit/Note'
import { type CarrierChoice, carrierChoice, deliveryName, openWays } from '../carrierChoice'
import {
  type CarrierPartProps,
  meestWaybillButton,
  rozetkaDeliveryBlock,
  ukrposhtaWaybillButton,
} from '../carrierParts'
import { otherOrdersText } from '../typedSum'
import { NpQuickPanel } from './NpQuickPanel'

void rozetkaDeliveryBlock.fetch()
void ukrposhtaWaybillButton.fetch()
void meestWaybillButton.fetch()

/** Each carrier's panel says in its own words what isn't paid; the wish to cancel stands above all steps. */
const TOLD_ELSEWHERE: readonly ParcelDoubt['about'][] = ['unpaid', 'asks_to_cancel']

export function CreateWaybillPanel(props: CarrierPartProps) {
  const { order } = props
  const doubts = parcelDoubts(order)
  const others = otherOrdersText(order)
  useEffect(() => noteRead(order))
  // That it is cancelled, the next step says.
  if (orderFacts(order).isCanceled) return <p className="kx-hint">{wayAfterCancelling(order)}</p>
  return (
    <>
      {doubts
        .filter(({ about }) => !TOLD_ELSEWHERE.includes(about))
        .map(({ about, text }) => (
          <Note key={about} tone="warning">
            <OrderDoubt order={order} text={text} />
          </Note>
        ))}
      {doubts[0]?.about !== 'impossible' && <CarrierPanel {...props} />}
      {others && <p className="kx-hint">{others}</p>}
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
