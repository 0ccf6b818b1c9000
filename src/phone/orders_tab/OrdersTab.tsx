/*
 * Draws the orders tab: the toolbar, the offer of bulk receipts when that filter is on and the
 * user may issue them, then the rows, a waiting note or an empty note. The list, the filters and
 * the selection come from the phone context, and nothing is kept here. The selection is also the
 * mode: with null a tap opens an order, with a map, even an empty one, it marks the order.
 */
import { useCallback, useMemo } from 'react'
import { useCurrency } from '@/core/currency'
import { LazyPart } from '@/core/loading/LazyPart'
import type { OrderRecord } from '@/orders/order'
import { refreshOrders } from '@/orders/orderListData'
import { GlassButton, StateNote, Waiting } from '../controls'
import { mobileOrderKey } from '../format'
import { LoadMoreButton } from '../main/LoadMoreButton'
import { BulkReceipts } from '../main/laterParts'
import { usePhone } from '../main/phoneContext'
import { haptic } from '../native'
import { SwipeOrderRow } from '../order_rows/SwipeOrderRow'
import { marketplaceLabel } from '../vocab'
import { OrdersToolbar } from './OrdersToolbar'
import { receiptsAddress, removeOrderRow } from './ordersData'
import { activeFilterCount, NOT_NARROWED } from './ordersQuery'
import type { Selection } from './useOrdersView'
import './orders.css'

export function OrdersTab() {
  const { orders, perm, entry, marketplace } = usePhone()
  const { list, asked } = orders
  return (
    <>
      <OrdersToolbar />
      {asked.isAwaitingReceipt && perm.act('receipts') && (
        <LazyPart
          part={BulkReceipts}
          listUrl={receiptsAddress(marketplace, asked)}
          shopId={entry.id}
          onDone={refreshOrders}
        />
      )}
      {!list.rows && <Waiting error={list.error} onRetry={list.reload} />}
      {list.rows && (list.rows.length > 0 ? <OrderRows rows={list.rows} /> : <NoOrders />)}
    </>
  )
}

function NoOrders() {
  const { orders, sheets, showEverything } = usePhone()
  const { asked, change } = orders
  // The search is tested apart from the filters: it changes the message, but a search alone that
  // finds nothing still offers a new order and not a filter reset.
  const isNarrowed = asked.focus !== null || activeFilterCount(asked) > 0
  return (
    <StateNote>
      {isNarrowed || asked.search ? 'Нічого не знайдено за цими фільтрами' : 'Замовлень нема'}
      {asked.search && showEverything && <GlassButton onClick={showEverything}>Шукати в усіх замовленнях</GlassButton>}
      {isNarrowed ? (
        <GlassButton onClick={() => change(NOT_NARROWED)}>Скинути всі фільтри</GlassButton>
      ) : (
        <GlassButton onClick={() => sheets.open('newOrder', true)}>Нове замовлення</GlassButton>
      )}
    </StateNote>
  )
}

/**
 * Builds a new map, so React sees a new state and the old one is untouched. A null selection
 * copies as empty, so this also starts selecting. The key keeps an order that is added twice to
 * one entry.
 */
const withOrder = (selection: Selection | null, { id, marketplace, shop_id }: OrderRecord): Selection =>
  new Map(selection).set(mobileOrderKey({ id, marketplace, shop_id }), { id, marketplace, shop_id })

/**
 * `delete` tells whether the order was there: if so, the copy without it is the answer, otherwise
 * the order is added. Taking off the last one leaves an empty map, so selecting goes on.
 */
function toggleSelected(selection: Selection | null, order: OrderRecord): Selection {
  const rest = new Map(selection)
  return rest.delete(mobileOrderKey(order)) ? rest : withOrder(selection, order)
}

function OrderRows({ rows }: { rows: OrderRecord[] }) {
  const { orders, entry, marketplace, sheets } = usePhone()
  const { list, asked, selection, setSelection } = orders
  const { open } = sheets
  const { symbol } = useCurrency()
  // Remembered because the spread makes new objects: without it each render would give every row a
  // new `o`.
  const listed = useMemo(() => rows.map((row) => ({ ...row, _showMp: marketplace === 'all' })), [rows, marketplace])
  const isSelecting = selection !== null

  // Depends on the mode and not on the selection, which the updater supplies, so marking one more
  // order does not hand a new handler to all the rows.
  const handleOpen = useCallback(
    (order: OrderRecord) => {
      if (!isSelecting) return open('order', order)
      haptic()
      setSelection((chosen) => toggleSelected(chosen, order))
    },
    [isSelecting, open, setSelection],
  )
  // Adds and never takes off: holding an order that is already marked leaves it marked.
  const handleLongPress = useCallback(
    (order: OrderRecord) => setSelection((chosen) => withOrder(chosen, order)),
    [setSelection],
  )

  const order = asked.isOldestFirst ? 'спочатку старі' : 'спочатку нові'
  return (
    <>
      <div className="ph-toolbar ph-list-head">
        <p className="ph-caption ph-grow">
          {[marketplaceLabel(marketplace), entry.name, list.total, order].join(' · ')}
        </p>
        {!isSelecting && (
          <button
            type="button"
            className="ph-link"
            aria-label="Нове замовлення"
            onClick={() => sheets.open('newOrder', true)}
          >
            Нове
          </button>
        )}
        <button type="button" className="ph-link" onClick={() => setSelection(isSelecting ? null : new Map())}>
          {isSelecting ? 'Готово' : 'Обрати'}
        </button>
      </div>
      {/* Rows are drawn again only when their props change, and the currency is none of them. */}
      <div key={symbol} className="ph-stack">
        {listed.map((row) => (
          <SwipeOrderRow
            key={mobileOrderKey(row)}
            o={row}
            showShop={Boolean(entry.isAggregate)}
            selectMode={isSelecting}
            selected={Boolean(selection?.has(mobileOrderKey(row)))}
            onOpen={handleOpen}
            onLongPress={handleLongPress}
            onDeleted={removeOrderRow}
          />
        ))}
      </div>
      <LoadMoreButton {...list.more} />
      {isSelecting && <div className="ph-selection-room" />}
    </>
  )
}
