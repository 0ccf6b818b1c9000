import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import { normalizePhoneUa, orderNoLabel } from '@/core/format'
import { type OrderDetail, type OrderRecord, parcelRecipient } from '@/orders/order'
import { newParcel, owes } from '@/orders/owes'

const MOST = 5

/** Other orders of the buyer that can go in the same parcel: what it collects for them is no price of this one. */
export function JoinableOrders({ order, className }: { order: OrderDetail; className: string }) {
  const phone = normalizePhoneUa(parcelRecipient(order).phone)
  const asked = { marketplace: 'all', days: 30, page: 1, page_size: 20, search: phone }
  const { data } = useRead(phone ? at('/api/orders/list', asked) : null)
  const isOpen = (one: OrderRecord) =>
    one.id !== order.id && !one.ttn && owes(one).sum > 0 && newParcel(one).collects > 0
  const others = data?.items.filter(isOpen).slice(0, MOST) ?? []
  if (others.length === 0) return null
  return (
    <p className={className}>
      Це післяплата й за {others.map(orderNoLabel).join(', ')}? Впишіть туди цей самий номер ТТН, і ціна цього
      замовлення не зміниться.
    </p>
  )
}
