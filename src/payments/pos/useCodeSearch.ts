import { useState } from 'react'
import { CODE_WAITS, useUntilAnswered } from '@/core/api/useUntilAnswered'
import { findSellable } from '@/stock/sellableData'
import { findScanned } from '@/stock/soldGoods'
import type { SellableItem } from '@/stock/stock'

/** Finds the goods that a scanned code or a typed name means. Without a network the code waits, and is found later. */
export function useCodeSearch(shopId: number | undefined, tell: (problem: string | null) => void) {
  const untilAnswered = useUntilAnswered(() => tell(CODE_WAITS))
  /** Searches on their way. The same code may be scanned twice. */
  const [open] = useState(() => new Set<Promise<unknown>>())
  return {
    async find(code: string): Promise<SellableItem | undefined> {
      const search = untilAnswered(() => findScanned(code, (text) => findSellable(text, 5, shopId)))
      open.add(search)
      try {
        return await search
      } finally {
        open.delete(search)
        // The line may say that this code waits, or that a sale waits for it.
        tell(null)
      }
    },
    /** Whether goods are still being searched. It says so once: whoever then sells all the same knows what he sells. */
    warnsOfOpen() {
      const isOpen = open.size > 0
      open.clear()
      return isOpen
    },
  }
}
export type CodeSearch = ReturnType<typeof useCodeSearch>
