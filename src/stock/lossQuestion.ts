import type { Question } from '@/core/askFirst'
import { formatUah } from '@/core/format'
import { canSeeCosts } from '@/core/rights'
import type { MasterStockRecord } from './stock'

/** For a form that shows no profit beside its price. Whoever may not see the cost would learn it from the question. */
export function lossQuestion(price: number, { cost_price: cost }: Pick<MasterStockRecord, 'cost_price'>) {
  if (!cost || price >= cost || !canSeeCosts()) return null
  const text = (sum: number) => formatUah(sum, { digits: 'exact' })
  const question: Question = {
    title: `Продавати за ${text(price)}, нижче собівартості ${text(cost)}?`,
    text: `Кожна продана штука принесе щонайменше ${text(cost - price)} збитку.`,
    verb: 'Змінити ціну',
  }
  return question
}
