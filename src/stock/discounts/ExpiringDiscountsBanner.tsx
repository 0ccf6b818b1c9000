/*
 * Shows how many discounts are ending and renews all their cards to one chosen day. The button
 * checks the day, asks for consent and then runs the renewal inside useWrite, which also gives the
 * busy state. Refusals and errors end in an alert; onRenewed is called just when no card has
 * failed. The list itself opens on demand in a lazily loaded dialog.
 */
import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { askFirst } from '@/core/askFirst'
import { shiftDay } from '@/core/dayTexts'
import { showToast } from '@/core/events'
import { LazyPart } from '@/core/loading/LazyPart'
import { isoToDmy, kyivToday } from '@/core/time'
import { useIsMobile } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { DateField } from '@/ui_kit/DateField'
import { failuresText, isNothingRenewed, reasonsOf } from '../discountRenewal'
import { endingDiscountsDialog } from '../screenParts'
import type { ExpiringDiscounts } from '../stock'
import { renewDiscounts } from './discountData'

const USUAL_TERM_DAYS = 30

interface Props {
  ending: ExpiringDiscounts
  onRenewed: () => void
}

/** Prom's discounts that are over or about to be, renewed all at once. */
export function ExpiringDiscountsBanner({ ending, onRenewed }: Props) {
  const isMobile = useIsMobile()
  // The function form works out the proposed day once, at mount. The day then stays as it is even
  // if midnight passes with the page open, so handleRenew compares it with today again.
  const [day, setDay] = useState(() => shiftDay(kyivToday(), USUAL_TERM_DAYS))
  const [isListOpen, setListOpen] = useState(false)
  const { write, isBusy } = useWrite()
  const { sku_count, product_ids, items } = ending

  async function renew() {
    // All cards go as a single group. Grouping matters to sendRenewal only when days are added;
    // with an end date it flattens the groups and sends each card.
    const renewal = await renewDiscounts([product_ids], { extend_to_date: day })
    const { background, queued, failed } = renewal
    // The cards that refused are still ending: they stay here.
    if (isNothingRenewed(renewal)) return alert(`Не вдалося: ${reasonsOf(failed)}`)
    // Must come after the check for a total refusal, which also has failures. Returning here skips
    // onRenewed and the success message.
    if (failed.length > 0) return alert(`Продовжено не всі знижки. ${failuresText(renewal)}`)
    onRenewed()
    const text = `${queued} карток на всіх ФОПах — у фоні, 3–5 хвилин. Сторінку можна закрити.`
    if (background) showToast({ ok: true, title: 'Продовжуємо знижки', text, ms: 8_000 })
    else showToast({ ok: true, title: `Знижки продовжено до ${isoToDmy(day)}` })
  }
  async function handleRenew() {
    // ISO days sort as text in calendar order, so plain <= is enough. Today itself is refused, in
    // line with the field's min of tomorrow.
    if (day <= kyivToday()) return alert('Обери дату в майбутньому')
    const question = {
      title: `Відновити знижки на ${sku_count} товарах (Prom, до ${isoToDmy(day)}, разом з різновидами)?`,
      text: 'Значення знижки береться з памʼяті.',
      verb: 'Відновити',
    }
    // The question is awaited before write starts, so the button isn't busy while it is open.
    // Errors are caught inside the callback and shown here, hence write sees a finished job.
    if (await askFirst(question))
      void write(() => renew().catch((problem) => alert(`Не вдалося: ${errorText(problem, 'помилка')}`)))
  }

  return (
    <div className="stock-ending">
      <p>
        <b>{sku_count}</b> {sku_count === 1 ? 'знижка закінчується' : 'знижок закінчуються'}
        {!isMobile && ' на Prom'}{' '}
        <button type="button" className="kx-op-link" onClick={() => setListOpen(true)}>
          показати →
        </button>
        {!isMobile && (
          <small>Прострочені або ≤3 дні. Продовжити всі до обраної дати прямо тут (разом з різновидами).</small>
        )}
      </p>
      <DateField
        className="kx-input stock-date"
        aria-label="Продовжити знижки до"
        min={shiftDay(kyivToday(), 1)}
        value={day}
        onChange={setDay}
      />
      <Button isBusy={isBusy} busyLabel="Відновлюю…" onClick={handleRenew}>
        Продовжити →
      </Button>
      {isListOpen && <LazyPart part={endingDiscountsDialog} items={items} onClose={() => setListOpen(false)} />}
    </div>
  )
}
