import { useEffect, useMemo, useRef, useState } from 'react'
import { OrderDesk, type OrderPage } from '../desk'
import { savePacked } from '../orderListData'
import type { RowActions } from '../table/OrderTableRow'

/**
 * The selection and the row's actions: the same objects for as long as the screen lives. `scope` tells the filters
 * apart: with other ones another selection begins, while turning the page keeps it.
 */
export function useOrderDesk(page: OrderPage, scope: string, onOpen: (id: number) => void) {
  const [desk] = useState(() => new OrderDesk())
  const actions = useMemo<RowActions>(
    () => ({
      onOpen,
      onPrint: async (ttn, order) => {
        const { printCarrierLabels } = await import('../bulk/printLabels')
        await printCarrierLabels(desk, [ttn], order)
      },
      onTogglePacked: (order) =>
        desk.attempt(`pack:${order.id}`, 'Не вдалося змінити «Запаковано»', () => savePacked(order, !order.packed)),
    }),
    [desk, onOpen],
  )

  useEffect(() => {
    desk.page = page
    desk.remember(page.rows)
  }, [desk, page])

  const lastScope = useRef(scope)
  useEffect(() => {
    if (lastScope.current !== scope) desk.selected.clear()
    lastScope.current = scope
  }, [desk, scope])

  return { desk, actions }
}
