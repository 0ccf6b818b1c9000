import { ArrowRight, Check } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { dotted, formatUah } from '@/core/format'
import { canSeePage } from '@/core/rights'
import { formatUtcDateTime } from '@/core/time'
import type { OrderRecord } from '@/orders/order'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { type BankIncomingRecord, freeSumOf, type IncomingMatch, incomingPieces, orderNumberIn } from '../incomings'
import { matchLines } from './matchLines'
import { PaidOrderChoice } from './PaidOrderChoice'

interface Props {
  incoming: BankIncomingRecord
  /** The seller's own crediting of its order. */
  credit: 'busy' | 'done' | undefined
  problem: unknown
  /** `isRest`: it is not the prepayment that is noted, but has come beside it. */
  onCredit: (isRest?: true) => void
  /** The payment names no order, or not the right one: it is for this one. */
  onChoose: (order: OrderRecord) => void
  onOpenOrder: (number: string) => void
}

export function IncomingCard({ incoming, credit, problem, onCredit, onChoose, onOpenOrder }: Props) {
  const { amount_uah, time, description, comment, match } = incoming
  const text = dotted(description, comment)
  const free = freeSumOf(incoming)
  const isOfNoOrder = match?.status === 'dropper' || match?.status === 'invoice'
  const order = isOfNoOrder ? undefined : match?.order_id ? String(match.order_id) : orderNumberIn(text)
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
      {match && <MatchText match={match} amount={amount_uah} isBusy={credit === 'busy'} onCredit={onCredit} />}
      <ErrorNote error={problem} />
      <div className="bank-ways">
        {free > 0 && canSeePage('orders') && (
          <PaidOrderChoice
            key={match?.status}
            sum={free}
            isOther={match !== null}
            isBusy={credit === 'busy'}
            onChoose={onChoose}
          />
        )}
        {order && (
          <button ref={toOrder} type="button" className="bank-order" onClick={() => onOpenOrder(order)}>
            Перейти до замовлення
            <ArrowRight size={14} strokeWidth={2} />
          </button>
        )}
      </div>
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

/** A line must not end between the sign and the number, nor begin with a dash. */
const unbroken = (text: string) => text.replace(/([№N])\s+(?=\d)/g, '$1\u00a0').replaceAll(' —', '\u00a0—')

interface MatchProps extends Pick<Props, 'onCredit'> {
  match: IncomingMatch
  amount: number
  isBusy: boolean
}
function MatchText({ match, amount, isBusy, onCredit }: MatchProps) {
  return matchLines(match, amount).map(({ state, text, answers = [] }) => (
    <div key={text} className="bank-match" data-state={state}>
      {state === 'paid' && <Check size={14} strokeWidth={2.4} />}
      <span>{unbroken(text)}</span>
      {(isBusy ? answers.slice(0, 1) : answers).map(({ label, isRest }) => (
        <Button key={label} disabled={isBusy} onClick={() => onCredit(isRest)}>
          {isBusy ? 'Зараховую…' : label}
        </Button>
      ))}
    </div>
  ))
}
