import { useCallback, useState } from 'react'
import { useIsGone } from '@/core/useIsGone'
import { type QtyConflict, shownSku } from '../stock'
import type { Outcome } from '../stockList'

/** Typed quantities that need an answer: each is asked about, one after another. */
export function useQtyConflicts(tell: (outcome: Outcome) => void) {
  const [waiting, setWaiting] = useState<readonly QtyConflict[]>([])
  const isGone = useIsGone()
  const add = useCallback(
    (next: QtyConflict) => {
      const reason = 'cards' in next ? 'на картках різна кількість' : `залишок тим часом став ${next.now ?? '—'} шт`
      if (isGone.current) tell({ ok: false, msg: `${shownSku(next.sku)}: ${reason}, введене не збережено` })
      else setWaiting((known) => [...known.filter(({ sku }) => sku !== next.sku), next])
    },
    [tell, isGone],
  )
  return { first: waiting.at(0), add, dropFirst: () => setWaiting(([, ...later]) => later) }
}
