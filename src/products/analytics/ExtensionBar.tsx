/*
 * Extends the discounts of ticked goods by a set number of days or up to a chosen day. The ticks
 * belong to the caller; here they are narrowed to goods whose discount is still ending, the
 * renewal is sent through `useWrite` with a question, and the outcome is told in a toast.
 * Afterwards only the goods that failed stay ticked. With nothing chosen the bar is not drawn.
 */
import { isUnanswered } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { showToast } from '@/core/events'
import { isoToDmy } from '@/core/time'
import { DiscountEndField } from '@/stock/DiscountEndField'
import { failuresText, isNothingRenewed, termQuestion } from '@/stock/discountRenewal'
import type { RenewalTerm } from '@/stock/stockContract'
import { Button } from '@/ui_kit/Button'
import type { Selection } from '@/ui_kit/useSelection'
import { isDiscountEnding, type ProductDecisionRecord } from '../decision'
import { extendDiscounts, rereadDecisions } from './analyticsData'

const TERMS = [7, 30, 60]

interface Props {
  /**
   * The whole list, not the drawn part: the ticked goods are looked up here, so a tick still
   * counts when a search hides its row.
   */
  items: readonly ProductDecisionRecord[]
  /** Those of the items that are drawn. */
  rows: readonly ProductDecisionRecord[]
  selection: Selection<number>
}
/** Extends the discounts of the ticked goods. */
export function ExtensionBar({ items, rows, selection }: Props) {
  // A colleague, or a request whose answer was lost, may have extended some since: no more days are added to those.
  const chosen = items.filter((item) => isDiscountEnding(item) && selection.has(item.product_id))
  // With 5 goods chosen and 2 of them drawn, the heading adds that 2 are in the list; when all are
  // drawn it adds nothing.
  const listed = rows.filter((item) => chosen.includes(item)).length
  const { write, isBusy } = useWrite({
    // A request that got no answer is told as network trouble, other problems as a failed renewal.
    notice: (problem) => (isUnanswered(problem) ? 'Помилка мережі' : 'Помилка продовження'),
    otherwise: 'Невідома помилка',
    reread: rereadDecisions,
  })

  async function extendSelectedDiscounts(term: RenewalTerm) {
    const renewal = await extendDiscounts(
      chosen.map(({ product_id }) => product_id),
      term,
    )
    const { background, queued, failed } = renewal
    // The term is one of two shapes, told apart by its key: 30 days gives "+30 днів", a day gives
    // "до" and that day.
    const when = 'extend_days' in term ? `+${term.extend_days} днів` : `до ${isoToDmy(term.extend_to_date)}`
    // `??` keeps an `extended` of 0 and falls back to `queued` only when the answer has no such
    // number.
    const text = `${renewal.extended ?? queued} товарів ${when}. ${failuresText({ failed })}`
    if (background)
      showToast({
        ok: true,
        title: 'Продовжуємо знижки',
        text: `${queued} карток ${when} — у фоні, 3–5 хвилин`,
        ms: 8_000,
      })
    else if (isNothingRenewed(renewal)) throw new Error(text)
    else showToast({ ok: failed.length === 0, title: 'Знижки продовжено', text, ms: 6_000 })
    // Not reached when nothing was renewed, because the throw above leaves first and the ticks
    // stay for another try. If 1 of 5 goods failed, only that one stays ticked; with no failures
    // the selection is emptied.
    selection.set(failed.map(({ product_id }) => product_id))
  }
  const extend = (term: RenewalTerm) =>
    write(() => extendSelectedDiscounts(term), { asks: termQuestion(term, chosen.length) })

  // Stands after `useWrite`, since a hook must run on each render, also when the bar is hidden.
  if (chosen.length === 0) return null
  // «Вибрати всі» adds the drawn goods with an ending discount to the present ticks, so goods
  // ticked under another search are kept.
  return (
    <section className="kx-card prd-extension" aria-label="Продовження знижок">
      <b>
        Вибрано {chosen.length}
        {listed < chosen.length && ` · у списку ${listed}`}
      </b>
      {TERMS.map((days) => (
        <Button
          key={days}
          kind={days === 30 ? 'primary' : undefined}
          disabled={isBusy}
          onClick={() => extend({ extend_days: days })}
        >
          +{days} дн
        </Button>
      ))}
      <DiscountEndField disabled={isBusy} onChoose={(day) => extend({ extend_to_date: day })} />
      <Button
        kind="ghost"
        disabled={isBusy}
        onClick={() =>
          selection.set([...selection.selected, ...rows.filter(isDiscountEnding).map(({ product_id }) => product_id)])
        }
      >
        Вибрати всі
      </Button>
      <Button kind="ghost" disabled={isBusy} onClick={selection.clear}>
        Скинути
      </Button>
    </section>
  )
}
