import { ArrowRight, Check } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { dotted, formatUah } from '@/core/format'
import { formatUtcDateTime } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { type BankIncomingRecord, type IncomingMatch, incomingPieces, orderNumberIn } from '../incomings'

interface Props {
  incoming: BankIncomingRecord
  /** The seller's own crediting of its order. */
  credit: 'busy' | 'done' | undefined
  /** `isRest`: it is not the prepayment that is noted, but has come beside it. */
  onCredit: (isRest?: true) => void
  onOpenOrder: (number: string) => void
}

export function IncomingCard({ incoming, credit, onCredit, onOpenOrder }: Props) {
  const { amount_uah, time, description, comment, match } = incoming
  const text = dotted(description, comment)
  const isDroppers = match?.status === 'dropper'
  const order = isDroppers ? undefined : match?.order_id ? String(match.order_id) : orderNumberIn(text)
  // The button that was pressed is gone: the keyboard goes on beside it, not at the top of the window.
  const toOrder = useRef<HTMLButtonElement>(null)
  useEffect(() => {
    if (credit === 'done' && document.activeElement === document.body) toOrder.current?.focus({ preventScroll: true })
  }, [credit])
  return (
    <article className="bank-incoming">
      <header>
        <b className="kx-tnum">+{formatUah(amount_uah, { unit: 'грн', digits: 'exact' })}</b>
        {time > 0 && <time>{formatUtcDateTime(new Date(time * 1000).toISOString())}</time>}
      </header>
      <IncomingDescription text={text} />
      {match && <MatchLine match={match} amount={amount_uah} credit={credit} onCredit={onCredit} />}
      {order && (
        <button ref={toOrder} type="button" className="bank-order" onClick={() => onOpenOrder(order)}>
          Перейти до замовлення
          <ArrowRight size={14} strokeWidth={2} />
        </button>
      )}
    </article>
  )
}

/** The payer and the order stand out. */
const IncomingDescription = ({ text }: { text: string }) =>
  text ? (
    <p>
      {incomingPieces(unbroken(text)).map((piece, place) =>
        // biome-ignore lint/suspicious/noArrayIndexKey: a text keeps the order of its words
        piece.isMarked ? <b key={place}>{piece.text}</b> : piece.text,
      )}
    </p>
  ) : null

/** A line must not end between the sign and the number. */
const unbroken = (text: string) => text.replace(/([№N])\s+(?=\d)/g, '$1\u00a0')

const shownSum = (sum: number) => formatUah(sum, { digits: 'exact' })

/** Why the order doesn't need the money. */
function backText({ order_id, doubt }: IncomingMatch, amount: number): string {
  const sum = shownSum(amount)
  if (doubt === 'canceled') return `№${order_id} скасовано — поверніть ці ${sum} покупцю`
  if (doubt === 'refused') return `Посилку за №${order_id} не забрали — поверніть ці ${sum} покупцю`
  if (doubt === 'carrier') return `Оплату за №${order_id} візьме перевізник — ці ${sum} зайві, поверніть їх покупцю`
  return `№${order_id} вже оплачено — ці ${sum} зайві, поверніть їх покупцю`
}

interface MatchProps extends Pick<Props, 'credit' | 'onCredit'> {
  match: IncomingMatch
  amount: number
}
function MatchLine({ match, amount, credit, onCredit }: MatchProps) {
  const { status, order_id, fully_paid, surplus, expected, price, doubt, noted = 0 } = match
  if (status === 'paid' || status === 'credited' || credit === 'done')
    return (
      <>
        <p className="bank-match" data-state="paid">
          <Check size={14} strokeWidth={2.4} />
          {status !== 'paid'
            ? `Зараховано до №${order_id}`
            : fully_paid
              ? `Замовлення №${order_id} оплачено`
              : `Зараховано як передоплату за №${order_id}`}
        </p>
        {surplus ? (
          <p className="bank-match" data-state="surplus">
            {doubt ? backText(match, surplus) : `${shownSum(surplus)} зайві — поверніть їх покупцю`}
          </p>
        ) : null}
      </>
    )
  if (status === 'dropper') {
    if (doubt) return <p className="bank-match">Замовлення дропера №{order_id} видалено</p>
    if (expected === 0)
      return (
        <p className="bank-match" data-state="surplus">
          Замовлення дропера №{order_id} вже оплачено&nbsp;— ці {shownSum(amount)} зайві, поверніть їх дроперу
        </p>
      )
    if (expected && expected !== amount)
      return (
        <p className="bank-match">
          Оплата замовлення дропера №{order_id}: {shownSum(amount)} замість {shownSum(expected)}
        </p>
      )
    return fully_paid ? (
      <p className="bank-match" data-state="paid">
        <Check size={14} strokeWidth={2.4} />
        Замовлення дропера №{order_id} оплачено
      </p>
    ) : (
      <p className="bank-match">Оплата замовлення дропера №{order_id}&nbsp;— підтвердьте її в «Дропшипінгу»</p>
    )
  }
  if (status === 'returned')
    return (
      <p className="bank-match" data-state="paid">
        <Check size={14} strokeWidth={2.4} />
        Повернуто покупцю за №{order_id}
      </p>
    )
  if (status === 'ambiguous')
    return <p className="bank-match">№{order_id} є в кількох ФОПів — відкрийте замовлення й позначте вручну</p>
  if (expected === 0)
    return (
      <p className="bank-match" data-state="surplus">
        {backText(match, amount)}
      </p>
    )
  const isAsked = doubt === 'noted'
  const rest = (expected ?? 0) - noted
  return (
    <div className="bank-match" data-state="mismatch">
      <span>
        {isAsked
          ? `За №${order_id} записано передоплату ${shownSum(noted)}, до сплати ще ${shownSum(rest)}. Що це за гроші?`
          : doubt === 'refused'
            ? `${backText(match, amount)} або зарахуйте, якщо надсилаєте товар знову`
            : `Сума не збігається: до сплати за №${order_id} — ${formatUah(expected ?? price, { digits: 'whole' })}`}
      </span>
      <Button disabled={credit === 'busy'} onClick={() => onCredit()}>
        {credit === 'busy'
          ? 'Зараховую…'
          : !isAsked
            ? `Зарахувати ${formatUah(amount, { digits: 'whole' })}`
            : amount === expected
              ? 'Уся сума'
              : 'Ця передоплата'}
      </Button>
      {isAsked && credit !== 'busy' && (
        <Button onClick={() => onCredit(true)}>{amount === rest ? 'Решта суми' : 'Ще одна оплата'}</Button>
      )}
    </div>
  )
}
