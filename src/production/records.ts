export const UNITS = ['шт', 'кг', 'г', 'м', 'см', 'л', 'мл', 'м²', 'пара', 'уп', 'рулон'] as const

/** Every quantity and cost of a material is in its own unit, which is only a label. */
export interface MaterialRecord {
  id: number
  code: string
  name: string
  unit: string
  qty: number
  avg_cost: number
  stock_value: number
  /** 0: none. */
  reorder_point: number
  low_stock: boolean
  shelf_life_days: number
  note: string | null
}
export interface MaterialList {
  items: MaterialRecord[]
  total: number
  total_value: number
}
/** `null` stands for a text that is no number: the server refuses it. */
export type MaterialMovement =
  { source: 'purchase' | 'adjust'; delta: number; unit_cost?: number | null } | { source: 'adjust'; set_qty: number }

export interface InventoryCountRecord {
  id: number
  created_at: string
  note: string | null
  lines_count: number
  /** Above 0 for a surplus. */
  diff_value: number
}

export interface BomLineRecord {
  /** A semi-finished product from the stock of goods, not a raw material. */
  is_component: boolean
  material_id: number | null
  component_sku: string | null
  /** For a whole run, not for a piece. */
  qty_per: number
}
export interface BomRecord {
  id: number
  finished_sku: string
  name: string | null
  /** The pieces that one run yields. */
  output_qty: number
  labor_cost: number
  overhead_cost: number
  shelf_life_days: number
  min_stock: number
  unit_cost: number
  items: BomLineRecord[]
}

export interface ConsumptionLineRecord {
  material_code: string
  material_name: string
  qty: number
  line_cost: number
}
export interface ProductionOrderRecord {
  id: number
  status: 'planned' | 'done' | 'canceled'
  finished_sku: string
  finished_name: string | null
  qty: number
  /** None: the materials are named at completion. */
  bom_id: number | null
  specs: string | null
  note: string | null
  stage_id: number | null
  assignee_id: number | null
  assignee_name: string | null
  /** What is planned, until the order is done. */
  total_cost: number
  material_cost: number
  labor_cost: number
  overhead_cost: number
  /** Of a good piece. */
  unit_cost: number
  good_qty: number
  scrap_qty: number
  completed_at: string | null
  consumption: ConsumptionLineRecord[]
}
export interface ProductionCompletion {
  labor_cost?: number | null
  overhead_cost?: number | null
  scrap_qty?: number
  consumption?: { material_id: number; qty: number }[]
}
export interface ToProduceRecord {
  bom_id: number
  finished_sku: string
  name: string | null
  current_qty: number
  min_stock: number
  max_producible: number
  recommend_qty: number
}
export interface ProductionAssignee {
  id: number
  name: string
}
export interface ProductionStageRecord {
  id: number
  name: string
  color: string | null
  is_final: boolean
}
export interface BoardStage extends ProductionStageRecord {
  orders: ProductionOrderRecord[]
}

export interface ExpiringBatchRecord {
  batch_id: number
  sku: string
  qty: number
  status: 'expired' | 'soon'
  days_left: number
  expires_at: string
}
export interface ExpiringBatches {
  expired_count: number
  soon_count: number
  items: ExpiringBatchRecord[]
}

export interface PurchaseOrderLineRecord {
  id: number
  material_code: string
  material_name: string
  unit: string
  qty_ordered: number
  qty_received: number
  qty_remaining: number
  unit_price: number
}
export interface PurchaseOrderRecord {
  id: number
  status: 'open' | 'partial' | 'received' | 'canceled'
  supplier_name: string | null
  goods_total: number
  /** Delivery and duty. */
  extra_cost: number
  total_cost: number
  paid: number
  debt: number
  note: string | null
  items: PurchaseOrderLineRecord[]
}
export interface SupplierPaymentRecord {
  id: number
  amount: number
  paid_at: string
  /** None: a general payment. */
  po_id: number | null
}
export interface SupplierContacts {
  name: string
  phone: string | null
  email: string | null
  note: string | null
}
export interface ProductionSupplierRecord extends SupplierContacts {
  id: number
  po_count: number
  billed: number
  paid: number
  /** Below 0: paid in advance. */
  debt: number
}
export interface ProductionSupplierDetails extends ProductionSupplierRecord {
  purchase_orders: PurchaseOrderRecord[]
  payments: SupplierPaymentRecord[]
}

export interface ProductionExpensesRecord {
  purchases_total: number
  production: { total: number; orders_count: number; material_cost: number; labor_cost: number; overhead_cost: number }
  months: { month: string; purchases: number; output: number }[]
}
export interface WorkerOutputRecord {
  assignee_id: number | null
  name: string
  good_qty: number
  scrap_qty: number
  cost: number
}

export const isAwaited = ({ status }: Pick<PurchaseOrderRecord, 'status'>) =>
  status !== 'received' && status !== 'canceled'
export const isPlanned = ({ status }: Pick<ProductionOrderRecord, 'status'>) =>
  status !== 'done' && status !== 'canceled'
