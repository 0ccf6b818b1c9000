/*
 * Turns a product's figures into one piece of advice with its wording, severity and steps. Five
 * rules are tried in a fixed order, each giving a verdict or null when it doesn't fit, and the
 * first verdict wins. If none fits, the advice is to change nothing, so the caller gets a verdict
 * in any case. The rules share no state and read just the figures and the number of days, which
 * serves the wording and not the limits.
 */
import type { ProductDecisionRecord } from '@/products/decision'
import type { ProductAdvice } from '@/products/sales'
import { rounded, shownSum } from '../core/money'

export interface Figures extends Omit<ProductDecisionRecord, 'ai_hint' | 'ai_hint_action' | 'ai_hint_explanation'> {
  /** Pieces that leave the stock a day, whichever channel sells them. */
  stock_pace: number
  /** Pieces that suppliers have on the way. */
  coming: number
  /**
   * Keeps doesNotSell from advising a clearance on goods that haven't had time to sell.
   */
  is_new: boolean
}

interface Verdict extends ProductAdvice {
  /** Short enough for a table's cell. */
  hint: string
  tone: ProductDecisionRecord['ai_hint_action']
}
type Rule = (goods: Figures, days: number) => Verdict | null

const THIN_MARGIN_PCT = 15
const pace = (velocity: number) => `${velocity.toLocaleString('uk-UA')} шт/день`
/**
 * Stock can be below zero when more is ordered than there is: -3 reads as 3 pieces short.
 */
const inStock = (left: number) => (left < 0 ? `на замовлення бракує ${-left} шт` : `на складі ${left} шт`)

const runsOut: Rule = ({ on_order, days_of_stock, quantity_in_stock: left, stock_pace, coming }) => {
  // Goods made to order have no stock to run out, and a null days_of_stock gives nothing to judge
  // by. Two weeks or more is enough.
  if (on_order || days_of_stock === null || days_of_stock >= 14) return null
  // Tops up to 30 days of sales over all channels, less what is in stock and on the way. At 2 a
  // day with 10 left and 20 coming that is 60 - 10 - 20 = 30; with -4 left and none coming it is
  // 64, as the shortage is added.
  const order = Math.ceil(stock_pace * 30) - left - coming
  const reasoning = `Зі складу йде ${pace(rounded(stock_pace))} по всіх каналах, ${inStock(left)}${coming ? `, їде ${coming} шт` : ''}.`
  const patience = 'Не давайте знижок, доки не прийде партія'
  // What is coming already covers the month, so a second order would be too much, even though the
  // stock is low now.
  if (order <= 0)
    return {
      severity: 'low',
      tone: 'neutral',
      action: 'hold',
      hint: `Їде ${coming} шт`,
      headline: 'Партія вже їде',
      reasoning,
      specific_steps: [patience],
      expected_outcome: '',
    }
  return {
    severity: days_of_stock < 7 ? 'high' : 'medium',
    tone: days_of_stock < 7 ? 'danger' : 'warn',
    action: 'reorder',
    hint: `Докупіть ${order} шт`,
    headline: left > 0 ? `Запасу лишилося на ${days_of_stock} дн` : 'Товар закінчився, а попит є',
    reasoning,
    specific_steps: [`Замовте в постачальника ${order} шт`, patience],
    expected_outcome: 'Запас на місяць продажів без перерви.',
  }
}

const doesNotSell: Rule = ({ sold_30d, stock_pace, quantity_in_stock: left, price, is_new }, days) => {
  // Both sales figures must be zero: goods that stand still on this card may leave the same stock
  // through another channel. With nothing left there is nothing to clear.
  if (is_new || sold_30d > 0 || stock_pace > 0 || left <= 0) return null
  return {
    severity: 'medium',
    tone: 'warn',
    action: 'clearance',
    hint: 'Розпродайте залишок',
    headline: 'Товар лежить без продажів',
    reasoning: `За ${days} дн жодного продажу за ціною ${shownSum(price)}, на складі ${left} шт.`,
    specific_steps: [
      'Дайте знижку 10–15% на два тижні',
      'Оновіть фото й назву',
      'Додайте його в комплект до ходового товару',
    ],
    expected_outcome: 'Гроші із залишку повернуться в обіг.',
  }
}

