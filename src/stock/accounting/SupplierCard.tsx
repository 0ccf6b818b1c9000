/*
 * Shows one supplier: the balance, a form to record a payment, and the receipts and payments that
 * make up the account. A single read of the card feeds all three parts, and the payment form
 * passes that same card on as the state the user saw when paying. Payments and deletions share the
 * parent's write object but run under different keys, so a control shows only its own progress.
 * Controls that change something need the stock_edit right; the figures and the list don't.
 */
import { ArrowLeft, Plus, Trash2 } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import type { Write } from '@/core/api/useWrite'
import { dotted, parseAmount } from '@/core/format'
import { canDo } from '@/core/rights'
import { kyivToday } from '@/core/time'
import { useKeptText } from '@/core/useKeptText'
import { Button } from '@/ui_kit/Button'
import { DateField } from '@/ui_kit/DateField'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { enterGoesOn } from '@/ui_kit/enterGoesOn'
import { IconButton } from '@/ui_kit/IconButton'
import { Loaded } from '@/ui_kit/Loaded'
import {
  bookMoney,
  dayProblem,
  debtMoney,
  receiptTitle,
  type SupplierCardRecord,
  type SupplierPaymentRecord,
  settlementsOf,
} from '../accounting'
import { fullDay } from '../expiry'
import { Figure, FigureInput, LineText, Toned } from '../pieces'
import { deletePayment, recordPayment, useSupplier } from './accountingData'

interface Props {
  id: number
  writing: Write
  onBack: () => void
  /**
   * Gets the supplier's name and not the id, because a receipt draft names its supplier as text.
   */
  onNewReceipt: (supplier: string) => void
  onOpenReceipt: (id: number) => void
}

export function SupplierCard({ id, writing, onBack, onNewReceipt, onOpenReceipt }: Props) {
  return (
    <div className="stk-stack">
      <Button icon={ArrowLeft} kind="ghost" onClick={onBack}>
        Усі постачальники
      </Button>
      <Loaded read={useSupplier(id)}>
        {(card) => (
          <>
            <div className="stk-row">
              <h3 className="book-title stk-grow">{card.name}</h3>
              {canDo('stock_edit') && (
                <Button icon={Plus} onClick={() => onNewReceipt(card.name)}>
                  Прихід
                </Button>
              )}
            </div>
            <Balance card={card} />
            {canDo('stock_edit') && <PaymentForm id={id} card={card} writing={writing} />}
            <Settlements card={card} writing={writing} onOpenReceipt={onOpenReceipt} />
          </>
        )}
      </Loaded>
    </div>
  )
}

/**
 * A debt below zero means we have paid too much: −50 is labelled as overpaid and has no tone, 50
 * is labelled as owed in the negative tone, and 0 is labelled as owed without a tone. A null debt
 * counts as 0 for label and tone, but debtMoney gets the null itself.
 */
const Balance = ({ card: { billed, paid, debt, raw_purchases } }: { card: SupplierCardRecord }) => (
  <>
    <dl className="stk-figures book-balance">
      <Figure label="Закуплено">{bookMoney(billed)}</Figure>
      <Figure label="Оплачено">{bookMoney(paid)}</Figure>
      <Figure label={(debt ?? 0) < 0 ? 'Переплата' : 'Ми винні'}>
        <Toned tone={(debt ?? 0) > 0 ? 'negative' : undefined}>{debtMoney(debt)}</Toned>
      </Figure>
    </dl>
    {raw_purchases > 0 && (
      <p className="kx-hint">З них закупки сировини: {raw_purchases} — у розділі «Сировина → Закупівлі».</p>
    )}
  </>
)

