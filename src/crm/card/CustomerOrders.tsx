import PhoneCallsList from '@/conversations/PhoneCallsList'
import { dotted } from '@/core/format'
import { formatShortDateTime } from '@/core/time'
import { useMoneyFormat } from '@/core/useMoneyFormat'
import { channelColor, channelLabel } from '@/core/vocab/channels'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { ItemThumbs } from '@/orders/OrderBadges'
import { Pill } from '@/ui_kit/Pill'
import { type CustomerDetail, type CustomerOrderSummary, cabinetOrderAddress, statusOf } from '../customer'

export const CustomerOrders = ({ customer: { phone, orders = [] } }: { customer: CustomerDetail }) => (
  <>
    {phone && <PhoneCallsList phone={phone} />}
    {orders.length === 0 && <p className="kx-waiting">Замовлень не знайдено</p>}
    {orders.map((order) => (
      <OrderRow key={`${order.marketplace} ${order.id}`} order={order} />
    ))}
  </>
)

function OrderRow({ order }: { order: CustomerOrderSummary }) {
  const { money } = useMoneyFormat()
  const { marketplace, items_count, first_item_name } = order
  const cabinet = cabinetOrderAddress(order)
  return (
    <article className="buyer-order" data-canceled={isCanceledStatus(order.status) || undefined}>
      <ItemThumbs images={order.preview_images} count={items_count} size={40} />
      <div>
        <div className="crm-row">
          <Pill color={channelColor(marketplace)}>{channelLabel(marketplace)}</Pill>
          {cabinet && (
            <a className="kx-mono" href={cabinet} target="_blank" rel="noopener noreferrer">
              #{order.id}
            </a>
          )}
          <span>{formatShortDateTime(order.date_created)}</span>
        </div>
        {first_item_name && (
          <p className="buyer-order-goods" title={first_item_name}>
            {first_item_name}
            {items_count > 1 && ` +${items_count - 1}`}
          </p>
        )}
        <p>{dotted(statusOf(order), order.delivery_option_name)}</p>
      </div>
      <b>{money(order.price)}</b>
    </article>
  )
}
