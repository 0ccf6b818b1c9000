import { useState } from 'react'
import { untilLongestLook } from '@/payments/useMadeOnce'
import { findSellable } from '@/stock/sellableData'
import { askGoods } from '@/stock/soldGoods'
import { type ManualOrderLine, orderDoubts, sameGoods, stockOptions } from './manualOrder'

/** What can't be read in time is left as it stands: a buyer waits. */
async function linesNow(lines: readonly ManualOrderLine[], shopId: number | undefined) {
  const find = (text: string) => findSellable(text, 5, shopId, untilLongestLook())
  const items = await askGoods(
    lines.flatMap(({ sku }) => sku || []),
    find,
  )
  const counted = stockOptions(
    items.filter(({ qty }) => qty !== null),
    {},
  )
  return lines.map((line) => ({ ...line, qtyAvail: (sameGoods(line, counted) ?? line).qtyAvail }))
}

/** Asks about what is in doubt as the stock is now: a colleague may have sold the piece while the order was typed. */
export function useDoubts(shopId: number | undefined) {
  const [isLooking, setLooking] = useState(false)
  async function isMeant(lines: readonly ManualOrderLine[], phone: string): Promise<boolean> {
    setLooking(true)
    const now = await linesNow(lines, shopId)
    setLooking(false)
    const doubts = orderDoubts(now, phone)
    return !doubts || confirm(doubts)
  }
  return { isLooking, isMeant }
}
