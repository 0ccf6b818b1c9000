import { useState } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { notMine } from '@/core/notMine'
import type { OrderDetail } from './order'
import { bankIncomings } from './screenParts'

/** Beside the words that money for the order waits to be credited: the account where it does. */
export function CreditLink({ order: { uncredited_at: account } }: { order: OrderDetail }) {
  const [isOpen, setOpen] = useState(false)
  const whose = notMine('bank', 'зробити це')
  if (whose || !account) return whose
  return (
    <>
      <button type="button" className="kx-op-link" onClick={() => setOpen(true)}>
        Відкрити «Звірку» →
      </button>
      {isOpen && (
        <LazyPart
          part={bankIncomings}
          shopId={account.shop_id}
          provider={account.provider}
          onClose={() => setOpen(false)}
        />
      )}
    </>
  )
}
