import { sendEvent } from '@/core/events'
import { notMine } from '@/core/notMine'
import type { OrderDetail } from './order'

/** Beside the words that money for the order waits to be credited: the account where it does. */
export function CreditLink({ order: { uncredited_at: account } }: { order: OrderDetail }) {
  const whose = notMine('bank', 'зробити це')
  if (whose || !account) return whose
  const { shop_id: shopId, provider } = account
  return (
    <button type="button" className="kx-op-link" onClick={() => sendEvent('open-incomings', { shopId, provider })}>
      Відкрити «Звірку» →
    </button>
  )
}
