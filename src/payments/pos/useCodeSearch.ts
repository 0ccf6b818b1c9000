import { useState } from 'react'
import { CODE_WAITS, useUntilAnswered } from '@/core/api/useUntilAnswered'
import { findSellable } from '@/stock/sellableData'
import { findScanned } from '@/stock/soldGoods'
import type { SellableItem } from '@/stock/stock'

/** As it is printed on goods; what somebody types to look for them has other signs. */
const PRINTED_CODE = /^\d{8,14}$/

/** Finds the goods that a scanned code or a typed name means. Without a network the code waits, and is found later. */
export function useCodeSearch(shopId: number | undefined, tell: (problem: string | null) => void) {
  const untilAnswered = useUntilAnswered(() => tell(CODE_WAITS))
  /** Searches on their way. The same code may be scanned twice. */
  const [open] = useState(() => new Set<Promise<unknown>>())
  /** Codes that named nothing. The next scan takes their place in the search, and nobody sees them any more. */
  const [unknown] = useState(() => new Set<string>())
  return {
    async find(code: string): Promise<SellableItem | undefined> {
      const search = untilAnswered(() => findScanned(code, (text) => findSellable(text, 5, shopId)))
      let item: SellableItem | undefined
      open.add(search)
      try {
        item = await search
        return item
      } finally {
        open.delete(search)
        if (item) unknown.delete(code)
        else if (PRINTED_CODE.test(code)) unknown.add(code)
        // The line may say that this code waits, or that a sale waits for it.
        tell(null)
      }
    },
    /** Goods were picked by hand: those of the last unknown code. */
    settleUnknown: () => unknown.delete([...unknown].at(-1) ?? ''),
    /** What the receipt may lack. It says so once: whoever then sells all the same knows what he sells. */
    missingText() {
      if (open.size > 0) {
        open.clear()
        return 'Останній товар ще шукається. Перевірте суму й натисніть ще раз.'
      }
      if (unknown.size === 0) return
      const codes = [...unknown].join(', ')
      unknown.clear()
      return `Не знайдено, і в чеку немає: ${codes}. Додайте товар зі списку або натисніть ще раз.`
    },
  }
}
export type CodeSearch = ReturnType<typeof useCodeSearch>
