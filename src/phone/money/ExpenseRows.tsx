/*
 * Lists the expenses of a period under their total and lets the user delete them one at a time. A
 * tap on the bin builds a description of the expense, `handleDelete` has it confirmed, and the
 * request then runs under the expense's id, which ties the busy state to its row.
 */
import { Trash2 } from 'lucide-react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { dotted } from '@/core/format'
import { categoryLabel, type ExpenseList } from '@/finance/expense'
import { deleteExpense } from '@/finance/financeData'
import { StateNote } from '../controls'
import { formatIsoDateUa, mobileFormatMoney } from '../format'
import { haptic } from '../native'

/**
 * Added to the confirmation of a recurring expense only, since deleting it also changes months
 * that are already over.
 */
const WHOLE_PAST =
  'Вона зникне з усіх місяців, і минулих теж. Щоб лише припинити її, вкажіть дату закінчення у «Фінансах» на компʼютері.'

export function ExpenseRows({
  expenses,
  categories,
}: {
  expenses: ExpenseList
  categories: ExpenseList['categories']
}) {
  const { write, isRunning } = useWrite()
  function handleDelete(id: number, about: string) {
    // The browser dialog blocks, so neither the vibration nor the request happens before the user
    // agrees.
    if (!confirm(`Видалити цю витрату?\n${about}`)) return
    haptic(true)
    // The failure is caught here and shown as an alert, so it does not reach `write`. The id as
    // key makes `isRunning(id)` disable just this row's button while the others stay usable.
    void write(() => deleteExpense(id).catch((problem) => alert(errorText(problem))), { key: id })
  }
  // The sum of a row depends on `period_times`. With 3 charges of 500 it shows `period_total` and
  // "3 × 500" below; with 1 just the total; with 0 the single amount, marked as planned.
  return (
    <>
      <div className="ph-label ph-expenses-head">
        Витрати за період <b>{mobileFormatMoney(expenses.total)}</b>
      </div>
      {expenses.items.length === 0 && (
        <StateNote>Витрат ще немає — додайте оренду, зарплату чи рекламу кнопкою внизу.</StateNote>
      )}
      {expenses.items.map(({ id, category, recurring, date, comment, amount, period_total, period_times }) => (
        <div key={id} className="ph-row ph-expense">
          <span className="ph-grow ph-lines">
            <b>
              {categoryLabel(category, categories)}
              {recurring && ' · щомісяця'}
            </b>
            <small className="ph-cut">{dotted(formatIsoDateUa(date), comment)}</small>
          </span>
          <span className="ph-lines" data-end>
            <b>{mobileFormatMoney(period_times ? period_total : amount)}</b>
            {period_times === 0 && <small>заплановано</small>}
            {period_times > 1 && (
              <small>
                {period_times} × {mobileFormatMoney(amount)}
              </small>
            )}
          </span>
          <button
            type="button"
            className="ph-round"
            aria-label="Видалити витрату"
            disabled={isRunning(id)}
            onClick={() => {
              // Names the amount of one charge, which for a recurring expense can differ from the
              // period total shown in the row.
              const about = `${categoryLabel(category, categories)} · ${mobileFormatMoney(amount)}`
              handleDelete(id, recurring ? `${about}\n\n${WHOLE_PAST}` : about)
            }}
          >
            <Trash2 size={17} aria-hidden />
          </button>
        </div>
      ))}
    </>
  )
}
