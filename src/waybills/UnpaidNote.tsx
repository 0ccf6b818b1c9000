import type { OrderDetail } from '@/orders/order'
import { newParcel, unpaidText } from '@/orders/owes'
import { AskForPayment } from '@/payments/AskForPayment'
import { Note } from '@/ui_kit/Note'

/** Above a button that sends the parcel at one press. */
export const UnpaidNote = ({ order }: { order: OrderDetail }) =>
  newParcel(order).isUnpaid && (
    <Note tone="warning">
      <b>{unpaidText(order)}</b>. Не виписуй ТТН поки не надійде оплата.
      <AskForPayment order={order} />
    </Note>
  )
