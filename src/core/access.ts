// Who may do what, as pure functions of a user: the buttons and the service's routes ask the same ones.
import type { FinanceField, MemberPermissions } from './session'
import type { PageKey } from './shell'

export const FINANCE_FIELDS: Record<FinanceField, string> = {
  revenue: 'Виручка / сума замовлень',
  profit: 'Прибуток / маржа',
  commission: 'Комісія маркетплейсу',
  cogs: 'Собівартість',
  ltv: 'Витрачено клієнтом (LTV)',
}

export const MEMBER_SECTIONS = [
  'overview',
  'orders',
  'pos',
  'invoices',
  'chats',
  'customers',
  'calls',
  'tasks',
  'stock',
  'suppliers',
  'catalog',
  'products',
  'production',
  'listing',
  'market',
  'ads',
  'automations',
] as const
export type MemberSection = (typeof MEMBER_SECTIONS)[number]

/** Older records know fewer sections: holding the first opened the second as well. */
export const IMPLIED_SECTIONS = [
  ['orders', 'pos'],
  ['stock', 'suppliers'],
  ['products', 'catalog'],
  ['customers', 'calls'],
] as const

export type MemberAction =
  | 'ttn'
  | 'receipts'
  | 'order_cancel'
  | 'order_status'
  | 'prices'
  | 'stock_edit'
  | 'chat_reply'
  | 'bulk_export'
  | 'settings'
  | 'finance'

/** What members could do before actions were kept. */
export const DEFAULT_ACTIONS: MemberAction[] = [
  'ttn',
  'receipts',
  'order_cancel',
  'order_status',
  'prices',
  'stock_edit',
  'chat_reply',
  'bulk_export',
]

/** A section, an action, or one of three things that are neither. */
export type Right = MemberSection | MemberAction | 'bank' | 'owner' | 'operator'

/** What the rights follow from. */
export interface Holder {
  is_sub?: boolean
  is_superadmin?: boolean
  permissions?: MemberPermissions | null
}

export function normalizePermissions(record: Partial<MemberPermissions> | null | undefined) {
  const sections = new Set(record?.sections ?? [])
  if (Array.isArray(record?.actions)) return { ...record, sections: [...sections], actions: [...record.actions] }
  for (const [held, implied] of IMPLIED_SECTIONS) if (sections.has(held)) sections.add(implied)
  return { ...record, sections: [...sections], actions: [...DEFAULT_ACTIONS] as string[] }
}

const isSection = (right: Right) => MEMBER_SECTIONS.some((section) => section === right)

export function hasRight(user: Holder, right: Right): boolean {
  if (right === 'operator') return Boolean(user.is_superadmin)
  if (!user.is_sub) return true
  if (right === 'owner') return false
  if (right === 'bank') return user.permissions?.bank ?? !hiddenFieldsOf(user).has('revenue')
  const { sections, actions } = normalizePermissions(user.permissions)
  return (isSection(right) ? sections : actions).includes(right)
}

/** Such a member sees no other shop, but the account may have some. */
export const isKeptToShops = ({ is_sub, permissions }: Holder) => Boolean(is_sub && permissions?.shops?.length)

/** Members may be kept to some of the shops; no list means all. */
export function mayUseShop({ is_sub, permissions }: Holder, shop: number): boolean {
  const allowed = (is_sub && permissions?.shops) || []
  return allowed.length === 0 || allowed.includes(shop)
}

/** What news is about. */
export interface NewsTopic {
  /** All that it takes to see this anyway. */
  rights: readonly Right[]
  shop_id?: number
}
/** Wherever it is told: by a push, in Telegram, by a ringing browser, by the mascot or the assistant. */
export const mayHear = (user: Holder, { rights, shop_id }: NewsTopic) =>
  rights.every((right) => hasRight(user, right)) && (shop_id === undefined || mayUseShop(user, shop_id))

/** The finance figures that must not be in an answer to this person. */
export function hiddenFieldsOf({ is_sub, permissions }: Holder): ReadonlySet<string> {
  if (!is_sub || !permissions) return new Set()
  if (Array.isArray(permissions.hidden_fields)) return new Set(permissions.hidden_fields)
  return new Set(permissions.hide_finance ? Object.keys(FINANCE_FIELDS) : [])
}

/** What goods cost gives the profit away too. */
export function maySeeCosts(user: Holder): boolean {
  const hidden = hiddenFieldsOf(user)
  return !hidden.has('cogs') && !hidden.has('profit')
}

/** The section that opens a page to a team member. */
export const PAGE_SECTIONS: Partial<Record<PageKey, MemberSection>> = {
  overview: 'overview',
  orders: 'orders',
  products: 'products',
  stock: 'stock',
  chats: 'chats',
  tasks: 'tasks',
  ailisting: 'listing',
  market: 'market',
  customers: 'customers',
  calls: 'calls',
  catalog: 'catalog',
  production: 'production',
  adexport: 'ads',
  adshub: 'ads',
  suppliers: 'suppliers',
  pos: 'pos',
  invoices: 'invoices',
  automations: 'automations',
}
