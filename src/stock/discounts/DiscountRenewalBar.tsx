/*
 * Offers to extend the ending discounts among the rows it is given, by a fixed number of days or
 * to a chosen date. A press gathers the cards of those rows, passes through useWrite and sends
 * them with renewDiscounts. The answer, or the error, is turned into one Outcome with a ready
 * message, which goes to onDone.
 */
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { isoToDmy } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { DiscountEndField } from '../DiscountEndField'
import { failuresText, isNothingRenewed, termQuestion } from '../discountRenewal'
import type { MasterStockRecord } from '../stock'
import type { RenewalTerm } from '../stockContract'
import { refreshStock } from '../stockData'
import { endingDiscountCards, hasEndingDiscount, type Outcome } from '../stockList'
import { renewDiscounts } from './discountData'

const TERMS_IN_DAYS = [7, 30, 60]

async function extendEndingDiscounts(goods: readonly number[][], term: RenewalTerm): Promise<Outcome> {
  const label = 'extend_days' in term ? `+${term.extend_days} днів` : `до ${isoToDmy(term.extend_to_date)}`
  try {
    const renewal = await renewDiscounts(goods, term)
    const { background, queued, failed } = renewal
    if (background) return { ok: true, msg: `Продовжуємо ${queued} знижок ${label} у фоні (всі ФОПи) — 3–5 хв` }
    // One refused card is enough for ok: false, though the others are renewed. With 5 cards and 1
    // refusal the message says that discounts are extended and then counts 1 error; the opening
    // words change only if none was renewed.
    const done = isNothingRenewed(renewal) ? 'Знижки не продовжено' : `Знижки продовжено ${label} (всі ФОПи)`
    return { ok: failed.length === 0, msg: `${done}. ${failuresText(renewal)}` }
  } catch (problem) {
    // The answer may have been lost, not the renewal: a second press must not add its days once more.
    await refreshStock()
    return { ok: false, msg: errorText(problem, 'помилка') }
  }
}

interface Props {
  count: number
  /** The page on view: only its discounts are renewed. */
  rows: readonly MasterStockRecord[]
  onDone: (outcome: Outcome) => void
}
export function DiscountRenewalBar({ count, rows, onDone }: Props) {
  const { write, isBusy } = useWrite()
  const onPage = rows.filter(hasEndingDiscount).length
  function renew(term: RenewalTerm) {
    const goods = endingDiscountCards(rows)
    // Without a card to renew nothing is asked or sent. For a calendar date termQuestion gives
    // null, so the question belongs to the day buttons.
    if (goods.flat().length > 0)
      void write(async () => onDone(await extendEndingDiscounts(goods, term)), { asks: termQuestion(term, onPage) })
  }
  // With 12 ending rows here and a count of 40 the text is "12 з 40" with the page remark. If
  // onPage is 0 or not below count, count stands alone.
  return (
    <fieldset className="stk-row stock-renewal" data-wraps disabled={isBusy}>
      Продовжити {onPage && onPage < count ? `${onPage} з ${count}, лише на цій сторінці` : count} (всі ФОПи):
      {TERMS_IN_DAYS.map((days) => (
        <Button key={days} onClick={() => renew({ extend_days: days })}>
          +{days} дн
        </Button>
      ))}
      <span className="stk-row">
        до дати
        <DiscountEndField className="kx-input stock-date" onChoose={(day) => renew({ extend_to_date: day })} />
      </span>
    </fieldset>
  )
}
