import { useState } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { mayTellSum } from '@/waybills/toldSum'
import { toldSumDialog } from '../cardParts'
import type { OrderDetail } from '../order'

/** The way back for what was said of a parcel's sum. */
export function ToldSumLink({ order }: { order: OrderDetail }) {
  const [isOpen, setOpen] = useState(false)
  if (!mayTellSum(order)) return null
  return (
    <>
      <button type="button" className="ocard-link" onClick={() => setOpen(true)}>
        Змінити
      </button>
      {isOpen && <LazyPart part={toldSumDialog} order={order} onClose={() => setOpen(false)} />}
    </>
  )
}
