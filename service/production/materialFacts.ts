import { type InventoryCountRecord, isAwaited, type MaterialRecord } from '@/production/records'
import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import { rounded, sumOf } from '../core/money'
import { refuse } from '../core/refusal'

/** `avg_cost` is never rounded: a gram costs a fraction of a kopeck. */
type MaterialFacts = Omit<MaterialRecord, 'stock_value' | 'low_stock'>

declare module '../core/facts' {
  interface Facts {
    material: MaterialFacts
    materialCount: InventoryCountRecord
  }
}

export const roundedQty = (qty: number) => Math.round(qty * 1000) / 1000 || 0

export const askedMaterial = (store: Store, id: unknown) =>
  store.material.get(Number(id)) ?? refuse(404, 'Сировину не знайдено')

/** What awaited purchases still bring. */
const onItsWay = (store: Store, { id }: MaterialFacts) =>
  sumOf(
    store.rawPurchase
      .all()
      .filter(isAwaited)
      .flatMap(({ items }) => items),
    (line) => (line.material_id === id ? line.qty_ordered - line.qty_received : 0),
  )

export const materialRecord = (store: Store, material: MaterialFacts): MaterialRecord => ({
  ...material,
  stock_value: rounded(Math.max(0, material.qty) * material.avg_cost),
  low_stock: material.reorder_point > 0 && material.qty + onItsWay(store, material) < material.reorder_point,
})

/** What arrives with a cost enters the weighted average; where nothing was left, or nobody knew its cost, it sets the cost. */
export function moveMaterial(store: Store, material: MaterialFacts, delta: number, unitCost?: number) {
  const held = Math.max(0, material.qty)
  const isPriced = unitCost !== undefined && delta > 0
  const known = material.avg_cost || unitCost || 0
  const avg_cost = isPriced ? (held * known + delta * unitCost) / (held + delta) : material.avg_cost
  return store.material.put({ ...material, qty: roundedQty(material.qty + delta), avg_cost })
}

interface Count {
  note: string | null
  lines: readonly { material_id: number; actual_qty: number }[]
}
export function postCount(store: Store, { note, lines }: Count, at: string) {
  if (lines.length === 0) refuse(400, 'Введи фактичну кількість хоч для однієї позиції')
  let difference = 0
  for (const { material_id, actual_qty } of lines) {
    const material = askedMaterial(store, material_id)
    const delta = roundedQty(actual_qty - material.qty)
    difference += delta * material.avg_cost
    moveMaterial(store, material, delta)
  }
  logAction(store, 'stock', `Інвентаризація сировини: позицій ${lines.length}`, at)
  const id = store.materialCount.nextId()
  return store.materialCount.put({
    id,
    created_at: at,
    note,
    lines_count: lines.length,
    diff_value: rounded(difference),
  })
}
