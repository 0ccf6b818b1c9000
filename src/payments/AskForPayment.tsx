import { canDo } from '@/core/rights'
import { useShops } from '@/core/shop'
import type { OrderDetail } from '@/orders/order'
import { owes } from '@/orders/owes'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { CardLinkOutcome } from './order/MoneyButtons'
import { useOrderMoney } from './order/useOrderMoney'
import { isPaidThere } from './prepayment'
import './order/order.css'

/** Where a parcel has to wait for the buyer's money: the quickest way to it. The card's "Оплата" has all of them. */
export function AskForPayment({ order }: { order: OrderDetail }) {
  const shop = useShops().shops?.find(({ id }) => id === order.shop_id)
  const money = useOrderMoney(order)
  if (owes(order).askable === 0 || isPaidThere(order) || !canDo('chat_reply')) return null
  if (!(shop?.has_requisites || shop?.has_acquire)) return null
  return (
    <div className="opay-ask">
      <Button
        kind="primary"
        isBusy={money.isSending || money.isMakingLink}
        busyLabel="Надсилаю…"
        onClick={shop.has_requisites ? money.askInChat : money.askByCard}
      >
        Надіслати посилання на оплату →
      </Button>
      {money.done && (
        <p className="opay-said" role="status">
          {money.done}
        </p>
      )}
      <ErrorNote error={money.error ?? money.linkError} />
      {money.link && <CardLinkOutcome link={money.link} />}
    </div>
  )
}
