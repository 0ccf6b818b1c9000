import type { AssistantAnswer } from '@/assistant/advice'
import { hasRight, hiddenFieldsOf } from '@/core/access'
import { changePct } from '@/core/figures'
import { isSome, type KpiFigures, marginText, withoutCostText, withoutFeeText } from '@/finance/kpi'
import { shownSum } from '../core/money'
import type { RouteCall } from '../core/route'
import { withoutHidden } from '../finance/hiddenFigures'
import { comparedRange, type DayRange } from '../finance/reportScope'
import { salesFigures } from '../finance/salesFigures'
import { groupBy, sumLines } from '../finance/sums'
import { alertsOf } from './alerts'
import { askedSales } from './askedSales'
import { setupHintsOf } from './setupHints'
import { goods, runningOut, tipsOf } from './tips'

/** Answers from the account's own figures: the same that the overview and the stock show to this person. */
export type ShopAnswer = (call: RouteCall, question: string) => AssistantAnswer

const CLOSED: AssistantAnswer = {
  text: 'Ці дані для вас закрито. Якщо вони потрібні для роботи, попросіть власника акаунта.',
  mood: 'hold',
}
const TO_OVERVIEW = [{ label: 'Відкрити Огляд', go: 'page:overview' }]

const uah = (sum: number) => shownSum(Math.round(sum))
const listed = (lines: string[]) => lines.map((line) => `• ${line}`).join('\n')

/** All sales would pass for the sum that was asked for. */
const NOT_APART: AssistantAnswer = {
  text: 'Саме цього окремо не порахую. Скажу за сьогодні, вчора, останні 7 чи 30 днів, цей або минулий місяць і за рік — усього, на одному майданчику чи в одного ФОПа.',
  mood: 'think',
  actions: TO_OVERVIEW,
}

function compared(now: number, before: number | null | undefined, shown: (value: number) => string) {
  const change = changePct(now, before)
  if (typeof before !== 'number' || change === null) return shown(now)
  return `${shown(now)} (${change < 0 ? '−' : '+'}${Math.abs(Math.round(change))}%, було ${shown(before)})`
}

export const salesAnswer: ShopAnswer = (call, question) => {
  const hidden = hiddenFieldsOf(call.user)
  if (!hasRight(call.user, 'overview')) return CLOSED
  const asked = askedSales(call, question)
  if (!asked) return NOT_APART
  const figuresIn = (range: DayRange) => salesFigures(call, asked.linesIn(range))
  const now = figuresIn(asked.range)
  const rangeBefore = comparedRange(call, asked.range)
  const before = rangeBefore && figuresIn(rangeBefore)
  const margin = !hidden.has('revenue') && marginText(now)
  const profit =
    now.profit === null
      ? 'невідомий без собівартості'
      : `${compared(now.profit, before?.profit, uah)}${margin ? `, маржа ${margin}` : ''}`
  const check = now.avg_order_value === null ? '—' : uah(now.avg_order_value)
  const lines = [
    `Виручка: ${hidden.has('revenue') ? 'для вас закрито' : compared(now.revenue, before?.revenue, uah)}`,
    `Прибуток: ${hidden.has('profit') ? 'для вас закрито' : profit}`,
    `Замовлень: ${compared(now.orders_count, before?.orders_count, String)}${hidden.has('revenue') ? '' : `, середній чек ${check}`}`,
  ]
  if (now.profit !== null && !hidden.has('profit')) {
    const spent = hasRight(call.user, 'finance') ? asked.expensesIn(asked.range) : 0
    if (isSome(spent)) lines.splice(2, 0, `Після ваших витрат: ${uah(now.profit - spent)}`)
    const { revenue_without_cogs, revenue_without_fee } = withoutHidden<KpiFigures>(call.user, now)
    if (isSome(revenue_without_cogs)) lines.push(withoutCostText(uah(revenue_without_cogs)))
    if (isSome(revenue_without_fee)) lines.push(withoutFeeText(uah(revenue_without_fee)))
  }
  return {
    text: `Ваші продажі ${asked.words}${before ? ' проти попереднього періоду' : ''}:\n${listed(lines)}`,
    mood: 'happy',
    actions: TO_OVERVIEW,
  }
}

