import { at } from '@/core/api/contract'
import { readNow, thenRefreshed } from '@/core/api/freshReads'
import { refreshKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { SharedRecord } from '@/core/api/sharedRecord'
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
export const deleteKit = (sku: string) => thenRefreshed(sendJson('DELETE', at(KITS, { sku })), KITS)
