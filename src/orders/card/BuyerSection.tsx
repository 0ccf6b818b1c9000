import { ChevronRight, MessageCircle, Repeat, Send } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { isRefusal } from '@/core/api/failures'
import { telegramChat } from '@/core/chatLinks'
import { formatUah, normalizePhoneUa } from '@/core/format'
import { leaveFor } from '@/core/handoff'
import { LazyPart } from '@/core/loading/LazyPart'
import { anyFieldHidden, canSeePage } from '@/core/rights'
import { removeKey, writeText } from '@/core/storage'
import { useBriefState } from '@/core/useBriefState'
import { BUYER_RATING } from '@/core/vocab/delivery'
import { Button, ButtonLink } from '@/ui_kit/Button'
import { ordersWord } from '../badges'
import { clickToCallButton, customerCardDialog, phoneCallsList } from '../cardParts'
import { heldBackText } from '../heldBackBuyer'
import { BlackBoxPill, BuyerRatingPill, BuyoutPill } from '../OrderBadges'
import { buyerName, type OrderDetail } from '../order'
import { viberTemplateButton } from '../screenParts'
import { findCustomerId, useHasCalls, useOrderChat } from './cardData'
import { buyerSummary, type Card, hasBuyer } from './cardFacts'
import { OrderCardSection, type SectionFrame } from './OrderCardSection'
import './BuyerSection.css'

export function BuyerSection({ card: { order }, frame }: { card: Card; frame: SectionFrame }) {
  const phone = normalizePhoneUa(order.phone)
  const heldBack = heldBackText(order)
  return (
    <OrderCardSection {...frame} title="Покупець" summary={buyerSummary(order)}>
      <BuyerCardButton order={order}>
        <span className="obuyer-name">{buyerName(order)}</span>
        {heldBack ? <small>{heldBack}</small> : <RepeatBuyerBadge buyer={order.buyer_repeat} />}
        {order.phone && <span className="kx-mono">{order.phone}</span>}
        <span className="obuyer-pills">
          <BlackBoxPill blackbox={order.blackbox} always />
          <BuyoutPill history={order.buyer_history} always />
          {BUYER_RATING[order.buyer_rating ?? 0] && (
            // Beside what the seller has seen himself it would read as a second answer.
            <span className="obuyer-elsewhere">
              на Розетці: <BuyerRatingPill rating={order.buyer_rating} always />
            </span>
          )}
        </span>
        {order.blackbox?.hit && <span className="obuyer-warning">Краще взяти передоплату</span>}
        {!order.buyer_history && order.phone && <small>Викуп: завершених посилок цього покупця у вас ще не було</small>}
      </BuyerCardButton>
      <div className="obuyer-ways">
        {canSeePage('chats') && ['prom', 'rozetka'].includes(order.marketplace) && <ChatButton order={order} />}
        {phone && (
          <>
            <LazyPart part={clickToCallButton} phone={phone} shopId={order.shop_id} />
            <LazyPart part={viberTemplateButton} order={order} phone={phone} />
            <ButtonLink
              icon={Send}
              href={telegramChat(phone)}
              target="_blank"
              rel="noreferrer"
              title="Відкрити чат з покупцем у Telegram — якщо покупець дозволив знаходити себе за номером"
            >
              Telegram
            </ButtonLink>
          </>
        )}
      </div>
      <BuyerDetails order={order} />
    </OrderCardSection>
  )
}

/** Stands in the button that opens the buyer's card. */
function RepeatBuyerBadge({ buyer }: { buyer?: OrderDetail['buyer_repeat'] }) {
  if (!buyer) return null
  const title = 'Усі замовлення цього телефону у ваших ФОПах, без скасованих. Натисніть — картка покупця'
  if (!buyer.repeat)
    return (
      <span className="oc-repeat oc-muted" title={title}>
        Новий покупець
      </span>
    )
  const spent = !anyFieldHidden() && Number(buyer.spent) > 0 ? ` · ${formatUah(buyer.spent)}` : ''
  return (
    <span className="oc-repeat" title={title}>
      <Repeat size={13} aria-hidden="true" />
      <span>
        <b>Повторний</b> · {buyer.orders} {ordersWord(buyer.orders)}
        {spent}
      </span>
    </span>
  )
}

/** Leads to the buyer's own card. */
function BuyerCardButton({ order, children }: { order: OrderDetail; children: ReactNode }) {
  const [customerId, setCustomerId] = useState<number | null>(null)
  const [hint, setHint] = useBriefState<{ text: string; ms: number } | null>(null, (shown) => shown?.ms)

  async function handleOpen() {
    const known = order.buyer_repeat?.customer_id
    if (known) return setCustomerId(known)
    const buyer = { phone: order.phone, name: hasBuyer(order) ? buyerName(order) : '' }
    if (!buyer.phone && !buyer.name) return
    try {
      const found = await findCustomerId(buyer)
      if (found) setCustomerId(found)
      else setHint({ text: 'Картки покупця ще немає — зʼявиться після наступної синхронізації', ms: 3500 })
    } catch (problem) {
      setHint({ text: isRefusal(problem) ? problem.detail : 'Немає звʼязку', ms: 3000 })
    }
  }
  return (
    <>
      <button
        type="button"
        className="obuyer"
        title="Відкрити картку покупця: усі замовлення, сума, нотатки"
        onClick={handleOpen}
      >
        {children}
        <ChevronRight size={14} aria-hidden="true" />
        {hint && <small role="status">{hint.text}</small>}
      </button>
      {customerId !== null && (
        <LazyPart part={customerCardDialog} customerId={customerId} onClose={() => setCustomerId(null)} />
      )}
    </>
  )
}

function forgetChatToOpen() {
  removeKey('open_chat_thread_id')
  removeKey('draft_chat_for_order')
}

function ChatButton({ order }: { order: OrderDetail }) {
  const thread = useOrderChat(order.id)
  function handleOpen() {
    forgetChatToOpen()
    if (thread) writeText('open_chat_thread_id', String(thread))
    else writeText('draft_chat_for_order', String(order.id))
    leaveFor(() => location.assign('#chats'), forgetChatToOpen)
  }
  return (
    <Button
      icon={MessageCircle}
      title={thread ? 'Відкрити чат з цим покупцем' : 'Почати чат з покупцем'}
      disabled={thread === undefined}
      onClick={handleOpen}
    >
      {thread ? 'Відкрити чат' : 'Почати чат'}
    </Button>
  )
}

/** What the marketplace says of such buyers, and the calls with this one. */
function BuyerDetails({ order }: { order: OrderDetail }) {
  const [isOpen, setOpen] = useState(false)
  const hasCalls = useHasCalls(order.phone)
  const rating = BUYER_RATING[order.buyer_rating ?? 0]
  if (!rating && !hasCalls) return null
  return (
    <>
      <button type="button" className="ocard-link" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        {isOpen ? 'Сховати' : 'Докладніше'}
      </button>
      {isOpen && rating && (
        <p className="ocard-note">
          За даними Розетки: {rating.hint}. Точного відсотка Розетка не передає, ~{rating.percent}% — середній викуп
          таких покупців.
        </p>
      )}
      {isOpen && hasCalls && <LazyPart part={phoneCallsList} phone={order.phone} />}
    </>
  )
}
