/*
 * Lists referral payout requests and lets an operator mark each one as paid or reject it. A click
 * asks for confirmation first, then sends the decision through decidePayout under the request's
 * id. That id also tells which row is busy, so its two buttons are disabled while the other rows
 * stay usable.
 */
import { Check, HandCoins } from 'lucide-react'
import { useWrite } from '@/core/api/useWrite'
import { formatUah } from '@/core/format'
import { Loaded } from '@/ui_kit/Loaded'
import { Button } from '../consoleParts'
import { decidePayout, rereadPayouts, usePayouts } from './panelData'

/**
 * The keys double as the decisions that decide accepts, so a new decision needs its question here.
 */
const QUESTIONS = { pay: 'Позначити виплаченим? Ledger спише суму.', reject: 'Відхилити запит на виплату?' }

export function ReferralPayoutsPanel() {
  const read = usePayouts()
  // rereadPayouts is handed over as the way to read the list again, and the notice as the text for
  // a decision that was not recorded.
  const { write, isRunning } = useWrite({ notice: 'Рішення не записано', reread: rereadPayouts })
  // The answer may be a bare array or an object with a payouts field. With neither, the list is
  // empty, so the count and the map below work before data has come.
  const payouts = Array.isArray(read.data) ? read.data : (read.data?.payouts ?? [])
  // A request that has just come may have moved the rows under the pointer.
  const decide = (id: number, decision: keyof typeof QUESTIONS, whose: string) =>
    confirm(`${QUESTIONS[decision]}\n${whose}`) && write(() => decidePayout(id, decision), { key: id })
  return (
    <section className="kx-card adm-card" aria-label="Реферальні виплати">
      <h2 className="adm-title adm-row">
        <HandCoins size={16} aria-hidden /> Реферальні виплати {read.data && `(${payouts.length})`}
      </h2>
      <Loaded read={read} isEmpty={() => payouts.length === 0} empty={<p className="adm-dim">Немає запитів</p>}>
        {() => (
          <ul className="adm-list">
            {payouts.map(({ id, email, amount_uah, method, card }) => {
              // The same text labels the row and ends the confirm question, so the operator can
              // check that the person and sum asked about are the ones they meant. A missing
              // amount counts as 0.
              const whose = `${email} · ${formatUah(amount_uah ?? 0)}`
              return (
                <li key={id} className="adm-row adm-wrap">
                  <div className="adm-stack adm-grow">
                    <b>{whose}</b>
                    <span className="adm-dim">
                      {method} · картка <span className="adm-mono">{card || '—'}</span>
                    </span>
                  </div>
                  <div className="adm-row">
                    <Button
                      icon={Check}
                      data-ink="positive"
                      disabled={isRunning(id)}
                      onClick={() => decide(id, 'pay', whose)}
                    >
                      Виплачено
                    </Button>
                    <Button disabled={isRunning(id)} onClick={() => decide(id, 'reject', whose)}>
                      Відхилити
                    </Button>
                  </div>
                </li>
              )
            })}
          </ul>
        )}
      </Loaded>
    </section>
  )
}
