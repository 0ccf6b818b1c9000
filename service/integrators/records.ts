import { z } from 'zod'
import { CHANNEL_KEYS } from '@/core/vocab/channels'

// What version 1 answers. The functions that fill these records and the interface's description both follow from here.

const text = z.string()
const maybeText = text.nullable()
const sum = z.number()
const maybeSum = sum.nullable()
const whole = z.int()
const time = text.meta({ format: 'date-time' })
const marketplace = z.enum(CHANNEL_KEYS)

/** One status for all marketplaces. */
export const SHARED_STATUSES = [
  'new',
  'processing',
  'in_transit',
  'pickup_wait',
  'done',
  'canceled',
  'returned',
  'unknown',
] as const
export type SharedStatus = (typeof SHARED_STATUSES)[number]
const status = z.enum(SHARED_STATUSES)
/** Rozetka's codes are numbers. */
const status_raw = z.union([text, whole])

export const ACCOUNT = z.object({
  account: z.object({ id: whole, email: text, name: text }),
  key: z.object({ id: whole, name: text, scopes: z.array(z.enum(['read', 'write'])) }),
  shared_stock: z.boolean(),
  shops_count: whole,
})

export const SHOP = z.object({ id: whole, name: text, legal_name: maybeText, marketplaces: z.array(marketplace) })

export const ORDER = z.object({
  id: text,
  marketplace,
  shop_id: whole,
  shop_name: text,
  created_at: time,
  updated_at: time,
  status,
  status_raw,
  status_label: maybeText,
  customer: z.object({ name: text, first_name: text, last_name: text, phone: maybeText, email: maybeText }),
  delivery: z.object({
    method: maybeText,
    carrier: z.enum(['nova_poshta', 'ukrposhta', 'rozetka_delivery']).nullable(),
    address: maybeText,
    ttn: maybeText,
    status: z.enum(['created', 'in_transit', 'arrived', 'delivered', 'refused', 'returned', 'unknown']).nullable(),
    status_text: maybeText,
    cost: maybeSum,
  }),
  payment: z.object({
    method: maybeText,
    status: z.enum(['paid', 'unpaid']).nullable(),
    paid: z.boolean().nullable(),
  }),
  items: z.array(
    z.object({
      id: whole,
      sku: maybeText,
      name: text,
      quantity: sum,
      price: sum,
      total: sum,
      product_id: maybeText,
      external_id: maybeText,
    }),
  ),
  totals: z.object({ items_total: sum, price: sum, full_price: sum, currency: text }),
  economics: z.object({
    revenue: sum,
    commission: maybeSum,
    fees: sum,
    cogs: maybeSum,
    profit: maybeSum,
    margin_pct: maybeSum,
    estimated: z.boolean(),
  }),
  comment: maybeText,
  cancellation_reason: maybeText,
  tags: z.array(text),
})
export type IntegratorOrder = z.infer<typeof ORDER>

export const CHANGED_ORDER = z.object({ id: text, marketplace, shop_id: whole, status, status_raw })

export const STATUS = z.object({ status, label: text, status_raw: z.partialRecord(marketplace, z.array(status_raw)) })

export const PRODUCT = z.object({
  sku: text,
  name: text,
  name_uk: text,
  name_ru: maybeText,
  price: sum,
  currency: text,
  stock_qty: maybeSum,
  stock_source: z.enum(['kordyx', 'marketplace']),
  cost_price: maybeSum,
  barcodes: z.array(text),
  image_url: maybeText,
  updated_at: time,
  listings: z.array(
    z.object({
      shop_id: whole,
      marketplace,
      product_id: text,
      external_id: maybeText,
      sku: text,
      name: text,
      price: sum,
      currency: text,
      qty: maybeSum,
      presence: z.enum(['available', 'order', 'not_available']),
      status: z.enum(['active', 'blocked', 'archived']),
      cost_price: maybeSum,
      hidden_in_kordyx: z.boolean(),
    }),
  ),
})

export const STOCK_ROW = z.object({ sku: text, qty: maybeSum, name: text, cost_price: maybeSum, updated_at: time })

/** A row of a list of changes that stayed without effect. */
const FAILED_ROW = z.object({ sku: text, ok: z.literal(false), error: z.object({ code: text, message: text }) })
export type FailedRow = z.infer<typeof FAILED_ROW>
export const CHANGED_STOCK = z.union([
  z.object({
    sku: text,
    ok: z.literal(true),
    changed: z.boolean(),
    old_qty: maybeSum,
    new_qty: sum,
    clamped: z.boolean(),
  }),
  FAILED_ROW,
])
export const CHANGED_COST = z.union([
  z.object({ sku: text, ok: z.literal(true), cost: maybeSum, synced_listings: whole }),
  FAILED_ROW,
])

export const CUSTOMER = z.object({
  id: whole,
  name: text,
  phones: z.array(text),
  phone_display: text,
  emails: z.array(text),
  orders_count: whole,
  total_spent: sum,
  first_order_at: time.nullable(),
  last_order_at: time.nullable(),
  marketplaces: z.array(marketplace),
  tags: z.array(text),
  updated_at: time,
})

/** The answer about one record, or a short list. */
export const dataRecord = <T extends z.ZodType>(data: T) => z.object({ data })
export const pageRecord = <T extends z.ZodType>(item: T) => z.object({ data: z.array(item), next_cursor: maybeText })
