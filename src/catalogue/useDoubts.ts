import { useState } from 'react'
import { orderNoLabel } from '@/core/format'
import { formatShortDateTime } from '@/core/time'
import type { OrderRecord } from '@/orders/order'
import { findTwin } from '@/payments/newOrder'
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

const twinText = (twin: OrderRecord) =>
  `Таке саме замовлення цього покупця вже є: ${orderNoLabel(twin)}, ${formatShortDateTime(twin.date_created)}. Створити ще одне?`

/** Asks about what is in doubt now: a colleague may have sold the piece, or made this very order, while it was typed. */
export function useDoubts(shopId: number | undefined) {
  const [isLooking, setLooking] = useState(false)
  async function isMeant(lines: readonly ManualOrderLine[], order: Parameters<typeof findTwin>[0]): Promise<boolean> {
    setLooking(true)
    const [now, twin] = await Promise.all([linesNow(lines, shopId), findTwin(order)])
    setLooking(false)
    const doubts = [orderDoubts(now, order.customer?.phone ?? ''), twin && twinText(twin)].filter(Boolean)
    return doubts.length === 0 || confirm(doubts.join('\n\n'))
  }
  return { isLooking, isMeant }
}
