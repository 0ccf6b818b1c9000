import {
  type KitList,
  MOST_COMPONENTS,
  MOST_OF_COMPONENT,
  type ProductKitRecord,
  type SavedKit,
} from '@/catalogue/productKit'
import { normKey } from '@/core/format'
import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import { field, type Input } from '../core/fields'
import { type RouteCall, refuse, route } from '../core/route'
import { takeUnsent } from '../orders/orderFacts'
import { askedGoods, refuseEarlier, skuField } from '../stock/asked'
import { withListed } from '../stock/cardFacts'
import { type KitFacts, kitsAvailable, kitsWith, partsNow } from '../stock/kitFacts'
import { isStockShared } from '../stock/places'
import { ensureRow, recountKit, setStock } from '../stock/stockFacts'

const COMPONENT = field.object({
  sku: skuField,
  qty: field.whole(1, MOST_OF_COMPONENT, 'Кількість складової — ціле число від 1 до 1000'),
})
const KIT = { sku: skuField, components: field.list(COMPONENT, MOST_COMPONENTS).min(1, 'Додайте хоча б одну складову') }

const kitOf = (store: Store, sku: string) => store.kit.all().find(({ id }) => normKey(id) === normKey(sku))
const askedKit = (store: Store, sku: string) => kitOf(store, sku) ?? refuse(404, 'Комплект не знайдено')

function kitRecord(store: Store, kit: KitFacts): ProductKitRecord {
  const row = store.stock.get(kit.id)
  return {
    sku: kit.id,
    name: row && row.name !== kit.id ? row.name : '',
    available: kitsAvailable(store, kit),
    qty: row?.qty ?? null,
    components: partsNow(store, kit.components).map(({ sku, qty }) => {
      const part = store.stock.get(sku)
      return { sku, qty, name: part?.name ?? '', stock: part ? withListed(part, part.qty) : null }
    }),
  }
}

function saveKit({ store, at, body }: RouteCall<Input<typeof KIT>>): SavedKit {
  const { id } = ensureRow(store, body.sku)
  const [holder] = kitsWith(store, id)
  if (holder) refuse(400, `${id} — складова комплекту ${holder.id}, тож сам комплектом бути не може`)
  const components = body.components.map(({ sku, qty }) => ({ sku: askedGoods(store, sku).id, qty }))
  for (const [place, { sku }] of components.entries()) {
    if (sku === id) refuse(400, 'Комплект не може складатися сам із себе')
    if (store.kit.get(sku)) refuse(400, `${sku} — теж комплект: вкажіть його складові`)
    if (components.findIndex((part) => part.sku === sku) < place) refuse(400, `Складову ${sku} вказано двічі`)
  }
  const kit = store.kit.put({ id, components })
  const moved = recountKit(store, kit, at)
  takeUnsent(store, at)
  logAction(store, 'stock', `Комплект ${id}: ${components.map(({ sku, qty }) => `${sku} × ${qty}`).join(', ')}`, at)
  const record = kitRecord(store, kit)
  return { ...record, synced: moved && { old_qty: moved.old_qty, new_qty: record.qty ?? 0 } }
}

export default [
  route('GET /api/product-kits', { right: 'stock' }, ({ store }): KitList => {
    const kits = store.kit.all().toSorted((a, b) => a.id.localeCompare(b.id))
    return { items: kits.map((kit) => kitRecord(store, kit)), stock_sync_enabled: isStockShared(store) }
  }),
  route('POST /api/product-kits', { right: 'stock_edit', body: KIT }, (call) => {
    if (kitOf(call.store, call.body.sku)) refuse(409, 'Комплект з таким артикулом уже є')
    refuseEarlier(call.store, call.body.sku)
    return saveKit(call)
  }),
  route('PUT /api/product-kits', { right: 'stock_edit', body: KIT }, (call) => {
    askedKit(call.store, call.body.sku)
    return saveKit(call)
  }),
  route('DELETE /api/product-kits', { right: 'stock_edit', query: { sku: skuField } }, ({ store, query, at }) => {
    const { id } = askedKit(store, query.sku)
    store.kit.remove(id)
    // Its pieces lie there as what it was made of: left as they are, they would be on sale twice.
    if (isStockShared(store)) setStock(store, id, 0, { at, source: 'kit_sync', isRegrouped: true })
    logAction(store, 'stock', `Комплект ${id} видалено`, at)
  }),
]
