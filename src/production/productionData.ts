/*
 * Holds the reads and writes of the production screens. Hooks read through the shared cache, some
 * of them again at an interval; most writes pass through `change`, which waits until the lists
 * they affect are read anew. Bookings of money and goods first compare a fresh record with what
 * the user saw. The `save…` functions just send, so refreshing is up to whoever calls them.
 */
import { at } from '@/core/api/contract'
import { byStatus } from '@/core/api/failures'
import { rereadKeys, thenRefreshed, unlessStored } from '@/core/api/freshReads'
import { useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { recordAt, recordIn } from '@/core/api/sharedRecord'
import { useWrite, type writeGuard } from '@/core/api/useWrite'
import { fetchFile } from '@/core/files'
import { normKey } from '@/core/format'
import { ifUnchanged } from '@/core/ifUnchanged'
import { dropKept } from '@/core/kept'
import { having } from '@/core/merged'
import { type Fact, readBefore } from '@/core/seen'
import type { DocumentKind, ProductionDocumentRecord } from './documents'
import { formatQty, formatUahSign } from './figures'
import type {
  CountBody,
  DocumentBody,
  MaterialBody,
  OrderBody,
  Placement,
  PurchaseBody,
  RecipeBody,
} from './productionContract'
import './productionContract'
import type {
  BomRecord,
  MaterialMovement,
  MaterialRecord,
  ProductionCompletion,
  ProductionOrderRecord,
  ProductionSupplierRecord,
  PurchaseOrderRecord,
  SupplierContacts,
} from './records'

const ROOT = '/api/production'

/** Ends once `lists` show it. Stocks, costs and debts hang together, so all else that is on the screen is read anew too. */
const change = <T>(write: Promise<T>, ...lists: string[]) => thenRefreshed(write, lists, ROOT)
/**
 * 'all' is a choice on the screen and not a status of the API, so it is sent as an empty filter;
 * 'open' stays 'open'.
 */
const chosen = (filter: string) => (filter === 'all' ? '' : filter)

/** After a lost answer the screen is read anew before the button works again: nothing here may be booked twice. */
export const useProductionWrite = (guard?: ReturnType<typeof writeGuard>) =>
  useWrite({ guard, otherwise: byStatus, reread: () => rereadKeys(ROOT) })

/**
 * The interval is in milliseconds: 300 000 is five minutes.
 */
export const useExpiring = () => useRead('/api/production/expiring', { refreshInterval: 300_000 })

// Raw materials

const MATERIALS = '/api/production/materials'
/**
 * Each search text is an address of its own. The former rows stay until the new answer is in, or
 * the list would go blank with each key typed.
 */
export const useMaterials = (search = '') => useRead(at(MATERIALS, { q: search }), { keepPreviousData: true })

/**
 * The contract has no GET for one material, so the record is picked out of the whole list, read
 * without a search. `formOf` turns it into the values of a form.
 */
export const materialIn = <T extends object>(id: number, formOf: (material: MaterialRecord) => T) =>
  recordIn(MATERIALS, id, ({ items }) => items, formOf, ROOT)
export const createMaterial = (material: MaterialBody & { qty: number | null; avg_cost: number | null }) =>
  change(sendJson('POST', MATERIALS, material), MATERIALS)
/**
 * Doesn't wait for any list, unlike creating and deleting. Call it where the rereading is taken
 * care of.
 */
export const saveMaterial = (id: number, material: MaterialBody) =>
  sendJson('PATCH', at('/api/production/materials/:id', { id }), material)
export const deleteMaterial = (id: number) =>
  change(sendJson('DELETE', at('/api/production/materials/:id', { id })), MATERIALS)
export const moveMaterial = (id: number, movement: MaterialMovement) =>
  change(sendJson('POST', at('/api/production/materials/:id/adjust', { id }), movement), MATERIALS)

export const useCounts = () => useRead('/api/production/inventory/counts')
/**
 * A count changes the stock as well as the list of counts, so it waits for both. The second
 * address is the stem of `/inventory/counts`.
 */
export const postCount = (count: CountBody) =>
  change(sendJson('POST', '/api/production/inventory/count', count), MATERIALS, '/api/production/inventory')

// Recipes

const RECIPES = '/api/production/boms'
export const useRecipes = () => useRead(RECIPES)
/**
 * As with materials, the recipe comes out of the list, since there is no GET for a single one.
 */
export const recipeIn = <T extends object>(id: number, formOf: (recipe: BomRecord) => T) =>
  recordIn(RECIPES, id, ({ items }) => items, formOf, ROOT)
export const saveRecipe = (recipe: RecipeBody) => sendJson('PUT', RECIPES, recipe)
/** A product has one recipe: another would take its place without a word. */
export async function addRecipe(recipe: RecipeBody) {
  // Asks the server and not the cache, as a recipe that someone else has just added would
  // otherwise be overwritten unasked.
  const { items } = await readBefore(readOnce(RECIPES))
  // Both SKUs pass through `normKey`, so that two spellings which it makes equal count as one
  // product.
  const known = items.find(({ finished_sku }) => normKey(finished_sku) === normKey(recipe.finished_sku))
  // A refusal throws instead of returning, so the PUT isn't sent and the caller can't take it for
  // a saved recipe.
  if (known && !confirm(`Рецепт для ${known.finished_sku} вже є. Замінити його цим?`))
    throw new Error('Наявний рецепт лишився без змін')
  return change(saveRecipe(recipe), RECIPES)
}
export const deleteRecipe = (id: number) => change(sendJson('DELETE', at('/api/production/boms/:id', { id })), RECIPES)

// Orders and their stages

const ORDERS = '/api/production/orders'
/**
 * The board carries the orders too, so writes to an order or a stage wait for it along with their
 * own list. Otherwise a moved card could jump back for a moment.
 */
const BOARD = '/api/production/board'
export const useOrders = (status: string) =>
  useRead(at(ORDERS, { status: chosen(status) }), { refreshInterval: 30_000 })
export const useToProduce = () => useRead('/api/production/to-produce', { refreshInterval: 60_000 })
export const useOrder = (id: number) => useRead(at('/api/production/orders/:id', { id }))
export const useAssignees = () => useRead('/api/production/team-members')

export const createOrder = (order: OrderBody) => change(sendJson('POST', ORDERS, order), ORDERS, BOARD)
/** Names the choice of an order's stage, on the board and in its dialog. */
export const stageKey = (id: number) => `production-stage:${id}`
/**
 * A failed answer doesn't prove that the move failed. The order is then looked up, and if the
 * placement is already stored the write counts as done; otherwise the failure goes on to the
 * caller.
 */
export function placeOrder(id: number, placement: Placement) {
  const write = sendJson('PATCH', at('/api/production/orders/:id/stage', { id }), placement)
  // Compares against the part that was asked for, so a move to stage 3 doesn't depend on the
  // assignee. With `{ assignee_id: 0 }` a stored null becomes 0 and matches.
  const isStored = ({ stage_id, assignee_id }: ProductionOrderRecord) =>
    having(placement)({ stage_id, assignee_id: assignee_id ?? 0 })
  // The catch sits inside `change`, so the lists are also read anew after a move that turned out
  // to be stored.
  return change(write.catch(unlessStored(at('/api/production/orders/:id', { id }), isStored)), ORDERS, BOARD)
}
/**
 * Finished goods also touch stock and batches, which lie outside `ROOT`. `change` has no place for
 * such addresses, hence the direct call.
 */
export const completeOrder = (id: number, completion: ProductionCompletion) =>
  thenRefreshed(
    sendJson('POST', at('/api/production/orders/:id/complete', { id }), completion),
    [ORDERS, BOARD],
    ROOT,
    '/api/master-stock',
    '/api/batches',
  )
export const cancelOrder = (id: number) =>
  change(sendJson('POST', at('/api/production/orders/:id/cancel', { id })), ORDERS, BOARD)

const STAGES = '/api/production/stages'
/**
 * Polled every 20 seconds, oftener than the order list with its 30, as people move cards side by
 * side.
 */
export const useBoard = () => useRead(BOARD, { refreshInterval: 20_000 })
export const useStages = () => useRead(STAGES)
export const addStage = (name: string) => change(sendJson('POST', STAGES, { name }), STAGES, BOARD)
export const renameStage = (id: number, name: string) =>
  change(sendJson('PATCH', at('/api/production/stages/:id', { id }), { name }), STAGES, BOARD)
export const deleteStage = (id: number) =>
  change(sendJson('DELETE', at('/api/production/stages/:id', { id })), STAGES, BOARD)

// Purchases and suppliers

const PURCHASES = '/api/production/purchase-orders'
export const usePurchases = (status: string) =>
  useRead(at(PURCHASES, { status: chosen(status) }), { refreshInterval: 30_000 })
const purchaseUrl = (id: number) => at('/api/production/purchase-orders/:id', { id })
export const usePurchase = (id: number) => useRead(purchaseUrl(id))

export const createPurchase = (purchase: PurchaseBody) => change(sendJson('POST', PURCHASES, purchase), PURCHASES)

/**
 * A label and the text to compare. Just the debt counts for a payment: goods that arrive meanwhile
 * leave it at 500 and don't stop the booking, while a debt that fell to 0 does.
 */
const DEBT: Fact<PurchaseOrderRecord> = ['Борг', ({ debt }) => formatUahSign(debt)]
/**
 * Lines with nothing received are skipped, so an untouched purchase gives an empty text. With 4 of
 * 10 metres in, it reads 'FAB-1 4 м', which also tells the user what a colleague booked.
 */
const RECEIVED: Fact<PurchaseOrderRecord> = [
  'Прийнято',
  ({ items }) =>
    items
      .filter(({ qty_received }) => qty_received > 0)
      .map((line) => `${line.material_code} ${formatQty(line.qty_received)} ${line.unit}`)
      .join(', '),
]
/** Books the whole debt, as it is seen. */
export function payPurchase(seen: PurchaseOrderRecord) {
  const address = at('/api/production/purchase-orders/:id/pay', { id: seen.id })
  // The POST is a function and not a promise: it starts once the fresh record shows the same debt
  // as `seen`. Passed as a running request, it would book before the comparison.
  return change(
    ifUnchanged(DEBT, seen, readOnce(purchaseUrl(seen.id)), () => sendJson('POST', address, {})),
    PURCHASES,
  )
}
/** Without lines, all that remains. */
export function receivePurchase(seen: PurchaseOrderRecord, lines?: { item_id: number; qty: number }[]) {
  const address = at('/api/production/purchase-orders/:id/receive', { id: seen.id })
  // An undefined `lines` drops out of the JSON, leaving an empty object. An empty array would stay
  // in it and is a different request.
  return change(
    ifUnchanged(RECEIVED, seen, readOnce(purchaseUrl(seen.id)), () => sendJson('POST', address, { lines })),
    PURCHASES,
  )
}
export const cancelPurchase = (id: number) =>
  change(sendJson('POST', at('/api/production/purchase-orders/:id/cancel', { id })), PURCHASES)

const SUPPLIERS = '/api/production/suppliers'
export const useSuppliers = () => useRead(SUPPLIERS)
const supplierUrl = (id: number) => at('/api/production/suppliers/:id', { id })
export const useSupplier = (id: number) => useRead(supplierUrl(id))
/** Not from the list, which has no notes: a change of the telephone would take one away. */
export const supplierAt = <T extends object>(id: number, formOf: (supplier: SupplierContacts) => T) =>
  recordAt(supplierUrl(id), formOf, ROOT)
export const addSupplier = (supplier: SupplierContacts) => change(sendJson('POST', SUPPLIERS, supplier), SUPPLIERS)
export const saveSupplier = (id: number, supplier: SupplierContacts) => sendJson('PATCH', supplierUrl(id), supplier)
/** Under which a payment waits while its supplier's card is closed. */
export const paymentKey = (supplier: number) => `production-payment:${supplier}`
/**
 * The typed payment is dropped after the deletion has gone through. If that fails, the await
 * throws first and the draft is still there.
 */
export async function deleteSupplier(id: number) {
  await change(sendJson('DELETE', at('/api/production/suppliers/:id', { id })), SUPPLIERS)
  dropKept(paymentKey(id))
}
/**
 * Looks at the sum paid, not at the debt: a new purchase raises the debt but is no reason to stop
 * a payment. If 500 was paid meanwhile, 0 no longer matches and nothing is sent.
 */
const PAID: Fact<Pick<ProductionSupplierRecord, 'paid'>> = ['Оплачено', ({ paid }) => formatUahSign(paid)]
/**
 * Needs no more than the id and the sum paid, so both a row of the list and the supplier's card
 * will do. A null `po_id` makes it a general payment, tied to no purchase.
 */
export function paySupplier(
  seen: Pick<ProductionSupplierRecord, 'id' | 'paid'>,
  payment: { amount: number; po_id: number | null },
) {
  const address = at('/api/production/suppliers/:id/payments', { id: seen.id })
  return change(
    ifUnchanged(PAID, seen, readOnce(supplierUrl(seen.id)), () => sendJson('POST', address, payment)),
    SUPPLIERS,
  )
}
/**
 * A payment is addressed by its own id, without its supplier. The suppliers are reread, as their
 * paid and debt figures change with it.
 */
export const deletePayment = (id: number) =>
  change(sendJson('DELETE', at('/api/production/payments/:id', { id })), SUPPLIERS)

// Documents

const DOCUMENTS = '/api/production/documents'
const documentUrl = (id: number) => at('/api/production/documents/:id', { id })
export const useDocuments = (kind: string) => useRead(at(DOCUMENTS, { doc_type: chosen(kind) }))
export const useDocument = (id: number) => useRead(documentUrl(id))
/** Past the cache, which would still hold the number that was just used. */
export const readNextNumber = (doc_type: DocumentKind, shop_id: string) =>
  readOnce(at('/api/production/documents/next-number', { doc_type, shop_id }))
/** As the ФОП that sells calls and prices them. */
export const useItemSearch = (q: string, shopId: number | undefined) =>
  useRead(q ? at('/api/production/documents/item-search', { q }) : null, { shopId })

/**
 * Documents and suppliers have a GET of their own, so the form starts from the single record
 * instead of a row in the list.
 */
export const documentAt = <T extends object>(id: number, formOf: (document: ProductionDocumentRecord) => T) =>
  recordAt(documentUrl(id), formOf, ROOT)
export const addDocument = (document: DocumentBody) => change(sendJson('POST', DOCUMENTS, document), DOCUMENTS)
export const saveDocument = (id: number, document: DocumentBody) => sendJson('PATCH', documentUrl(id), document)
export const deleteDocument = (id: number) => change(sendJson('DELETE', documentUrl(id)), DOCUMENTS)
/**
 * Hands on the content alone; whatever else `fetchFile` returns is dropped here.
 */
export const readDocumentPdf = async (id: number) =>
  (await fetchFile(at('/api/production/documents/:id/pdf', { id }))).blob
/**
 * Sends without rereading anything. The status has to be asked for separately with
 * `readVchasnoStatus`, which goes past the cache.
 */
export const sendToVchasno = (id: number) => sendJson('POST', at('/api/production/documents/:id/send-vchasno', { id }))
export const readVchasnoStatus = (id: number) => readOnce(at('/api/production/documents/:id/vchasno-status', { id }))

// Expenses

export const useExpenses = (from: string, to: string) => useRead(at('/api/production/expenses', { from, to }))
export const useWorkerOutput = (from: string, to: string) => useRead(at('/api/production/worker-output', { from, to }))
