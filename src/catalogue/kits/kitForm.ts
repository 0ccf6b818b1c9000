import { formatNumber, normKey } from '@/core/format'
import { type KitComponent, MOST_OF_COMPONENT, type SavedKit } from '../productKit'

export interface ComponentRow {
  /** Tells the rows apart while their texts change. */
  id: number
  sku: string
  qty: string
}

export const kitComponents = (rows: readonly ComponentRow[]): KitComponent[] =>
  rows.filter(({ sku }) => sku.trim()).map(({ sku, qty }) => ({ sku: sku.trim(), qty: Number.parseInt(qty, 10) }))

/** By article, so that each component is a field of its own. */
export type Quantities = Record<string, number>
export const quantitiesOf = (components: readonly KitComponent[]): Quantities =>
  Object.fromEntries(components.map(({ sku, qty }) => [sku, qty]))

/** The way back, in the order of the rows; what a colleague has added comes last. */
export const componentsOf = (quantities: Quantities, rows: readonly KitComponent[]): KitComponent[] =>
  [...new Set([...rows.map(({ sku }) => sku), ...Object.keys(quantities)])].flatMap((sku) => {
    const qty = quantities[sku]
    return qty ? { sku, qty } : []
  })
/** Only the server can say what an article that is named twice stands for. */
export const isNamedTwice = (components: readonly KitComponent[]) =>
  new Set(components.map(({ sku }) => normKey(sku))).size < components.length

export function kitProblem(sku: string, components: readonly KitComponent[]): string | null {
  if (!sku.trim()) return 'Вкажіть артикул комплекту'
  if (components.length === 0) return 'Додайте хоча б одну складову'
  const isSound = components.every(({ qty }) => qty >= 1 && qty <= MOST_OF_COMPONENT)
  return isSound ? null : 'Кількість складової — ціле число від 1 до 1000'
}

export const pieces = (qty: number | null | undefined) => formatNumber(qty ?? 0, 0)

export function savedKitText(sku: string, synced: SavedKit['synced']): string {
  const saved = `Комплект ${sku.toUpperCase()} збережено`
  if (!synced || synced.old_qty === synced.new_qty) return saved
  return `${saved}. Залишок комплекту: ${pieces(synced.old_qty)} → ${pieces(synced.new_qty)} шт`
}
