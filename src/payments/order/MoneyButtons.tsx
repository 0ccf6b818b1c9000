import { Check, Circle, CreditCard, MessageCircle } from 'lucide-react'
import type { MemberAction } from '@/core/access'
import { canDo, NO_RIGHT_TEXT } from '@/core/rights'
import { safeHref } from '@/core/safeLink'
import type { OrderDetail } from '@/orders/order'
import { Button } from '@/ui_kit/Button'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { useCopied } from '@/ui_kit/useCopied'
import { cardLinkSentText } from '../orderMoneyData'
import type { CardLinkAnswer } from '../paymentsContract'
import type { OrderMoney } from './useOrderMoney'

/** What a button does; who lacks the right for it can't press it. */
const needing = (right: MemberAction, title: string) =>
  canDo(right) ? { title } : { title: NO_RIGHT_TEXT, disabled: true }

export function PaidMark({ order, money }: { order: OrderDetail; money: OrderMoney }) {
  const isPaid = order.payment_status === 'paid'
  if (isPaid && !order.payment_reconciled)
    return (
      <span className="opay-confirmed" title="Майданчик підтвердив оплату">
        <Check size={14} />
        Оплачено
      </span>
    )
  return (
    <Button
      aria-pressed={isPaid}
      disabled={money.isMarking}
      {...needing(
        'order_status',
        isPaid
          ? 'Оплату позначено в Kordyx. Натисніть, щоб зняти позначку.'
          : 'Гроші прийшли на рахунок? Позначте — на сторінці оплати покупець побачить «Оплачено».',
      )}
      onClick={money.togglePaid}
    >
      {isPaid ? <Check size={14} /> : <Circle size={14} />}
      {money.isMarking ? '…' : 'Оплачено'}
    </Button>
  )
}

export const CardLinkButton = ({ money }: { money: OrderMoney }) => (
  <Button
    icon={CreditCard}
    isBusy={money.isMakingLink}
    busyLabel="Створюю…"
    {...needing(
      'chat_reply',
      'Створити платіжне посилання Monobank на суму замовлення і надіслати клієнту в чат/SMS. Клієнт платить карткою — оплата підтвердиться автоматично.',
    )}
    onClick={money.askByCard}
  >
    Картою
  </Button>
)

export const RequisitesButtons = ({ money }: { money: OrderMoney }) => (
  <>
    <Button
      icon={MessageCircle}
      isBusy={money.isSending}
      busyLabel="Надсилаю…"
      {...needing(
        'chat_reply',
        'Надіслати в чат замовлення (Prom або Rozetka) реквізити й посилання на оплату: клієнт відкриває його, а банк сам підставляє суму й призначення. Якщо чат не відкрився, піде SMS, якщо його підключено.',
      )}
      onClick={money.askInChat}
    >
      Чат
    </Button>
    <Button
      title="Реквізити у Viber: текст скопіюється в буфер і відкриється Viber з номером клієнта — вставте в чат."
      onClick={() => money.askInMessenger('Viber')}
    >
      Viber
    </Button>
    <Button
      title="Реквізити в Telegram: текст скопіюється в буфер і відкриється Telegram з номером клієнта — вставте в чат."
      onClick={() => money.askInMessenger('Telegram')}
    >
      Telegram
    </Button>
  </>
)

export function CardLinkOutcome({ link }: { link: Partial<CardLinkAnswer> }) {
  const { isCopied, copy } = useCopied(1_500)
  const address = safeHref(link.payment_url)
  return (
    <p ref={bringIntoView} className="opay-said" role="status" data-tone={link.ok ? 'positive' : 'warning'}>
      {link.ok ? cardLinkSentText(link) : 'Посилання створено (надсилання не вдалось — скопіюй)'}
      {address && (
        <>
          {' · '}
          <a className="kx-op-link" href={address} target="_blank" rel="noopener noreferrer">
            відкрити
          </a>
          {' · '}
          <button type="button" className="kx-op-link" onClick={() => copy(address)}>
            {isCopied ? 'скопійовано' : 'копіювати'}
          </button>
        </>
      )}
    </p>
  )
}