function PaymentForm({ id, card, writing }: Pick<Props, 'id' | 'writing'> & { card: SupplierCardRecord }) {
  /** Earlier payments are often entered one after the other: a chosen day stays. Without one it is today. */
  const [lastDay, setLastDay] = useState('')
  // The text is kept under the supplier's id, so a half-typed payment doesn't turn up on another
  // supplier's card. Only a sum or a note makes the draft count as filled; a chosen day alone
  // doesn't. A blank draft starts from lastDay.
  const [draft, setDraft, dropDraft] = useKeptText(
    `supplier-payment:${id}`,
    { sum: '', day: lastDay, note: '' },
    ({ sum, note }) => sum + note !== '',
  )
  const { sum, note } = draft
  // An empty day is worked out anew at each render, so a form left open past midnight offers the
  // new day.
  const day = draft.day || kyivToday()
  // The prefix keeps this key apart from the deletions, which run under the bare id of a payment.
  const key = `pay:${id}`
  const isSaving = writing.isRunning(key)

  // The sum is checked before the day. An amount of 0 is refused just like one that can't be read,
  // with the message about the sum, and nothing is sent.
  async function handleSubmit(event: FormEvent) {
    event.preventDefault()
    const amount = parseAmount(sum)
    const problem = amount ? dayProblem(day) : 'Вкажіть суму оплати'
    if (!amount || problem) return writing.setError(problem)
    // The steps after recordPayment run only once it has succeeded, so a failed payment leaves the
    // typed text in the form.
    const pay = async () => {
      await recordPayment(id, card, { amount, paid_at: day, note: note.trim() || null })
      // Stores draft.day and not day: if no day was chosen it stays empty and goes on meaning
      // today, where day would pin the next payment to a fixed date.
      setLastDay(draft.day)
      // Also when the card has been left by now: kept, it would be paid a second time.
      dropDraft(draft)
    }
    await writing.write(pay, { key })
  }
  // An emptied date field is ignored, and the day before it stays. The sum is kept as typed and is
  // parsed only on submit.
  return (
    <form className="stk-box stk-stack" data-kept noValidate onSubmit={handleSubmit} onKeyDown={enterGoesOn}>
      <h4 className="stk-heading">Оплата постачальнику</h4>
      <div className="book-payment">
        <FigureInput
          label="Сума, грн"
          placeholder="Сума, грн"
          value={sum}
          onChange={(sum) => setDraft({ ...draft, sum })}
        />
        <DateField
          aria-label="Дата оплати"
          max={kyivToday()}
          value={day}
          onChange={(day) => day && setDraft({ ...draft, day })}
        />
        <input
          className="lg-input"
          aria-label="Коментар"
          placeholder="Коментар (необовʼязково)"
          maxLength={300}
          value={note}
          onChange={({ target }) => setDraft({ ...draft, note: target.value })}
        />
        <Button type="submit" size="lg" kind="primary" isBusy={isSaving} busyLabel="Зберігаю…">
          Записати оплату
        </Button>
      </div>
      <ErrorNote error={writing.error} />
    </form>
  )
}

interface SettlementsProps extends Pick<Props, 'onOpenReceipt'> {
  card: SupplierCardRecord
  writing: Write
}
/**
 * The list mixes two kinds of entry, told apart by whether they have a receipt. A receipt and a
 * payment may share a number, so the React keys name the kind as well. Receipts carry a plus
 * because they raise the debt, payments a minus because they lower it.
 */
function Settlements({ card, writing, onOpenReceipt }: SettlementsProps) {
  const settlements = settlementsOf(card)
  // confirm blocks until it is answered, and a refusal stops at the && without a request. Running
  // under the payment's id disables the button of that row alone.
  const handleDelete = ({ id, amount, paid_at }: SupplierPaymentRecord) =>
    confirm(`Видалити оплату ${bookMoney(amount)} від ${fullDay(paid_at)}?`) &&
    writing.write(() => deletePayment(id), { key: id })
  return (
    <section className="stk-lines">
      <h4 className="stk-heading">Розрахунки</h4>
      {settlements.length === 0 && <p className="kx-hint">Ще немає накладних і оплат.</p>}
      {settlements.map((entry) =>
        'receipt' in entry ? (
          <button
            key={`receipt ${entry.id}`}
            type="button"
            className="stk-line"
            onClick={() => onOpenReceipt(entry.id)}
          >
            <LineText name={`${receiptTitle(entry.receipt)} · ${entry.receipt.lines} поз.`}>
              {fullDay(entry.date)}
            </LineText>
            <b className="stk-figure">+{bookMoney(entry.receipt.sum)}</b>
          </button>
        ) : (
          <div key={`payment ${entry.id}`} className="stk-line">
            <LineText name={dotted('Оплата', entry.payment.note)}>{fullDay(entry.date)}</LineText>
            {canDo('stock_edit') && (
              <IconButton
                icon={Trash2}
                title="Видалити оплату"
                disabled={writing.isRunning(entry.id)}
                onClick={() => handleDelete(entry.payment)}
              />
            )}
            <b className="stk-figure">
              <Toned tone="positive">−{bookMoney(entry.payment.amount)}</Toned>
            </b>
          </div>
        ),
      )}
    </section>
  )
}
