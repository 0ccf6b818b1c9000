import type { OrderLineRecord } from '../order'

/** Quantities by the lines' `purchase_id`, as Rozetka knows them. */
export type Quantities = Readonly<Record<number, number>>

export const MOST_QUANTITY = 999
/** What is no number counts as one piece. */
export const asQuantity = (text: string): number => Math.min(MOST_QUANTITY, Math.max(1, Number.parseInt(text, 10) || 1))
const startOf = ({ quantity }: OrderLineRecord) => Math.round(Number(quantity)) || 1

/** None when Rozetka's ids of the lines have not come yet: then nothing can be changed. */
export function startQuantities(items: readonly OrderLineRecord[]): Quantities | null {
  const known = items.flatMap((item) => (item.purchase_id ? [[item.purchase_id, startOf(item)] as const] : []))
  return known.length > 0 ? Object.fromEntries(known) : null
}
export const changedQuantities = (start: Quantities, now: Quantities) =>
  Object.entries(now).flatMap(([id, quantity]) =>
    quantity === start[Number(id)] ? [] : [{ purchase_id: Number(id), quantity }],
  )

/** Why the quantity can't be changed here. */
export function quantityNote(marketplace: string): string {
  if (marketplace === 'rozetka') return 'Оновіть замовлення кнопкою «Оновити з Розетки» і спробуйте ще раз.'
  const [name, source] = marketplace === 'prom' ? ['Prom', 'Prom'] : ['Kasta', 'маркетплейсу']
  return `${name} не дає змінювати товари замовлення через API. Змініть кількість у кабінеті ${name}, а тут натисніть «Оновити з ${source}».`
}
