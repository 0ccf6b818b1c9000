import { useCallback, useState } from 'react'
import { useIsGone } from '@/core/useIsGone'
import { type CardQtyConflict, shownSku } from '../stock'
import type { Outcome } from '../stockList'

/** Quantities refused because their cards differ: each is asked about, one after another. */
export function useQtyConflicts(tell: (outcome: Outcome) => void) {
  const [waiting, setWaiting] = useState<readonly CardQtyConflict[]>([])
  const isGone = useIsGone()
  const add = useCallback(
    (next: CardQtyConflict) => {
      if (isGone.current)
        tell({ ok: false, msg: `${shownSku(next.sku)}: на картках різна кількість, залишок не змінено` })
      else setWaiting((known) => [...known.filter(({ sku }) => sku !== next.sku), next])
    },
    [tell, isGone],
  )
  return { first: waiting.at(0), add, dropFirst: () => setWaiting(([, ...later]) => later) }
}
