import { byStatus } from '@/core/api/failures'
import { refreshKeys, rereadKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson, type WriteMethod } from '@/core/api/requests'
import { useWrite } from '@/core/api/useWrite'
import { fetchFile } from '@/core/files'
import type { DocumentItemSuggestion, DocumentKind, ProductionDocumentRecord, VchasnoStatusRecord } from './documents'
import type {
  BoardStage,
  BomRecord,
  ExpiringBatches,
  InventoryCountRecord,
  MaterialList,
  MaterialMovement,
  ProductionAssignee,
  ProductionCompletion,
  ProductionExpensesRecord,
  ProductionOrderRecord,
  ProductionStageRecord,
  ProductionSupplierDetails,
  ProductionSupplierRecord,
  PurchaseOrderRecord,
  SupplierContacts,
  ToProduceRecord,
  WorkerOutputRecord,
} from './records'

const ROOT = '/api/production'

export interface Items<T> {
  items: T[]
}

/** Stocks, costs and debts hang together, so every write has all that is on the screen read anew. */
async function change<T = unknown>(method: WriteMethod, path: string, body?: unknown) {
  const answer = await sendJson<T>(method, `${ROOT}${path}`, body)
  await refreshKeys(ROOT)
  return answer
}
const save = <T = unknown>(path: string, id: number | undefined, body: unknown) =>
  id === undefined ? change<T>('POST', path, body) : change<T>('PATCH', `${path}/${id}`, body)
const filter = (name: string, value: string) => (value === 'all' ? '' : `?${name}=${value}`)

/** After a lost answer the screen is read anew before the button works again: nothing here may be booked twice. */
export const useProductionWrite = (notice?: string) =>
  useWrite({ notice, otherwise: byStatus, reread: () => rereadKeys(ROOT) })

export const useExpiring = () => useRead<ExpiringBatches>(`${ROOT}/expiring`, { refreshInterval: 300_000 })

// Raw materials

export const useMaterials = (search = '') =>
  useRead<MaterialList>(`${ROOT}/materials${search && `?q=${encodeURIComponent(search)}`}`, { keepPreviousData: true })

interface MaterialBody {
  code: string
  name: string
  unit: string
  reorder_point: number
  shelf_life_days: number
  note: string | null
  qty?: number | null
  avg_cost?: number | null
}
export const readMaterial = async (id: number) =>
  (await readOnce<MaterialList>(`${ROOT}/materials`)).items.find((material) => material.id === id)
export const saveMaterial = (id: number | undefined, material: MaterialBody) => save('/materials', id, material)
export const deleteMaterial = (id: number) => change('DELETE', `/materials/${id}`)
export const moveMaterial = (id: number, movement: MaterialMovement) =>
  change('POST', `/materials/${id}/adjust`, movement)

export const useCounts = () => useRead<Items<InventoryCountRecord>>(`${ROOT}/inventory/counts`)
export const postCount = (note: string | null, lines: { material_id: number; actual_qty: number | null }[]) =>
  change('POST', '/inventory/count', { note, lines })

// Recipes

export interface RecipeBody extends Omit<BomRecord, 'id' | 'unit_cost' | 'items'> {
  items: (({ material_id: number } | { component_sku: string }) & { qty_per: number })[]
}
export const useRecipes = () => useRead<Items<BomRecord>>(`${ROOT}/boms`)
export const readRecipe = async (sku: string) =>
  (await readOnce<Items<BomRecord>>(`${ROOT}/boms`)).items.find(({ finished_sku }) => finished_sku === sku)
export const saveRecipe = (recipe: RecipeBody) => change('PUT', '/boms', recipe)
export const deleteRecipe = (id: number) => change('DELETE', `/boms/${id}`)

// Orders and their stages

export const useOrders = (status: string) =>
  useRead<Items<ProductionOrderRecord>>(`${ROOT}/orders${filter('status', status)}`, { refreshInterval: 30_000 })
export const useToProduce = () => useRead<Items<ToProduceRecord>>(`${ROOT}/to-produce`, { refreshInterval: 60_000 })
export const useOrder = (id: number) => useRead<ProductionOrderRecord>(`${ROOT}/orders/${id}`)
export const useAssignees = () => useRead<Items<ProductionAssignee>>(`${ROOT}/team-members`)

type OrderBody = Pick<ProductionOrderRecord, 'finished_sku' | 'finished_name' | 'qty' | 'bom_id' | 'specs' | 'note'>
export const createOrder = (order: OrderBody) => change<ProductionOrderRecord>('POST', '/orders', order)
export type Placement = { stage_id: number } | { assignee_id: number }
/** Names the choice of an order's stage, on the board and in its dialog. */
export const stageKey = (id: number) => `production-stage:${id}`
export const placeOrder = (id: number, placement: Placement) => change('PATCH', `/orders/${id}/stage`, placement)
export async function completeOrder(id: number, completion: ProductionCompletion) {
  await change('POST', `/orders/${id}/complete`, completion)
  await refreshKeys('/api/master-stock', '/api/batches')
}
export const cancelOrder = (id: number) => change('POST', `/orders/${id}/cancel`)

