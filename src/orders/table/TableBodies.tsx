import { type CSSProperties, memo, type RefObject, useCallback, useEffect, useRef, useState } from 'react'
import { useIsSlow } from '@/core/loading/useIsSlow'
import { useNamesShops } from '@/core/shop'
import { shopInRow, shortShop } from '@/core/shopNames'
import { refusePress } from '@/ui_kit/refusePress'
import type { OrderDesk } from '../desk'
import { type CrmStatusRecord, type OrderRecord, orderKey } from '../order'
import { useViberTexts, viberTextKey } from '../orderListData'
import type { ColumnKey } from './columns'
import { OrderTableRow, type RowActions } from './OrderTableRow'
import { ROW_HEIGHT, useDrawnRows } from './useDrawnRows'
import { watchPace } from './userPace'

interface List {
  rows: readonly OrderRecord[]
  query: string
  isOld: boolean
  scroller: RefObject<HTMLElement | null>
  columns: readonly ColumnKey[]
  /** Names need no cutting. */
  isRoomy: boolean
  tracks: CSSProperties
  expandedId: number | null
  statuses: readonly CrmStatusRecord[]
  hasTexts: boolean
  desk: OrderDesk
  actions: RowActions
}

/**
 * The list that is shown, and for a moment those before it, out of sight: they go a few rows at a time, for taking two
 * hundred away at once would hold up the next key press of a search.
 */
export function TableBodies(shown: List) {
  useEffect(watchPace, [])
  const lastShown = useRef(shown)
  useEffect(() => {
    lastShown.current = shown
  })
  const [own, setOwn] = useState({ query: shown.query, number: 0 })
  const [leaving, setLeaving] = useState<readonly (List & { number: number })[]>([])
  if (shown.query !== own.query) {
    setLeaving([...leaving, { ...lastShown.current, number: own.number }])
    setOwn({ query: shown.query, number: own.number + 1 })
  }
  const forget = useCallback((gone: number) => setLeaving((lists) => lists.filter(({ number }) => number !== gone)), [])

  return [...leaving, { ...shown, number: own.number }].map((list) => (
    <TableBody key={list.number} {...list} isLeaving={list.number !== own.number} onGone={forget} />
  ))
}

const NO_ROWS: OrderRecord[] = []

interface BodyProps extends List {
  number: number
  isLeaving: boolean
  onGone: (number: number) => void
}
/** Apart from the head, so that typing a filter leaves the rows alone. */
const TableBody = memo(function TableBody(props: BodyProps) {
  const { rows, isOld, columns, statuses, number, isLeaving, onGone } = props
  const texts = useViberTexts(props.hasTexts ? rows : NO_ROWS)
  const fitted = props.isRoomy ? shopInRow : shortShop
  const nameShop = useNamesShops() ? fitted : undefined
  const isLate = useIsSlow(isOld)
  const runs = useDrawnRows(props.scroller, rows.length, isLeaving)
  const isGone = isLeaving && runs.every(({ gap }) => gap > 0)
  useEffect(() => {
    if (isGone) onGone(number)
  }, [isGone, onGone, number])

  return (
    <tbody
      aria-hidden={isLeaving || undefined}
      aria-busy={isOld}
      data-late={isLate || undefined}
      style={props.tracks}
      {...(isOld && { onClickCapture: refusePress })}
    >
      {runs.map(({ at, gap }) => {
        const order = rows[at]
        // Exactly as high: the browser paints every row again when the table's size changes.
        if (gap > 0 || !order) {
          const gridTemplateRows = `repeat(${gap}, ${ROW_HEIGHT}px)`
          return <tr key={at} className="ord-undrawn" aria-hidden style={{ gridTemplateRows }} />
        }
        return (
          <OrderTableRow
            key={orderKey(order)}
            order={order}
            columns={columns}
            isOpen={order.id === props.expandedId}
            nameShop={nameShop}
            crmStatus={order.crm_status_id ? statuses.find(({ id }) => id === order.crm_status_id) : undefined}
            texts={texts?.[viberTextKey(order)]}
            desk={props.desk}
            actions={props.actions}
          />
        )
      })}
    </tbody>
  )
})