const thinMargin: Rule = ({ profit_30d, revenue_30d, price }, days) => {
  // A null profit can't be judged, and zero revenue would mean dividing by zero.
  if (profit_30d === null || !revenue_30d) return null
  // The rounded margin is what meets the limit: 1200 of 10000 is 12% and fits, while 14.6% becomes
  // 15% and passes as good enough. Below zero the same rule speaks of a loss, with high severity.
  const margin = Math.round((profit_30d / revenue_30d) * 100)
  if (margin >= THIN_MARGIN_PCT) return null
  return {
    severity: margin < 0 ? 'high' : 'medium',
    tone: margin < 0 ? 'danger' : 'warn',
    action: 'raise_price',
    hint: 'Перегляньте ціну або закупівлю',
    headline: margin < 0 ? 'Продається у збиток' : `Маржа лише ${margin}%`,
    reasoning: `За ${days} дн виручка ${shownSum(Math.round(revenue_30d))}, прибуток ${shownSum(Math.round(profit_30d))}.`,
    specific_steps: [`Спробуйте ціну ${shownSum(Math.ceil(price * 1.05))}`, 'Попросіть у постачальника кращу ціну'],
    expected_outcome: `Маржа наблизиться до ${THIN_MARGIN_PCT}%.`,
  }
}

const isDearer: Rule = ({ price, price_vs_min, recommended_price, competitors, velocity_trend }) => {
  // Speaks up from 5% above the cheapest competitor, and only with a recommended price that is
  // really lower. Rising sales silence it, since the present price isn't holding buyers back.
  if ((price_vs_min ?? 0) < 5 || !recommended_price || recommended_price >= price || velocity_trend === 'rising')
    return null
  return {
    severity: 'medium',
    tone: 'warn',
    action: 'lower_price',
    hint: 'Знизьте ціну',
    headline: `Дорожче за конкурентів на ${price_vs_min}%`,
    reasoning: `Ваша ціна ${shownSum(price)}, найдешевший конкурент продає за ${shownSum(competitors.min_price)}.`,
    specific_steps: [
      'Перевірте, чи в конкурента той самий товар',
      `Поставте ${shownSum(recommended_price)} і порівняйте продажі за тиждень`,
    ],
    expected_outcome: 'Більше замовлень від тих, хто сортує за ціною.',
  }
}

const isCheaper: Rule = ({ price, recommended_price, recommended_diff_pct, competitors, sold_30d }) => {
  // The recommended price must stay below the cheapest competitor, or the promise in the steps
  // would be false. At a price of 100, a recommended 108 and a competitor at 110 it fits and
  // promises 8 more a sale; with no competitor price the 0 fails the test. Goods without sales
  // give no ground for a rise.
  if (
    !recommended_price ||
    recommended_diff_pct < 3 ||
    sold_30d === 0 ||
    (competitors.min_price ?? 0) <= recommended_price
  )
    return null
  return {
    severity: 'low',
    tone: 'success',
    action: 'raise_price',
    hint: 'Можна підняти ціну',
    headline: 'Ви дешевші за всіх із запасом',
    reasoning: `Ваша ціна ${shownSum(price)}, найдешевший конкурент продає за ${shownSum(competitors.min_price)}.`,
    specific_steps: [`Поставте ${shownSum(recommended_price)}: ви й далі будете найдешевші`],
    expected_outcome: `На ${shownSum(Math.round(recommended_price - price))} більше з кожного продажу.`,
  }
}

const holds = ({ sold_30d, quantity_in_stock, velocity_30d }: Figures, days: number): Verdict => ({
  severity: 'low',
  tone: 'neutral',
  action: 'hold',
  hint: 'Без змін',
  headline: 'Змінювати нічого не треба',
  reasoning: `За ${days} дн продано ${sold_30d} шт (${pace(velocity_30d)}), ${inStock(quantity_in_stock)}.`,
  specific_steps: ['Увімкніть «Стежити», щоб не пропустити зміну цін у конкурентів'],
  expected_outcome: '',
})

/** The played AI: the first rule that fits the product's own figures. What a member may not see is not among them. */
export function verdictOn(goods: Figures, days: number): Verdict {
  // The order is the priority. Stock comes before price, and thinMargin before isDearer, so goods
  // sold at a loss are told to raise the price even when a competitor is cheaper.
  for (const rule of [runsOut, doesNotSell, thinMargin, isDearer, isCheaper]) {
    const verdict = rule(goods, days)
    if (verdict) return verdict
  }
  return holds(goods, days)
}