export const useBoard = () => useRead<{ stages: BoardStage[] }>(`${ROOT}/board`, { refreshInterval: 20_000 })
export const useStages = () => useRead<Items<ProductionStageRecord>>(`${ROOT}/stages`)
export const saveStage = (id: number | undefined, name: string) => save('/stages', id, { name })
export const deleteStage = (id: number) => change('DELETE', `/stages/${id}`)

// Purchases and suppliers

const PURCHASES = '/purchase-orders'
export const usePurchases = (status: string) =>
  useRead<Items<PurchaseOrderRecord>>(`${ROOT}${PURCHASES}${filter('status', status)}`, { refreshInterval: 30_000 })
export const usePurchase = (id: number) => useRead<PurchaseOrderRecord>(`${ROOT}${PURCHASES}/${id}`)

interface PurchaseBody {
  supplier_id: number | null
  extra_cost: number
  note: string | null
  items: { material_id: number; qty_ordered: number; unit_price: number }[]
}
export const createPurchase = (purchase: PurchaseBody) => change<PurchaseOrderRecord>('POST', PURCHASES, purchase)
export const payPurchase = (id: number) => change('POST', `${PURCHASES}/${id}/pay`, {})
/** Without lines, all that remains. */
export const receivePurchase = (id: number, lines?: { item_id: number; qty: number }[]) =>
  change('POST', `${PURCHASES}/${id}/receive`, { lines })
export const cancelPurchase = (id: number) => change('POST', `${PURCHASES}/${id}/cancel`)

export const useSuppliers = () => useRead<Items<ProductionSupplierRecord> & { total_debt: number }>(`${ROOT}/suppliers`)
export const useSupplier = (id: number) => useRead<ProductionSupplierDetails>(`${ROOT}/suppliers/${id}`)
export const readSupplier = async (id: number) =>
  (await readOnce<Items<ProductionSupplierRecord>>(`${ROOT}/suppliers`)).items.find((supplier) => supplier.id === id)
export const saveSupplier = (id: number | undefined, supplier: SupplierContacts) => save('/suppliers', id, supplier)
export const deleteSupplier = (id: number) => change('DELETE', `/suppliers/${id}`)
export const paySupplier = (id: number, amount: number, po_id: number | null) =>
  change('POST', `/suppliers/${id}/payments`, { amount, po_id })
export const deletePayment = (id: number) => change('DELETE', `/payments/${id}`)

// Documents

const DOCUMENTS = `${ROOT}/documents`
export const useDocuments = (kind: string) =>
  useRead<Items<ProductionDocumentRecord>>(`${DOCUMENTS}${filter('doc_type', kind)}`)
export const useDocument = (id: number) => useRead<ProductionDocumentRecord>(`${DOCUMENTS}/${id}`)
/** Past the cache, which would still hold the number that was just used. */
export const readNextNumber = (kind: DocumentKind) =>
  readOnce<{ number?: string }>(`${DOCUMENTS}/next-number?doc_type=${kind}`)
export const useItemSearch = (text: string) =>
  useRead<Items<DocumentItemSuggestion>>(text ? `${DOCUMENTS}/item-search?q=${encodeURIComponent(text)}` : null)

type DocumentHead = 'doc_type' | 'doc_date' | 'buyer_name' | 'buyer_edrpou' | 'buyer_address' | 'vat_percent' | 'note'
export interface DocumentBody extends Pick<ProductionDocumentRecord, DocumentHead> {
  shop_id: number | null
  number: string | null
  items: { name: string; qty: number; unit: string; price: number }[]
}
export const readDocument = (id: number) => readOnce<ProductionDocumentRecord>(`${DOCUMENTS}/${id}`)
export const saveDocument = (id: number | undefined, document: DocumentBody) =>
  save<ProductionDocumentRecord>('/documents', id, document)
export const deleteDocument = (id: number) => change('DELETE', `/documents/${id}`)
export const readDocumentPdf = async (id: number) => (await fetchFile(`${DOCUMENTS}/${id}/pdf`)).blob
export const sendToVchasno = (id: number) => sendJson('POST', `${DOCUMENTS}/${id}/send-vchasno`)
export const readVchasnoStatus = (id: number) => readOnce<VchasnoStatusRecord>(`${DOCUMENTS}/${id}/vchasno-status`)

// Expenses

export const useExpenses = (from: string, to: string) =>
  useRead<ProductionExpensesRecord>(`${ROOT}/expenses?from=${from}&to=${to}`)
export const useWorkerOutput = (from: string, to: string) =>
  useRead<{ workers: WorkerOutputRecord[] }>(`${ROOT}/worker-output?from=${from}&to=${to}`)
