import { useState } from 'react'
import { readJson, readText, removeKey, writeJson, writeText } from '@/core/storage'
import { type ColumnKey, isColumn, ORDER_COLUMNS } from './columns'

/** Keeps the user's order; a column that he has never seen stands after its default neighbour. */
export function mergeColumnOrder(saved: unknown, defaults: readonly ColumnKey[]): ColumnKey[] {
  const order = [...new Set(Array.isArray(saved) ? saved.filter((key) => defaults.includes(key)) : [])]
  defaults.forEach((key, index) => {
    if (!order.includes(key)) order.splice(order.indexOf(defaults[index - 1]) + 1, 0, key)
  })
  return order
}

/** Dragged to the right it lands after the target, to the left before it. */
export function moveColumn(order: readonly ColumnKey[], dragged: ColumnKey, target: ColumnKey): ColumnKey[] {
  const to = order.indexOf(target)
  if (!order.includes(dragged) || to < 0 || dragged === target) return [...order]
  return order.filter((key) => key !== dragged).toSpliced(to, 0, dragged)
}

const storedHidden = (): ColumnKey[] => {
  const stored = readJson('kx_orders_hidden_cols')
  return Array.isArray(stored) ? stored.filter(isColumn) : []
}
const storeHidden = (columns: Iterable<ColumnKey>) => writeJson('kx_orders_hidden_cols', [...new Set(columns)])

/** Columns that start hidden. Each is hidden once: what the user shows again stays. */
function applyDefaults() {
  const isUnreadable = readText('kx_orders_hidden_cols') !== null && !Array.isArray(readJson('kx_orders_hidden_cols'))
  if (isUnreadable) return
  if (readText('kx_orders_msg_default') === null) {
    storeHidden([...storedHidden(), 'messengers'])
    writeText('kx_orders_msg_default', '1')
  }
  if (readText('kx_orders_names_default') === null) {
    // An older version had one column that showed either the names or the pictures.
    const [shown, hidden] = readText('kx_orders_items_mode') === 'names' ? ['names', 'items'] : [null, 'names']
    storeHidden([...storedHidden().filter((key) => key !== shown), hidden as ColumnKey])
    writeText('kx_orders_names_default', '1')
    removeKey('kx_orders_items_mode')
  }
  if (readText('kx_orders_hidden_cols:seen:delivery') === null) {
    storeHidden([...storedHidden(), 'delivery'])
    writeText('kx_orders_hidden_cols:seen:delivery', '1')
  }
}

/** Which columns the user sees, and in which order. Hidden columns keep their place. */
export function useColumnPrefs() {
  const [hidden, setHidden] = useState<ReadonlySet<ColumnKey>>(() => {
    applyDefaults()
    return new Set(storedHidden())
  })
  const [order, setOrder] = useState(() => mergeColumnOrder(readJson('kx_orders_col_order'), ORDER_COLUMNS))
  const [hasFilterRow, setFilterRow] = useState(() => readText('kx_orders_col_filters') === '1')

  const keepOrder = (next: ColumnKey[]) => {
    setOrder(next)
    writeJson('kx_orders_col_order', next)
  }
  return {
    hidden,
    toggle: (key: ColumnKey) => {
      const toggled = (all: Iterable<ColumnKey>) => {
        const next = new Set(all)
        if (hidden.has(key)) next.delete(key)
        else next.add(key)
        return next
      }
      setHidden(toggled(hidden))
      // Another window may have hidden others meanwhile.
      storeHidden(toggled(storedHidden()))
    },
    order,
    isDefaultOrder: order.join() === ORDER_COLUMNS.join(),
    move: (dragged: ColumnKey, target: ColumnKey) => keepOrder(moveColumn(order, dragged, target)),
    resetOrder: () => keepOrder([...ORDER_COLUMNS]),
    hasFilterRow,
    toggleFilterRow: () => {
      setFilterRow(!hasFilterRow)
      writeText('kx_orders_col_filters', hasFilterRow ? '0' : '1')
    },
  }
}
