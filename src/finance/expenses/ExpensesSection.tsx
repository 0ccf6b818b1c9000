/*
 * Shows the expenses of a period with their total, each as a button that opens it. ExpensesSection
 * reads the feed and passes shops and onOpen on to the rows. Sums and numbers of charges come
 * ready in the answer, and nothing is added up here.
 */
import { Repeat } from 'lucide-react'
import type { Feed } from '@/core/api/useFeed'
import { dotted } from '@/core/format'
import type { ExpenseList, ExpenseRecord } from '../expense'
import { FeedFailure } from '../report/FeedFailure'
import { formatDateDmy, formatUahPrecise } from '../uah'
import { marketplaceName, type Shops, shopName } from './expenseForm'
import './expenses.css'

interface RowProps {
  shops: Shops
  onOpen: (expense: ExpenseRecord) => void
}

/**
 * Until there is data, neither the rows nor the message about an empty period appear, so a list
 * that is still loading isn't mistaken for an empty one.
 */
export function ExpensesSection({ expenses, ...row }: RowProps & { expenses: Feed<ExpenseList> }) {
  const list = expenses.data
  return (
    <section className="fin-section" aria-label="Витрати за період" aria-busy={expenses.isStale}>
      <header>
        <h2>Витрати за період</h2>
        {list && <b>{formatUahPrecise(list.total)}</b>}
      </header>
      <FeedFailure feed={expenses} />
      {list?.items.length === 0 && (
        <p className="kx-card fin-waiting">
          Витрат за цей період немає. Додайте оренду, зарплату, рекламу чи сервіси — вони спишуться з прибутку.
        </p>
      )}
      {list && list.items.length > 0 && (
        <div className="kx-card fin-rows">
          {list.items.map((expense) => (
            <ExpenseRow key={expense.id} expense={expense} {...row} />
          ))}
        </div>
      )}
    </section>
  )
}

/**
 * A single expense has one date. A monthly one reads "з" its first day, followed by "до" and the
 * end date only if there is one.
 */
function datesText({ date, recurring, end_date }: ExpenseRecord) {
  if (!recurring) return formatDateDmy(date)
  return `з ${formatDateDmy(date)}${end_date ? ` до ${formatDateDmy(end_date)}` : ''}`
}

/**
 * The main sum is what the period is charged, not the monthly amount. Three charges of 10 000 show
 * 30 000 with "10 000 × 3" below it. One charge needs no such line, and with none the amount is
 * shown as planned, since the period's sum alone wouldn't tell it.
 */
function ExpenseRow({ expense, shops, onOpen }: RowProps & { expense: ExpenseRecord }) {
  const { comment, recurring, shop_id, marketplace, amount, period_times } = expense
  // Only null means shared between all. An id that isn't in shops still gets the general name from
  // shopName.
  const about = [
    datesText(expense),
    shop_id === null ? 'усі ФОПи' : shopName(shops, shop_id),
    marketplace && marketplaceName(marketplace),
  ]
  return (
    <button type="button" onClick={() => onOpen(expense)}>
      <span className="fin-expense-name">
        <span className="fin-cut">
          <b>{expense.category_label}</b>
          {comment && ` · ${comment}`}
        </span>
        {recurring && (
          <span className="fin-note">
            <Repeat size={12} aria-hidden="true" /> щомісяця
          </span>
        )}
      </span>
      <b>{formatUahPrecise(expense.period_total)}</b>
      <span className="fin-note fin-cut">{dotted(...about)}</span>
      {period_times > 1 && (
        <span className="fin-note">
          {formatUahPrecise(amount)} × {period_times}
        </span>
      )}
      {period_times === 0 && <span className="fin-note">заплановано {formatUahPrecise(amount)}</span>}
    </button>
  )
}
