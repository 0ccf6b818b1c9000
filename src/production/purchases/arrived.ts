import { decimalOrZero, isBlank } from '../figures'
import type { PurchaseOrderLineRecord } from '../records'

/** What has arrived, by the id of its line. */
export type TypedQuantities = Readonly<Record<number, string>>

/** Whether somebody has typed what came, and that is not all that remains: a line left empty has not come yet. */
export function isPartTyped(
  open: readonly Pick<PurchaseOrderLineRecord, 'id' | 'qty_remaining'>[],
  typed: TypedQuantities,
): boolean {
  const textOf = (id: number) => typed[id] ?? ''
  const isOther = open.some(({ id, qty_remaining }) => decimalOrZero(textOf(id)) !== qty_remaining)
  return isOther && open.some(({ id }) => !isBlank(textOf(id)))
}
