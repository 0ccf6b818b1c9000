/*
 * Shows the form in which an expense is entered, changed or deleted. ExpenseDialog holds the whole
 * form as one state, and Repetition and Details get it and hand back only the fields that change.
 * Submitting runs save: a new expense goes straight to store, a known one goes through saveForm,
 * which is given store to send the result. bodyOf turns the form's texts into the request body
 * only at that last step, so up to then empty text stands for null.
 */
import { ChevronDown, Repeat, Wallet } from 'lucide-react'
import { useId, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { kyivToday } from '@/core/time'
import { useIsMobile } from '@/core/useIsMobile'
import { DateField } from '@/ui_kit/DateField'
import { DeleteButton } from '@/ui_kit/DeleteButton'
import { Field, FieldRow, SelectField, TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { GlassGridSegment } from '@/ui_kit/GlassGridSegment'
import { LGToggle } from '@/ui_kit/LGToggle'
import { Note } from '@/ui_kit/Note'
import { saveForm } from '@/ui_kit/saveForm'
import { type ExpenseCategory, type ExpenseRecord, FINANCE_MARKETPLACE_FILTER, MOST_COMMENT_LENGTH } from '../expense'
import { changeExpense, deleteExpense, expenseIn, rereadExpenses, saveExpense, useMadeCosts } from '../financeData'
import type { DateRange } from '../financePeriods'
import { expenseNote, shopOfNewExpense } from '../newExpense'
import type { PnlReport } from '../pnl'
import { tellSaved } from '../savedExpense'
import {
  bodyOf,
  changesPast,
  commentHint,
  type ExpenseForm,
  formOf,
  marketplaceName,
  type Shops,
  shopName,
  valueText,
} from './expenseForm'
import './expenses.css'

/**
 * Keyed by the form's fields, since saveForm gets these names along with textOf, which is asked by
 * the same keys.
 */
const NAMES = {
  category: 'Категорія',
  amount: 'Сума, ₴',
  date: 'Дата',
  comment: 'Коментар',
  recurring: 'Щомісяця',
  end_date: 'До якої дати',
  shop_id: 'ФОП',
  marketplace: 'Майданчик',
}

interface Props {
  /** Absent for a new one. */
  initial: ExpenseRecord | undefined
  shops: Shops
  cats: readonly ExpenseCategory[]
  /** The days whose expenses are on the page. */
  range: DateRange
  /** Of these days. */
  report: PnlReport | undefined
  onClose: () => void
}
interface BlockProps {
  form: ExpenseForm
  onChange: (change: Partial<ExpenseForm>) => void
}

export function ExpenseDialog({ initial, shops, cats, range, report, onClose }: Props) {
  const isMobile = useIsMobile()
  // Worked out once, on the first render, and never set again: the form is compared with it to
  // tell whether anything was typed, and saveForm needs it as the starting point. A new expense
  // gives only its shop, and formOf fills in the rest, such as the rent category and today's date
  // in Kyiv.
  const [opened] = useState(() => formOf(initial ?? { shop_id: shopOfNewExpense(shops) }))
  const [form, setForm] = useState(opened)
  const { write, isBusy, error } = useWrite({
    otherwise: 'Не вдалося зберегти. Перевірте поля',
    reread: rereadExpenses,
    staysBusy: true,
  })
  // Spreads over the form of the current render, so a control that changes two fields has to pass
  // both in one call. A second call in the same event would start from the old form and drop the
  // first change.
  const change = (part: Partial<ExpenseForm>) => setForm({ ...form, ...part })
  const made = useMadeCosts(form.category, range)
  const [commentLabel, commentExample] = commentHint(form.category)

  // Takes the form as an argument instead of reading the state, because for a known expense
  // saveForm supplies the one to send. If the request rejects, tellSaved isn't reached, so nothing
  // is told as saved.
  async function store(whole: ExpenseForm) {
    const body = bodyOf(whole)
    await (initial ? changeExpense(initial.id, body) : saveExpense(body))
    tellSaved(body, range)
  }
  // A new expense has no stored version to be compared with, so it skips saveForm. For a known one
  // saveForm gets both the opened and the typed values, with names and readable texts for them.
  async function save() {
    if (!initial) return store(form)
    // One of the fields, recurring, is a boolean, while valueText takes text, hence String.
    const textOf = (field: keyof ExpenseForm, value: unknown) => valueText(field, String(value), cats, shops)
    await saveForm(expenseIn(initial, formOf), { opened, typed: form, names: NAMES, textOf }, store)
  }

  // The order of the conditions matters: a declined question sends no request, and the dialog
  // closes only after write reports success. Otherwise it stays open, where the error can be
  // shown.
  async function handleDelete(id: number) {
    if (confirm('Видалити витрату? Вона зникне з усіх періодів.') && (await write(() => deleteExpense(id)))) onClose()
  }

  // Comparing the JSON works because change keeps the order of the keys: typing the old value back
  // makes the form count as untouched again. The submit check only asks for some text in the
  // amount, not for a valid number. A category that isn't among cats gives the index -1, so no
  // segment is marked as active.
  return (
    <FormDialog
      icon={Wallet}
      title={initial ? 'Витрата' : 'Нова витрата'}
      subtitle="Списується з прибутку у «Фінансах»"
      maxWidth={560}
      zIndex={1300}
      isBusy={isBusy}
      isDirty={JSON.stringify(form) !== JSON.stringify(opened)}
      canSubmit={form.amount.trim() !== ''}
      error={error}
      onSubmit={() => write(save)}
      onClose={onClose}
      actions={initial && <DeleteButton disabled={isBusy} onClick={() => handleDelete(initial.id)} />}
    >
      <div className="kx-field">
        <span className="lg-label lg-label--soft">Категорія</span>
        <GlassGridSegment
          ariaLabel="Категорія"
          items={[...cats]}
          activeIndex={cats.findIndex(({ key }) => key === form.category)}
          onSelect={(index) => change({ category: cats[index]?.key ?? form.category })}
        />
      </div>
      <TextField
        label={commentLabel}
        placeholder={commentExample}
        hint={expenseNote(form.category, report, made)}
        maxLength={MOST_COMMENT_LENGTH}
        value={form.comment}
        onChange={(comment) => change({ comment })}
      />
      <FieldRow>
        <TextField
          label="Сума, ₴"
          inputMode="decimal"
          placeholder="0"
          autoFocus={!initial && !isMobile}
          value={form.amount}
          onChange={(amount) => change({ amount })}
        />
        <Field label={form.recurring ? 'З якої дати' : 'Дата'}>
          {(control) => (
            <DateField {...control} emptyText="не вказано" value={form.date} onChange={(date) => change({ date })} />
          )}
        </Field>
      </FieldRow>
      <Repetition form={form} onChange={change} />
      {initial && changesPast(initial, form, kyivToday()) && (
        <Note tone="warning">
          Це змінить і минулі місяці. Щоб вони лишились як були, поверніть суму, дату й «Щомісяця», вкажіть дату
          закінчення, а нову суму запишіть окремою витратою.
        </Note>
      )}
      <Details form={form} shops={shops} onChange={change} />
    </FormDialog>
  )
}

/**
 * Turning the switch off hides the end date but leaves it in the form, so turning it on again
 * brings it back. Nothing stale is sent meanwhile, as bodyOf sends null for the end date of an
 * expense that isn't monthly.
 */
function Repetition({ form, onChange }: BlockProps) {
  const id = useId()
  return (
    <div className="fin-repeat">
      <div>
        <label htmlFor={id}>
          <Repeat size={14} aria-hidden="true" /> Щомісяця
        </label>
        <LGToggle id={id} on={form.recurring} onChange={(recurring) => onChange({ recurring })} />
      </div>
      {form.recurring && (
        <>
          <p className="kx-hint">Списується кожного місяця того ж числа. Без дати закінчення — поки не вимкнете.</p>
          <Field label="До якої дати (необовʼязково)">
            {(control) => (
              <DateField
                {...control}
                emptyText="не вказано"
                min={form.date}
                value={form.end_date}
                onChange={(end_date) => onChange({ end_date })}
              />
            )}
          </Field>
        </>
      )}
    </div>
  )
}

/**
 * Folded, the button itself sums up the choice, for instance "Усі ФОПи · усі майданчики".
 * Unfolded, the two fields show it, so the button carries only the heading.
 */
function Details({ form: { shop_id, marketplace }, shops, onChange }: BlockProps & { shops: Shops }) {
  // The fields start unfolded if a shop or marketplace is already set. The condition is read on
  // the first render only, so clearing both later doesn't fold the block under the user's hands.
  const [isUnfolded, unfold] = useState(Boolean(shop_id || marketplace))
  const whose = shop_id ? shopName(shops, Number(shop_id)) : 'Усі ФОПи'
  const where = marketplace ? marketplaceName(marketplace) : 'усі майданчики'
  // Keeps the shop the form was opened with. If the current shop_id were used below, the option of
  // a shop that is no longer in the list would disappear as soon as another one was picked.
  const [stored] = useState(shop_id)
  // Ids become text, as the form holds them so. map makes a new array, so the push below doesn't
  // touch the shops prop.
  const shopOptions = shops.map(({ id, name }) => [String(id), name] as const)
  // Deleted since: without it the field would say that the expense is shared.
  if (stored && !shops.some(({ id }) => String(id) === stored))
    shopOptions.push([stored, shopName(shops, Number(stored))])
  return (
    <>
      <button
        type="button"
        className="fin-plain fin-details"
        aria-expanded={isUnfolded}
        onClick={() => unfold(!isUnfolded)}
      >
        <ChevronDown size={15} className="fin-chevron" aria-hidden="true" />
        {isUnfolded ? 'Деталі' : `${whose} · ${where}`}
      </button>
      {isUnfolded && (
        <div className="fin-details-fields">
          <SelectField
            label="ФОП"
            options={[['', 'Спільна — на всі ФОПи'], ...shopOptions]}
            value={shop_id}
            onChange={(id) => onChange({ shop_id: id })}
          />
          <SelectField
            label="Майданчик"
            options={FINANCE_MARKETPLACE_FILTER}
            value={marketplace}
            onChange={(code) => onChange({ marketplace: code })}
          />
          <p className="kx-hint">Спільна витрата ділиться між ФОПами пропорційно обороту за період.</p>
        </div>
      )}
    </>
  )
}
