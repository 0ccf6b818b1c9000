import { sendEvent } from '@/core/events'
import { canSeeBank } from '@/core/rights'
import type { OrderDetail } from './order'

/** Beside the words that money for the order waits to be credited: the account where it does. */
export function CreditLink({ order: { uncredited_at: account } }: { order: OrderDetail }) {
  if (!account || !canSeeBank()) return null
  const { shop_id: shopId, provider } = account
  return (
    <button type="button" className="kx-op-link" onClick={() => sendEvent('open-incomings', { shopId, provider })}>
      Відкрити «Звірку» →
    </button>
  )
}