export const topProductsAnswer: ShopAnswer = (call, question) => {
  const byProfit = /прибут/.test(question)
  if (!hasRight(call.user, 'overview') || (byProfit && hiddenFieldsOf(call.user).has('profit'))) return CLOSED
  const asked = askedSales(call, question)
  if (!asked) return NOT_APART
  const best = [...groupBy(asked.linesIn(asked.range), (line) => line.article).values()]
    .map((lines) => ({ name: lines[0].name, ...sumLines(lines) }))
    .filter((product) => product.orders > 0 && (product.has_costs || !byProfit))
    .sort((one, other) => (byProfit ? other.profit - one.profit : other.quantity - one.quantity))
    .slice(0, 3)
  if (best.length === 0)
    return {
      text: `Продажів${byProfit ? ' із собівартістю' : ''} ${asked.words} немає — порівнювати поки нічого.`,
      mood: 'think',
    }
  const lines = best.map(
    ({ name, quantity, profit }) => `${name} — ${byProfit ? `${uah(profit)}, ` : ''}${quantity} шт.`,
  )
  return {
    text: `${byProfit ? 'Найбільше прибутку' : 'Найбільше продажів'} ${asked.words}:\n${listed(lines)}`,
    mood: 'wow',
    actions: TO_OVERVIEW,
  }
}

export const restockAnswer: ShopAnswer = (call) => {
  if (!hasRight(call.user, 'stock')) return CLOSED
  const rows = runningOut(call)
  // Buyers have ordered these already.
  const awaited = setupHintsOf(call).find(({ id }) => id === 'stock_to_buy')
  if (rows.length === 0 && !awaited)
    return { text: 'Термінового нічого: того, що продається, вистачить щонайменше на два тижні.', mood: 'happy' }
  const lines = rows
    .slice(0, 5)
    .map(
      ({ name, quantity_in_stock: left, days_of_stock }) =>
        `${name} — ${left ? `${left} шт., на ${days_of_stock < 1 ? 'менше ніж день' : `${days_of_stock} дн.`}` : 'уже немає'}`,
    )
  const scarce =
    rows.length > 0 && `Не вистачить і на два тижні: ${goods(rows.length)}. Найтерміновіше:\n${listed(lines)}`
  return {
    text: [awaited?.title, scarce].filter(Boolean).join('\n\n'),
    mood: 'point',
    actions: [{ label: 'Відкрити склад', go: 'page:stock' }],
  }
}

const LOOKED_AT = [
  ['orders', 'замовлення'],
  ['chats', 'чати'],
  ['stock', 'склад'],
  ['settings', 'підключення'],
] as const

export const checkUpAnswer: ShopAnswer = (call) => {
  const lookedAt = LOOKED_AT.flatMap(([section, name]) => (hasRight(call.user, section) ? name : []))
  if (lookedAt.length === 0) return CLOSED
  const [alerts, tips] = [alertsOf(call), tipsOf(call)]
  const parts = Object.entries({
    'Потребує уваги': alerts,
    'Варто налаштувати': setupHintsOf(call),
    'Можна покращити': tips,
  })
    .filter(([, found]) => found.length > 0)
    .map(([heading, found]) => `${heading}:\n${listed(found.map(({ title }) => title))}`)
  if (parts.length === 0) return { text: `Перевірив ${lookedAt.join(', ')} — усе гаразд.`, mood: 'happy' }
  const actions = alerts.slice(0, 3).map(({ title, go, by }) => ({ label: title, go: by ? `${go}:all` : go }))
  return { text: parts.join('\n\n'), mood: 'look', actions }
}
