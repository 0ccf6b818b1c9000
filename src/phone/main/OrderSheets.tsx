import { useRef } from 'react'
import { errorText } from '@/core/api/failures'
import type { OrderRecord } from '@/orders/order'
import { refreshOrders } from '@/orders/orderListData'
import { ChatThread } from '../chat/ChatThread'
import { StartChatSheet } from '../chat/StartChatSheet'
import { type ThreadSeed, threadSeedOf } from '../chat/threadSeed'
import { isSameOrder, mobileOrderKey, type OrderRef } from '../format'
import { showThreadAsRead } from '../inbox_tabs/inboxData'
import { MobileOrderCard } from '../order_card/MobileOrderCard'
import { OrderFiltersSheet } from '../order_sheets/OrderFiltersSheet'
import { OrderStatusSheet } from '../order_sheets/OrderStatusSheet'
import { PickListSheet } from '../order_sheets/PickListSheet'
import { withPatch } from '../orderStatus'
import { patchOrderRows, readThreadOrder, removeOrderRow } from '../orders_tab/ordersData'
import { NOT_NARROWED } from '../orders_tab/ordersQuery'
import { Presence } from '../Presence'
import { NovaPoshtaWaybillSheet } from '../waybill/NovaPoshtaWaybillSheet'
import { usePhone } from './phoneContext'

export function OrderSheets() {
  const { shown, close } = usePhone().sheets
  const { order, waybill, status, pickList } = shown
  return (
    <>
      <Presence>{order && <OrderCard key={mobileOrderKey(order)} order={order} />}</Presence>
      <Presence>{shown.filters && <Filters />}</Presence>
      <Presence>{pickList && <PickListSheet orders={pickList} onClose={() => close('pickList')} />}</Presence>
      <Presence>
        {waybill && (
          <NovaPoshtaWaybillSheet
            key={mobileOrderKey(waybill)}
            o={waybill}
            onCreated={(ttn) => void patchOrderRows([waybill], { ttn })}
            onClose={() => close('waybill')}
          />
        )}
      </Presence>
      <Presence>
        {status && (
          <OrderStatusSheet
            key={mobileOrderKey(status)}
            o={status}
            onChanged={(next) => patchOrderRows([status], { status: next })}
            onClose={() => close('status')}
          />
        )}
      </Presence>
    </>
  )
}

function OrderCard({ order }: { order: OrderRecord }) {
  const { sheets, stock, setTab, perm } = usePhone()
  const { open, close, change } = sheets

  function handlePatch(changed: OrderRef, patch: Partial<OrderRecord>) {
    void patchOrderRows([changed], patch)
    change('order', (shown) => (isSameOrder(shown, changed) ? withPatch(shown, patch) : shown))
  }
  function goOn(sheet: 'waybill' | 'status' | 'startChat', subject: OrderRecord) {
    close('order')
    open(sheet, subject)
  }
  function handleOpenChat(threadId: number | null | undefined, subject: OrderRecord) {
    if (!threadId) return goOn('startChat', subject)
    close('order')
    open('thread', threadSeedOf(threadId, subject))
  }
  function handleOpenSku(sku: string) {
    close('order')
    stock.lookFor({ sku })
    setTab('stock')
  }
  return (
    <MobileOrderCard
      o={order}
      onOpenSku={perm.can('stock') ? handleOpenSku : undefined}
      onCreateTtn={(subject) => goOn('waybill', subject)}
      onChangeStatus={(subject) => goOn('status', subject)}
      onOpenCustomer={(phone) => open('customer', phone)}
      onOpenChat={handleOpenChat}
      onTtnAuto={(changed, ttn, status) => handlePatch(changed, status ? { ttn, status } : { ttn })}
      onPatch={handlePatch}
      onStockReturned={refreshOrders}
      onDeleted={removeOrderRow}
      onClose={() => close('order')}
    />
  )
}

function Filters() {
  const { orders, marketplace, sheets } = usePhone()
  const { asked, change, list } = orders
  return (
    <OrderFiltersSheet
      mp={marketplace}
      value={asked.filters}
      // The focus may name a status too, and two would contradict each other.
      onChange={(filters) => change({ filters, focus: filters.status === asked.filters.status ? asked.focus : null })}
      fiscal={asked.isAwaitingReceipt}
      onFiscal={(isAwaitingReceipt) => change({ isAwaitingReceipt })}
      returns={asked.isReturning}
      onReturns={(isReturning) => change({ isReturning })}
      returnsCount={list.answer?.returns_count ?? 0}
      total={list.total}
      loading={!list.rows}
      onReset={() => change(NOT_NARROWED)}
      onClose={() => sheets.close('filters')}
    />
  )
}

export function ChatSheets() {
  const { shown, open, close } = usePhone().sheets
  const { thread, startChat } = shown
  const shownThread = useRef(thread)
  shownThread.current = thread
  async function handleOpenOrder(named: ThreadSeed) {
    const asking = thread
    try {
      const order = await readThreadOrder(named)
      // By now another conversation may be open, or none.
      if (shownThread.current?.id !== asking?.id) return
      open('order', order)
      close('thread')
    } catch (problem) {
      alert(`Не вдалось відкрити замовлення: ${errorText(problem)}`)
    }
  }
  return (
    <>
      <Presence>
        {startChat && (
          <StartChatSheet
            order={startChat}
            onCreated={(threadId) => {
              close('startChat')
              open('thread', threadSeedOf(threadId, startChat))
            }}
            onClose={() => close('startChat')}
          />
        )}
      </Presence>
      <Presence>
        {thread && (
          <ChatThread
            key={thread.id}
            threadId={thread.id}
            initial={thread}
            onRead={showThreadAsRead}
            onOpenOrder={handleOpenOrder}
            onOpenCustomer={(phone) => phone && open('customer', phone)}
            onClose={() => close('thread')}
          />
        )}
      </Presence>
    </>
  )
}
