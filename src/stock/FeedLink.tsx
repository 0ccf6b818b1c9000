import { useState } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { canDo } from '@/core/rights'

const catalogFeedDialog = loadable(() => import('./imports/CatalogFeedDialog'))

/** Words about the seller's own file of goods, which lead to its address. */
export function FeedLink({ children }: { children: string }) {
  const [isOpen, setOpen] = useState(false)
  if (!canDo('bulk_export')) return children
  return (
    <>
      <button type="button" className="kx-op-link" onClick={() => setOpen(true)}>
        {children}
      </button>
      {isOpen && <LazyPart part={catalogFeedDialog} onClose={() => setOpen(false)} />}
    </>
  )
}
