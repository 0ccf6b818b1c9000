/*
 * Shows the orders read for one dropper token as cards, each with its money, its delivery state
 * and what he can still do with it. The list holds the id of the order whose payment box is open,
 * and the cards report back through it. Deleting goes by a fresh read of the order, not by the
 * copy on the card, and afterwards the orders and the balance are read again through dropData.
 */
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { formatUah } from '@/core/format'
import { shownAddress } from '@/core/outside'
import { CARRIERS } from '@/core/vocab/carriers'
import { Thumb } from '@/ui_kit/Thumb'
import { type DropperOrderRecord, deliveryTone, mayDropperDelete, PLAIN_FAILURE, paidByDropper } from '../dropper'
import { DropPaymentBox } from './DropPaymentBox'
import { deleteDropperOrder, readDropOrder, rereadDropRecords, useDropOrders } from './dropData'
import { type OnPage, PaymentSentPill, Problem, Unread } from './pieces'

export function DropOrders({ token, page }: OnPage) {
  const { data, error, mutate } = useDropOrders(token)
  // One id for the whole list, so at most one payment box is open: with 12 open, a press on order
  // 17 sets 17 and the box of 12 closes.
  const [openId, setOpenId] = useState<number | null>(null)
  // An error takes the place of the list only while nothing has been read; after a failed reread
  // the cards already at hand stay.
  if (!data && error) return <Unread text="Не вдалося завантажити ваші замовлення" onRetry={mutate} />
  // Covers both the first loading and an empty list: neither shows a heading.
  if (!data?.orders.length) return null
  return (
    <section className="dp-orders" aria-label="Мої замовлення">
      <h2>Мої замовлення</h2>
      {data.orders.map((order) => (
        <OrderCard
          key={order.id}
          token={token}
          page={page}
          order={order}
          isOpen={order.id === openId}
          onOpen={setOpenId}
        />
      ))}
    </section>
  )
}

const uah = (sum: number) => formatUah(sum, { unit: 'грн', digits: 'exact' })
/**
 * The first case that fits wins, and an empty string adds nothing to the line. An order the seller
 * ships with a margin of 150 reads as earnings of 150, or as no earnings once it is refused; its
 * amount_due is then not looked at.
 */
function moneyText(order: DropperOrderRecord): string {
  const { ship_mode, margin, amount_due, delivery_state, is_taken_back } = order
  if (ship_mode === 'seller' && margin !== null)
    return delivery_state === 'refused' ? ' · без заробітку' : ` · заробіток ${uah(margin)}`
  // Also reached by an order the seller ships whose margin is null.
  if (amount_due === null) return ''
  if (!is_taken_back) return ` · продавцю ${uah(amount_due)}`
  // Goods taken back: what he paid is shown as coming back to him, and nothing is said where he
  // paid nothing.
  return paidByDropper(order) > 0 ? ` · продавець повертає вам ${uah(paidByDropper(order))}` : ''
}

/**
 * Takes the order as just reread, so that a waybill made in the meantime changes the question.
 */
const deleteQuestion = ({ status, ttn_number, id, recipient_name }: DropperOrderRecord) =>
  status === 'ttn_created'
    ? `ТТН ${ttn_number} вже створено в Новій Пошті — видалення тут лише прибере запис з Kordyx і поверне товар на склад. Саму накладну треба скасувати окремо в кабінеті НП (${shownAddress(CARRIERS.nova_poshta.cabinet)}). Продовжити?`
    : `Видалити це замовлення?\n№${id} · ${recipient_name}`

interface StatusProps {
  order: DropperOrderRecord
  /** Its payment box. */
  isOpen: boolean
  /**
   * Null closes the box.
   */
  onOpen: (id: number | null) => void
}

function OrderCard({ token, page, ...status }: OnPage & StatusProps) {
  const { order, isOpen, onOpen } = status
  // While a delete runs, isBusy disables its button; a failure is shown under the card's header.
  const { write, isBusy, error } = useWrite({ otherwise: PLAIN_FAILURE })
  /** The seller may have made its waybill since the list was read. */
  async function remove() {
    const now = await readDropOrder(token, order.id)
    // Gone, or no longer his to delete: nothing is asked or sent, and the reread brings the list
    // up to date.
    if (!now || !mayDropperDelete(now)) return rereadDropRecords(token)
    // Answering no ends here with nothing sent.
    if (confirm(deleteQuestion(now))) await deleteDropperOrder(token, order.id)
  }
  return (
    <article className="dp-card dp-order">
      <header>
        <Thumb url={order.item_image_url} />
        <div>
          <h3>{order.item_name}</h3>
          <p className="dp-muted">
            №{order.id} · {order.recipient_name} · × {order.qty} · {uah(order.cod_amount)}
            {moneyText(order)}
          </p>
          {order.np_status_text && (
            <p className="dp-muted" data-tone={deliveryTone(order)}>
              {order.np_status_text}
            </p>
          )}
          {/* A finger finds no tooltip. */}
          {order.status === 'error' && order.error_text && (
            <p className="dp-muted" data-tone="negative">
              {order.error_text}
            </p>
          )}
          <p className="dp-order-status">
            {order.owner_confirmed && (
              <span className="dp-pill dp-pill-ok" title="Продавець підтвердив отримання оплати">
                Оплату підтверджено ✓
              </span>
            )}
            <OrderStatus {...status} />
          </p>
        </div>
        {mayDropperDelete(order) && (
          <button
            type="button"
            className="dp-btn"
            data-round
            title="Видалити (передумав / помилка)"
            aria-label="Видалити (передумав / помилка)"
            disabled={isBusy}
            onClick={() => write(remove)}
          >
            ✕
          </button>
        )}
      </header>
      <Problem>{error}</Problem>
      {isOpen && order.status === 'awaiting_payment' && !order.paid_reported_at && (
        <DropPaymentBox token={token} order={order} onPaid={() => onOpen(null)} />
      )}
    </article>
  )
}

/**
 * Any status but the three named here shows as being processed.
 */
function OrderStatus({ order, isOpen, onOpen }: StatusProps) {
  if (order.status === 'ttn_created') return <span className="dp-pill dp-pill-ok dp-mono">ТТН {order.ttn_number}</span>
  if (order.status === 'error')
    return (
      <span className="dp-pill dp-pill-danger" title={order.error_text}>
        Помилка
      </span>
    )
  if (order.status !== 'awaiting_payment') return <span className="dp-pill dp-pill-warn">Обробка…</span>
  // The same field keeps the payment box shut in OrderCard, so a reported order offers no second
  // report.
  if (order.paid_reported_at) return <PaymentSentPill />
  // The button toggles: an open box gets null, a closed one the id of its order.
  return (
    <button
      type="button"
      className="dp-btn"
      data-small
      data-tone="warning"
      aria-expanded={isOpen}
      onClick={() => onOpen(isOpen ? null : order.id)}
    >
      Очікує оплату · реквізити
    </button>
  )
}
