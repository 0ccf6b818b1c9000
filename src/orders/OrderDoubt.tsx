import { sendEvent } from '@/core/events'
import { notMine } from '@/core/notMine'
import type { OrderDetail } from './order'
import { newParcel } from './owes'

/** What is said of an order. Where that is money that waits to be credited, the account is one press away. */
export const OrderDoubt = ({ order, text }: { order: OrderDetail; text: string }) => (
  <>
    {text} {text === newParcel(order).doubt && <CreditLink account={order.uncredited_at} />}
  </>
)

function CreditLink({ account }: { account: OrderDetail['uncredited_at'] }) {
  const whose = notMine('bank', 'зробити це')
  if (whose || !account) return whose
  const { shop_id: shopId, provider } = account
  return (
    <button type="button" className="kx-op-link" onClick={() => sendEvent('open-incomings', { shopId, provider })}>
      Відкрити «Звірку» →
    </button>
  )
}
