import { formatUah } from '@/core/format'
import type { IncomingMatch } from '../incomings'

export interface MatchLine {
  /** "paid": nothing is left to do. "surplus": the money isn't the seller's. "mismatch": he says what it is for. */
  state?: 'paid' | 'surplus' | 'mismatch'
  text: string
  /** What he can say. `isRest`: it is not the prepayment that is noted, but has come beside it. */
  answers?: { label: string; isRest?: true }[]
}

const exact = (sum: number | null | undefined) => formatUah(sum, { digits: 'exact' })

/** Only the seller knows what a buyer pays beyond what is owed: goods that were added, or another order. */
const NOT_HIS = 'Якщо це не доплата й не за інше замовлення, поверніть їх покупцю.'

/** The order doesn't need the money. */
function backText({ order_id, doubt }: IncomingMatch, amount: number): string {
  const sum = exact(amount)
  if (doubt === 'canceled') return `№${order_id} скасовано — поверніть ці ${sum} покупцю`
  if (doubt === 'refused') return `Посилку за №${order_id} не забрали — поверніть ці ${sum} покупцю`
  if (doubt === 'returned') return `Товар за №${order_id} повернуто — поверніть ці ${sum} покупцю`
  if (doubt === 'carrier') return `Оплату за №${order_id} візьме перевізник — ці ${sum} зайві, поверніть їх покупцю`
  return `№${order_id} вже оплачено, ці ${sum} — понад суму. ${NOT_HIS}`
}
/** The goods are here, and may go to the buyer once more. */
const isBack = ({ doubt }: IncomingMatch) => doubt === 'refused' || doubt === 'returned'

function creditedText({ status, order_id, fully_paid }: IncomingMatch): string {
  if (status === 'credited') return `Зараховано до №${order_id}`
  return fully_paid ? `Замовлення №${order_id} оплачено` : `Зараховано як передоплату за №${order_id}`
}
function surplusText(match: IncomingMatch, surplus: number): string {
  if (!match.doubt) return `${exact(surplus)} — понад суму. ${NOT_HIS}`
  // Whoever exchanges the goods has paid for the new order with it.
  const ways = isBack(match)
    ? ', зарахуйте в нове замовлення або надішліть товар знову'
    : ' або зарахуйте в нове замовлення'
  return backText(match, surplus) + ways
}

function dropperLine({ order_id, fully_paid, expected, doubt }: IncomingMatch, amount: number): MatchLine {
  const order = `дропера №${order_id}`
  if (doubt) return { text: `Замовлення ${order} видалено` }
  if (expected === 0)
    return {
      state: 'surplus',
      text: `Замовлення ${order} вже оплачено — ці ${exact(amount)} зайві, поверніть їх дроперу`,
    }
  if (expected && expected !== amount)
    return { text: `Оплата замовлення ${order}: ${exact(amount)} замість ${exact(expected)}` }
  return fully_paid
    ? { state: 'paid', text: `Замовлення ${order} оплачено` }
    : { text: `Оплата замовлення ${order} — підтвердьте її в «Дропшипінгу»` }
}

function invoiceLines({ order_id, fully_paid, surplus }: IncomingMatch, amount: number): MatchLine[] {
  if (!fully_paid) return [{ text: `${exact(amount)} — частина рахунку ${order_id}` }]
  const paid: MatchLine = { state: 'paid', text: `Рахунок ${order_id} оплачено` }
  return surplus ? [paid, { state: 'surplus', text: `${exact(surplus)} — понад суму. ${NOT_HIS}` }] : [paid]
}

/** Not credited, though there may be something to pay. */
function openLine(match: IncomingMatch, amount: number): MatchLine {
  const { order_id, price, doubt, noted = 0 } = match
  const expected = match.expected ?? price
  if (expected === 0) return { state: 'surplus', text: backText(match, amount) }
  if (doubt === 'noted') {
    const rest = (expected ?? 0) - noted
    return {
      state: 'mismatch',
      text: `За №${order_id} записано передоплату ${exact(noted)}, до сплати ще ${exact(rest)}. Що це за гроші?`,
      answers: [
        { label: amount === expected ? 'Уся сума' : 'Ця передоплата' },
        { label: amount === rest ? 'Решта суми' : 'Ще одна оплата', isRest: true },
      ],
    }
  }
  if (doubt === 'elsewhere')
    return {
      state: 'mismatch',
      text: `За №${order_id} платять іншому ФОПу, а гроші прийшли сюди`,
      answers: [{ label: `Зарахувати ${exact(amount)}` }],
    }
  const why = amount === expected ? 'Не зараховано' : 'Сума не збігається'
  return {
    state: 'mismatch',
    text: isBack(match)
      ? `${backText(match, amount)} або зарахуйте, якщо надсилаєте товар знову`
      : `${why}: до сплати за №${order_id} — ${exact(expected)}`,
    answers: [{ label: `Зарахувати ${exact(amount)}` }],
  }
}

/** What became of a payment, and what is left to do. */
export function matchLines(match: IncomingMatch, amount: number): MatchLine[] {
  const { status, order_id, surplus, missing } = match
  if (missing)
    return [{ state: 'surplus', text: `№${order_id} позначено «Оплачено», хоча надійшло на ${exact(missing)} менше` }]
  if (status === 'paid' || status === 'credited') {
    if (surplus === amount && !match.doubt) return [{ state: 'surplus', text: backText(match, amount) }]
    const credited: MatchLine = { state: 'paid', text: creditedText(match) }
    return surplus ? [credited, { state: 'surplus', text: surplusText(match, surplus) }] : [credited]
  }
  if (status === 'dropper') return [dropperLine(match, amount)]
  if (status === 'invoice') return invoiceLines(match, amount)
  if (status === 'returned') return [{ state: 'paid', text: `Повернуто покупцю за №${order_id}` }]
  if (status === 'ambiguous')
    return [{ text: `№${order_id} є в кількох ФОПів — відкрийте замовлення й позначте вручну` }]
  return [openLine(match, amount)]
}
