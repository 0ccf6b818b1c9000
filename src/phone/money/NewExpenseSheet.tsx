/*
 * Collects a new expense in a form and saves it. The report supplies the shops and categories when
 * it is there, while the form keeps just what the user has entered, so the report may arrive at
 * any moment without wiping the input. Saving turns the form's texts into numbers and nulls, sends
 * them, announces the result and closes the sheet.
 */
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { parseAmount } from '@/core/format'
import { kyivToday } from '@/core/time'
import { EXPENSE_CATEGORIES, MOST_COMMENT_LENGTH } from '@/finance/expense'
import { rereadExpenses, saveExpense, useMadeCosts } from '@/finance/financeData'
import type { DateRange } from '@/finance/financePeriods'
import { expenseNote, shopOfNewExpense } from '@/finance/newExpense'
import type { PnlReport } from '@/finance/pnl'
import { tellSaved } from '@/finance/savedExpense'
import { BottomSheet } from '../BottomSheet'
import { ErrorLine, GlassButton, MobileDateField, PillTabs, SectionLabel, Toggle } from '../controls'
import { haptic } from '../native'
import { scrollIntoViewSoon } from '../useKeyboardHeight'

interface Props {
  /**
   * Undefined until the report has been read; the form then works with the built-in categories and
   * an empty shop list.
   */
  report: PnlReport | undefined
  /** The days whose expenses are on the sheet beneath. */
  range: DateRange
  onClose: () => void
}

export function NewExpenseSheet({ report, range, onClose }: Props) {
  const { shops = [], categories = [] } = report ?? {}
  // The amount stays a text so that half-typed input survives. For `shop`, null means the user has
  // not touched the field, while an empty text means that all shops were chosen.
  const [form, setForm] = useState(() => ({
    category: 'rent',
    amount: '',
    date: kyivToday(),
    shop: null as string | null,
    recurring: false,
    endDate: '',
    comment: '',
  }))
  // Depends on the chosen category as well as on the range, so the hint follows each change of the
  // category pill.
  const note = expenseNote(form.category, report, useMadeCosts(form.category, range))
  // Merges into the form of the current render. Two calls within one event would both start from
  // the same form and the second would undo the first, so pass all changed fields in a single
  // call.
  const change = (some: Partial<typeof form>) => setForm({ ...form, ...some })
  // The report that names the shops may come later than the form.
  const ownShop = shopOfNewExpense(shops)
  // Only null falls back to the suggested shop. If that is 7, an untouched field gives "7", but
  // choosing all shops gives an empty text, which `??` keeps; with `||` the field would jump back
  // to 7.
  const shop = form.shop ?? String(ownShop ?? '')
  const { write, isBusy, error, setError } = useWrite({ reread: rereadExpenses, staysBusy: true })
  // The built-in list also covers a report whose own category list is empty.
  const offered = categories.length > 0 ? categories : EXPENSE_CATEGORIES
  const options = offered.map(({ key, label }) => [key, label] as const)

  async function handleSave() {
    // A text that cannot be read as an amount counts as 0, so it is refused together with zero and
    // negative sums before anything is sent.
    const amount = parseAmount(form.amount) ?? 0
    if (amount <= 0) return setError('Вкажіть суму')
    haptic(true)
    const { category, date, recurring } = form
    // The end date stays in the form when the monthly toggle is switched off again, so it is sent
    // only for a recurring expense. An empty one becomes null, meaning no end.
    const end_date = (recurring && form.endDate) || null
    // The select yields texts: "7" becomes 7, while the empty option becomes 0 and then null,
    // which stands for all shops. A comment of nothing but spaces is sent as null too.
    const rest = { shop_id: Number(shop) || null, comment: form.comment.trim() || null }
    // The order matters: a failed save throws at the `await`, so `tellSaved` is not reached for an
    // expense that was not stored.
    const add = async () => {
      await saveExpense({ category, amount, date, recurring, end_date, ...rest })
      tellSaved({ date, recurring, end_date }, range)
    }
    // Without a truthy answer from `write` the sheet stays open and keeps what was typed, so the
    // user can try again.
    if (await write(add)) onClose()
  }

  // The shop field appears when there is a real choice or a suggested shop to show. Clearing the
  // start date puts today's Kyiv date back, so the form does not hold an empty one.
  return (
    <BottomSheet
      title="Нова витрата"
      zIndex={80}
      onClose={onClose}
      isBusy={isBusy}
      footer={
        <div className="ph-grow ph-stack">
          <ErrorLine>{error}</ErrorLine>
          <GlassButton isAccent isBusy={isBusy} busyLabel="Зберігаю…" onClick={handleSave}>
            Зберегти витрату
          </GlassButton>
        </div>
      }
    >
      <SectionLabel isFirst>Категорія</SectionLabel>
      <PillTabs<string>
        label="Категорія"
        options={options}
        value={form.category}
        onChange={(category) => change({ category })}
      />
      {note && <p className="ph-hint">{note}</p>}
      <SectionLabel>Сума, ₴</SectionLabel>
      <input
        className="ph-input"
        inputMode="decimal"
        placeholder="0"
        aria-label="Сума, ₴"
        value={form.amount}
        onChange={(event) => change({ amount: event.target.value })}
        onFocus={(event) => scrollIntoViewSoon(event.target)}
      />
      <SectionLabel>Дата</SectionLabel>
      <MobileDateField label="Дата" value={form.date} onChange={(date) => change({ date: date || kyivToday() })} />
      {(shops.length > 1 || ownShop) && (
        <>
          <SectionLabel>ФОП</SectionLabel>
          <select
            className="ph-input"
            aria-label="ФОП"
            value={shop}
            onChange={(event) => change({ shop: event.target.value })}
          >
            <option value="">Усі ФОПи (ділиться пропорційно обороту)</option>
            {shops.map(({ id, name }) => (
              <option key={id} value={id}>
                {name}
              </option>
            ))}
          </select>
        </>
      )}
      <div className="ph-row ph-monthly">
        <span className="ph-grow ph-lines">
          <b>Щомісяця</b>
          <small>Списується кожного місяця того ж числа</small>
        </span>
        <Toggle label="Щомісяця" on={form.recurring} onChange={(recurring) => change({ recurring })} />
      </div>
      {form.recurring && (
        <>
          <SectionLabel>До якої дати (необовʼязково)</SectionLabel>
          <MobileDateField
            isClearable
            label="До якої дати"
            placeholder="Без кінця"
            value={form.endDate}
            onChange={(endDate) => change({ endDate })}
          />
        </>
      )}
      <SectionLabel>Коментар</SectionLabel>
      <input
        className="ph-input"
        maxLength={MOST_COMMENT_LENGTH}
        placeholder="Напр. оренда складу"
        aria-label="Коментар"
        value={form.comment}
        onChange={(event) => change({ comment: event.target.value })}
        onFocus={(event) => scrollIntoViewSoon(event.target)}
      />
    </BottomSheet>
  )
}
