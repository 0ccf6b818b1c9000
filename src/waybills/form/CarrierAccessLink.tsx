import { type ShopEditorFocus, sendEvent } from '@/core/events'
import { canDo } from '@/core/rights'
import { type ShopRecord, useShops } from '@/core/shop'
import { fulfillingShop, type OrderDetail } from '@/orders/order'

interface Step {
  card: ShopEditorFocus
  label: string
}
/** What a ФОП has to do first, before a carrier makes its waybills. */
const FIRST_STEPS = {
  ukrposhta({ has_ukrposhta, has_ukrposhta_sender }: ShopRecord): Step | null {
    if (!has_ukrposhta) return { card: 'ukrposhta', label: 'Підключити Укрпошту →' }
    return has_ukrposhta_sender ? null : { card: 'ukrposhta_sender', label: 'Заповнити відправника Укрпошти →' }
  },
  meest({ has_meest, has_meest_sender }: ShopRecord): Step | null {
    if (!has_meest) return { card: 'meest', label: 'Підключити Meest →' }
    return has_meest_sender ? null : { card: 'meest', label: 'Заповнити відправника Meest →' }
  },
}

interface Props {
  order: OrderDetail
  carrier: keyof typeof FIRST_STEPS
}
/** To the carrier's card in the settings of the ФОП that ships the order; nothing once it can send. */
export function CarrierAccessLink({ order, carrier }: Props) {
  const shop = fulfillingShop(order, useShops().shops)
  const step = shop && canDo('settings') ? FIRST_STEPS[carrier](shop) : null
  if (!shop || !step) return null
  const handlePress = () => sendEvent('open-shops', { shopId: shop.id, focus: step.card, isErrand: true })
  return (
    <button type="button" className="wb-link" onClick={handlePress}>
      {step.label}
    </button>
  )
}
