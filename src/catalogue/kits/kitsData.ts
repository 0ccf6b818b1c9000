import { at } from '@/core/api/contract'
import { readNow, thenRefreshed } from '@/core/api/freshReads'
import { refreshKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { SharedRecord } from '@/core/api/sharedRecord'
import { readQty, sendStockQty } from '@/stock/stockData'
import '../catalogueContract'
import type { KitComponent } from '../productKit'
import { type Quantities, quantitiesOf } from './kitForm'

const KITS = '/api/product-kits'

export const useKits = () => useRead(KITS, { revalidateOnFocus: false })

/** What a kit consists of, as its editor has it. */
export const kitParts = (sku: string): SharedRecord<Quantities> => ({
  key: `${KITS}#${sku}`,
  async read() {
    const kit = (await readNow(KITS)).items.find((one) => one.sku === sku)
    return kit && quantitiesOf(kit.components)
  },
  refresh: () => refreshKeys(KITS),
})

interface KitBody {
  sku: string
  components: KitComponent[]
}
export const addKit = (kit: KitBody) => thenRefreshed(sendJson('POST', KITS, kit), KITS)
export const changeKit = (kit: KitBody) => sendJson('PUT', KITS, kit)
/** With shared stock its pieces lie there as what it was made of: left in its own row, they would be on sale twice. */
export async function deleteKit(sku: string, isShared: boolean) {
  await thenRefreshed(sendJson('DELETE', at(KITS, { sku })), KITS)
  if (!isShared) return
  try {
    if (await readQty(sku)) await sendStockQty(sku, 0, true)
  } catch {
    throw new Error(`Комплект ${sku.toUpperCase()} видалено. Поставте йому в Складі залишок 0: це не вдалося.`)
  }
}
