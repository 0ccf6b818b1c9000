import type { AssistantTip } from '@/assistant/advice'
import { hasRight, maySeeCosts } from '@/core/access'
import { logAction } from '../core/actionLog'
import { addDays, kyivDay } from '../core/days'
import type { RouteCall } from '../core/route'
import { lowStock } from '../finance/lowStock'
import { changeCardPrice } from '../stock/cardFacts'
import { endingDiscounts } from '../stock/endingDiscounts'
import { discountDaysLeft } from '../stock/rowViews'
import { visibleRows } from '../stock/stockFacts'
import { counted } from './alerts'

export const goods = (count: number) => counted(count, 'товар', 'товари', 'товарів')
export const runningOut = (call: RouteCall) =>
  lowStock(call, { marketplace: 'all', window_days: 30, days_threshold: 14 })

const EXTRA_DAYS = 30
const endingFor = ({ store, now, isShopShown }: RouteCall) =>
  endingDiscounts(store, now).filter((card) => isShopShown(card.shop_id))

export function tipsOf(call: RouteCall): AssistantTip[] {
  const { store, user } = call
  if (!hasRight(user, 'stock')) return []
  const ending = hasRight(user, 'prices') ? new Set(endingFor(call).map(({ sku }) => sku)).size : 0
  const [scarcest] = runningOut(call)
  const hasCostless =
    maySeeCosts(user) && visibleRows(store).some((row) => row.cost_price === null && (row.qty ?? 0) > 0)
  const tips: (AssistantTip | false | undefined)[] = [
    ending > 0 && {
      id: 'discounts',
      title: `Знижки на Prom закінчуються: ${goods(ending)}`,
      text: 'Без знижки ціна підскочить. Можу продовжити всі одразу.',
      label: `Продовжити на ${EXTRA_DAYS} днів`,
      go: 'do:extend_discounts',
    },
    scarcest && {
      id: 'restock',
      title: 'Час докупити товар',
      text: `Першим закінчиться «${scarcest.name}»: лишилось ${scarcest.quantity_in_stock} шт.`,
      label: 'Що докупити?',
      go: 'ask:Що мені терміново докупити?',
    },
    hasCostless && {
      id: 'no_cost',
      title: 'Є товари без собівартості',
      text: 'Поки її немає, прибуток із цих товарів не рахується.',
      label: 'Показати',
      go: 'filter:stock:no_cost',
    },
  ]
  return tips.flatMap((tip) => tip || [])
}

/** A second call finds nothing that ends, so it does nothing twice. */
export function extendDiscounts(call: RouteCall): string {
  const { store, now, at } = call
  call.need('prices')
  const today = kyivDay(now)
  const cards = endingFor(call)
  if (cards.length === 0) return 'Знижок, що закінчуються, вже немає — продовжувати нічого.'
  let done = 0
  for (const card of cards) {
    const until = addDays(today, Math.max(0, discountDaysLeft(card, today) ?? 0) + EXTRA_DAYS)
    if (card.discount && !changeCardPrice(store, card, { discount: { ...card.discount, until } })) done++
  }
  if (done === 0) return 'Prom не прийняв змін — знижки лишились як були. Спробуйте трохи згодом.'
  logAction(store, 'product', `Продовжено знижок на Prom: ${done}`, at)
  const refused = done < cards.length ? ` Prom не прийняв: ${goods(cards.length - done)}.` : ''
  return `Готово: продовжив знижки на ${EXTRA_DAYS} днів — ${goods(done)}.${refused}`
}
