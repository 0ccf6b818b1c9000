/*
 * Shows a dropper the balance, the payout request and the latest operations, all read by one
 * `useDropBalance` call. The card works out what can still be paid from the balance and the sum
 * already requested, and hands both down. A sent request rereads the records, so the new figures
 * come back through the same props. The request form keeps its texts in its own state, apart from
 * the balance data.
 */
import { type FormEvent, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { formatUah, parseAmount, toHundredths } from '@/core/format'
import { formatDay } from '@/core/time'
import { useUnsaved } from '@/core/unsaved'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { enterGoesOn } from '@/ui_kit/enterGoesOn'
import { formatDropMoney, signTone } from '../dropFormat'
import { type DropperLedgerEntry, PLAIN_FAILURE, payableSum, requestedSum } from '../dropper'
import { requestDropPayout, rereadDropRecords, statementAddress, useDropBalance } from './dropData'
import { DropInput, Money, Problem, Unread } from './pieces'

const FIRST_ENTRIES = 5

export function DropBalanceCard({ token }: { token: string }) {
  const { data, error, mutate } = useDropBalance(token)
  // A failed reread does not replace the card: figures that were loaded before stay in view.
  if (!data && error) return <Unread text="Не вдалося завантажити ваш баланс" onRetry={mutate} />
  if (!data?.enabled) return null
  // The sign of the balance picks the label and the tile shows the absolute value: −120 reads as a
  // debt of 120, and 120 as a sum to be paid out.
  const { balance, pending } = data.balance
  // Rounded once here, so the payable sum and the line about the request work from the same
  // number.
  const requested = toHundredths(requestedSum(data.payouts))
  return (
    <section className="dp-card dp-stack" aria-label="Мій баланс">
      <h2>Мій баланс</h2>
      <div className="dp-tiles">
        <p className="dp-inset">
          <small>В дорозі</small>
          <Money sum={pending} />
        </p>
        <p className="dp-inset" data-tone={signTone(balance)}>
          <small>{balance < 0 ? 'Ваш борг' : 'До виплати'}</small>
          <Money sum={Math.abs(balance)} />
        </p>
      </div>
      <p className="dp-muted">
        Заробіток стає «до виплати» через {data.hold_days} дн. після того, як посилку заберуть. За відмову утримується
        доставка.{' '}
        <a className="dp-link" href={statementAddress(token)} download>
          Акт звірки за місяць
        </a>
      </p>
      <PayoutRequest token={token} available={payableSum({ balance, requested })} requested={requested} />
      <Operations entries={data.entries.filter((entry) => !entry.void)} />
    </section>
  )
}

function PayoutRequest({ token, available, requested }: { token: string; available: number; requested: number }) {
  const [typed, setTyped] = useState('')
  const [card, setCard] = useState('')
  /** The card of the request that was sent; it stays in its field for the next one. */
  const [sentCard, setSentCard] = useState<string | null>(null)
  // A card that was sent and left in its field does not count as unsaved, but a changed one does.
  // Before the first request it is compared with an empty string.
  useUnsaved(typed !== '' || card !== (sentCard ?? ''))
  const { write, isBusy, error } = useWrite({ otherwise: PLAIN_FAILURE, reread: () => rereadDropRecords(token) })

  function handleSubmit(event: FormEvent) {
    event.preventDefault()
    void write(async () => {
      // Hides the message about the previous request, which would otherwise stand beside the
      // progress or failure of this one.
      setSentCard(null)
      // An empty amount asks for everything available. If the request fails, the two lines below
      // do not run, so both fields keep their text for another try.
      await requestDropPayout(token, { amount: typed ? parseAmount(typed) : available, card })
      setTyped('')
      // Brings up the confirmation. It stands outside the form's condition, so it is still shown
      // when the reread leaves nothing to request and the form goes away.
      setSentCard(card)
    })
  }

  return (
    <>
      {available > 0 && (
        <form onSubmit={handleSubmit} onKeyDown={enterGoesOn}>
          <fieldset className="dp-pair" disabled={isBusy}>
            <DropInput
              inputMode="decimal"
              placeholder={`Сума, до ${formatUah(available, { unit: 'грн', digits: 'exact' })}`}
              value={typed}
              onChange={setTyped}
            />
            <DropInput inputMode="numeric" placeholder="Картка для виплати" value={card} onChange={setCard} />
            <button type="submit" className="dp-btn dp-btn-primary">
              {isBusy ? 'Надсилаю…' : 'Запросити виплату'}
            </button>
          </fieldset>
        </form>
      )}
      {requested > 0 && (
        <p data-tone="warning">
          Запит на виплату {formatUah(requested, { unit: 'грн', digits: 'exact' })} — чекає постачальника
        </p>
      )}
      {sentCard !== null && (
        <p ref={bringIntoView} className="dp-muted" role="status">
          Запит надіслано постачальнику
        </p>
      )}
      <Problem>{error}</Problem>
    </>
  )
}

function Operations({ entries }: { entries: readonly DropperLedgerEntry[] }) {
  const [isWhole, setWhole] = useState(false)
  // Takes the entries in the order they come. Of 8 entries 5 are shown, and the button names all
  // 8; with 5 or fewer there is no button. Once opened, the list stays whole, also after a reread.
  const shown = isWhole ? entries : entries.slice(0, FIRST_ENTRIES)
  // Has to stand after `useState`, since hooks must run in the same order on each render.
  if (entries.length === 0) return null
  return (
    <>
      <ul className="dp-entries">
        {shown.map(({ id, created_at, label, pending, available_at, note, amount }) => (
          <li key={id}>
            <time className="dp-muted dp-mono">{formatDay(created_at)}</time>
            <span>
              {label}
              <span className="dp-muted">
                {pending && ` · з\u00a0${formatDay(available_at)}`}
                {note && ` · ${note}`}
              </span>
            </span>
            <b className="dp-mono" data-tone={signTone(amount)}>
              {amount > 0 && '+'}
              {formatDropMoney(amount)}
            </b>
          </li>
        ))}
      </ul>
      {shown.length < entries.length && (
        <button type="button" className="dp-btn" data-small onClick={() => setWhole(true)}>
          Усі операції ({entries.length})
        </button>
      )}
    </>
  )
}
