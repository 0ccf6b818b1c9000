import type { AssistantTip } from '@/assistant/advice'
import { hasRight, maySeeCosts } from '@/core/access'
import { isNoSkuKey } from '@/stock/stock'
import { logAction } from '../core/actionLog'
import { addDays } from '../core/days'
import type { RouteCall } from '../core/route'
import { lowStock } from '../finance/lowStock'
import { cardPrice, changeCardPrice } from '../stock/cardFacts'
import { endingDiscounts } from '../stock/endingDiscounts'
import { visibleRows } from '../stock/stockFacts'
import { counted } from './alerts'

export const goods = (count: number) => counted(count, 'товар', 'товари', 'товарів')
export const runningOut = (call: RouteCall) =>
  lowStock(call, { marketplace: 'all', window_days: 30, days_threshold: 14 })

const EXTRA_DAYS = 30
/** Those that are over stay so: what the goods cost since may be meant. */
const endingFor = ({ store, now, isShopShown }: RouteCall) =>
  endingDiscounts(store, now).filter((card) => isShopShown(card.shop_id) && cardPrice(card, now).discount_active)

export function tipsOf(call: RouteCall): AssistantTip[] {
  const { store, user } = call
  if (!hasRight(user, 'stock')) return []
  const ending = hasRight(user, 'prices') ? new Set(endingFor(call).map(({ sku }) => sku)).size : 0
  const [scarcest] = runningOut(call)
  const hasCostless =
    maySeeCosts(user) &&
    visibleRows(store).some(({ id, cost_price, qty }) => !isNoSkuKey(id) && cost_price === null && (qty ?? 0) > 0)
  const tips: (AssistantTip | false | undefined)[] = [
    ending > 0 && {
      id: 'disc_ending',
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
  const { store, at } = call
  call.need('prices')
  const cards = endingFor(call)
  if (cards.length === 0) return 'Знижок, що закінчуються, вже немає — продовжувати нічого.'
  const [done, refused] = [new Set<string>(), new Set<string>()]
  for (const card of cards) {
    const { sku, discount } = card
    if (!discount) continue
    const until = addDays(discount.until, EXTRA_DAYS)
    const error = changeCardPrice(store, card, { discount: { ...discount, until } })
    ;(error ? refused : done).add(sku)
  }
  if (done.size === 0) return 'Prom не прийняв змін — знижки лишились як були. Спробуйте трохи згодом.'
  logAction(store, 'product', `Продовжено знижки на Prom: ${goods(done.size)}`, at)
  const rest = refused.size > 0 ? ` Prom не прийняв: ${goods(refused.size)}.` : ''
  return `Готово: продовжив знижки на ${EXTRA_DAYS} днів — ${goods(done.size)}.${rest}`
}
