import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { isSameValue } from '@/core/merged'
import { useUnsaved } from '@/core/unsaved'
import { type DropOrderLine, type DropperOrderRecord, PLAIN_FAILURE } from '../dropper'
import { placeDropOrder, rereadDropRecords, useDropOrders } from './dropData'
import { EMPTY_DRAFT, isSumForgotten, type OrderDraft, recipientOf } from './orderDraft'
import type { OnPage } from './pieces'

const NOTHING_COLLECTED =
  'Суму накладеного платежу не вказано: Нова Пошта нічого не візьме з покупця. Він уже заплатив вам?'

/** What the form of one item and the cart share: the recipient, the sending, and how it went. */
export function useOrderForm({ token, page }: OnPage) {
  const [draft, setDraft] = useState(EMPTY_DRAFT)
  const isBegun = !isSameValue(draft, EMPTY_DRAFT)
  useUnsaved(isBegun)
  const [placed, setResult] = useState<DropperOrderRecord>()
  const { data, error: listError } = useDropOrders(token)
  // The list knows best: an order that was deleted, paid or confirmed since must not go on asking for money.
  const current = data && !listError ? data.orders.find(({ id }) => id === placed?.id) : placed
  const result = current?.status === 'error' ? undefined : current
  const { write, isBusy, error, forgetFailure } = useWrite({
    otherwise: PLAIN_FAILURE,
    reread: () => rereadDropRecords(token),
  })

  async function send(goods: DropOrderLine | { items: DropOrderLine[] }, onPlaced: () => void) {
    // Asked before the write: one that is called off there would count as done.
    if (isSumForgotten(page.ship_mode, draft) && !confirm(NOTHING_COLLECTED)) return
    await write(async () => {
      setResult(undefined)
      const order = await placeDropOrder(token, page, { ...goods, ...recipientOf(draft) })
      if (order.error_text || order.status === 'error') throw new Error(order.error_text || PLAIN_FAILURE)
      // Without its number the list alone tells of it.
      setResult(order.id ? order : undefined)
      setDraft(EMPTY_DRAFT)
      onPlaced()
    })
  }
  const change = (typed: Partial<OrderDraft>) => setDraft((known) => ({ ...known, ...typed }))
  function clear() {
    setDraft(EMPTY_DRAFT)
    forgetFailure()
  }

  return { draft, isBegun, change, clear, send, isBusy, error, result, setResult }
}
export type OrderForm = ReturnType<typeof useOrderForm>
