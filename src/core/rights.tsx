import type { ReactNode } from 'react'
import { type FinanceField, type MemberPermissions, storedUser } from './session'
import type { PageKey } from './shell'

export const FINANCE_FIELDS: Record<FinanceField, string> = {
  revenue: 'Виручка / сума замовлень',
  profit: 'Прибуток / маржа',
  commission: 'Комісія маркетплейсу',
  cogs: 'Собівартість',
  ltv: 'Витрачено клієнтом (LTV)',
}

/** The section that opens a page to a team member. */
export const PAGE_SECTIONS: Partial<Record<PageKey, string>> = {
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

export const NO_RIGHT_TEXT = 'Немає права — попросіть власника акаунта'

const FIRST_PAGES: PageKey[] = [
  'overview',
  'orders',
  'pos',
  'products',
  'stock',
  'catalog',
  'customers',
  'chats',
  'tasks',
  'invoices',
  'ailisting',
  'market',
  'calls',
  'suppliers',
  'automations',
]

export function normalizePermissions(record: Partial<MemberPermissions> | null | undefined) {
  const sections = new Set(record?.sections ?? [])
  if (Array.isArray(record?.actions)) return { ...record, sections: [...sections], actions: [...record.actions] }
  for (const [held, implied] of IMPLIED_SECTIONS) if (sections.has(held)) sections.add(implied)
  return { ...record, sections: [...sections], actions: [...DEFAULT_ACTIONS] as string[] }
}

/** Each check reads the stored account anew, so a fresh sign-in counts from the next call on. Nothing for the owner. */
export function subUserPermissions() {
  const user = storedUser()
  return user?.is_sub ? normalizePermissions(user.permissions) : null
}

export function allowedSections(): Set<string> | null {
  const permissions = subUserPermissions()
  return permissions && new Set(permissions.sections)
}

export function canDo(action: MemberAction): boolean {
  return subUserPermissions()?.actions.includes(action) ?? true
}

export function canSeePage(page: PageKey): boolean {
  if (page === 'settings') return true
  if (page === 'finance') return canDo('finance')
  if ((page === 'adshub' || page === 'adexport') && !storedUser()?.adshub_beta) return false
  const sections = allowedSections()
  if (!sections) return true
  const needed = PAGE_SECTIONS[page]
  return needed !== undefined && sections.has(needed)
}

export const firstAllowedPage = (): PageKey => FIRST_PAGES.find(canSeePage) ?? 'overview'

/** An owner's figures are never hidden. */
export function hiddenFields(): Set<string> {
  const user = storedUser()
  const permissions = user?.is_sub ? user.permissions : null
  if (!permissions) return new Set()
  if (Array.isArray(permissions.hidden_fields)) return new Set(permissions.hidden_fields)
  return new Set(permissions.hide_finance ? Object.keys(FINANCE_FIELDS) : [])
}
export const isFieldHidden = (field: FinanceField) => hiddenFields().has(field)
export const anyFieldHidden = () => hiddenFields().size > 0

export function canSeeBank(): boolean {
  const user = storedUser()
  if (!user?.is_sub) return true
  return user.permissions && 'bank' in user.permissions ? Boolean(user.permissions.bank) : !isFieldHidden('revenue')
}

export function FieldGuard({ field = 'profit', children }: { field?: FinanceField; children: ReactNode }) {
  return isFieldHidden(field) ? null : children
}
