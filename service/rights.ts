import { FINANCE_FIELDS, type MemberAction, normalizePermissions } from '@/core/rights'
import type { MemberPermissions } from '@/core/session'

const SECTIONS = {
  overview: 'розділ «Огляд» закрито',
  orders: 'розділ «Замовлення» закрито',
  pos: 'розділ «Каса» закрито',
  invoices: 'розділ «Рахунки» закрито',
  chats: 'розділ «Чати» закрито',
  customers: 'розділ «Покупці» закрито',
  calls: 'розділ «Дзвінки» закрито',
  tasks: 'розділ «Задачі» закрито',
  stock: 'розділ «Склад» закрито',
  suppliers: 'розділ «Постачальники» закрито',
  catalog: 'розділ «Каталог» закрито',
  products: 'розділ «Аналітика товарів» закрито',
  production: 'розділ «Виробництво» закрито',
  listing: 'розділ «AI-картки товарів» закрито',
  market: 'розділ «Аналіз ринку» закрито',
  ads: 'розділ «Реклама» закрито',
  automations: 'розділ «Автоматизації» закрито',
}
const ACTIONS: Record<MemberAction, string> = {
  ttn: 'створювати й змінювати накладні',
  receipts: 'видавати фіскальні чеки',
  order_status: 'змінювати статус замовлення',
  order_cancel: 'скасовувати замовлення',
  prices: 'змінювати ціни й знижки',
  stock_edit: 'змінювати залишки',
  chat_reply: 'відповідати покупцям у чатах',
  bulk_export: 'робити масові розсилки й вивантаження',
  settings: 'змінювати налаштування',
  finance: 'бачити фінанси',
}

/**
 * What a route can ask of a person: a section or an action, by the names that the client's buttons use, or one of the
 * last three. The text completes "Немає права: …".
 */
export const RIGHTS = {
  ...SECTIONS,
  ...ACTIONS,
  bank: 'бачити рахунки й надходження',
  owner: 'робити це може лише власник акаунта',
  operator: 'робити це може лише оператор',
}
export type Right = keyof typeof RIGHTS

interface Holder {
  is_sub: boolean
  is_superadmin: boolean
  permissions?: MemberPermissions | null
}

export function hasRight(user: Holder, right: Right): boolean {
  if (right === 'operator') return user.is_superadmin
  if (!user.is_sub) return true
  if (right === 'owner') return false
  if (right === 'bank') return user.permissions?.bank ?? !hiddenFieldsOf(user).has('revenue')
  const { sections, actions } = normalizePermissions(user.permissions)
  return (right in SECTIONS ? sections : actions).includes(right)
}

/** Members may be kept to some of the shops; no list means all. */
export function mayUseShop({ is_sub, permissions }: Holder, shop: number): boolean {
  const allowed = (is_sub && permissions?.shops) || []
  return allowed.length === 0 || allowed.includes(shop)
}

/** The finance figures that must not be in an answer to this person. */
export function hiddenFieldsOf({ is_sub, permissions }: Holder): ReadonlySet<string> {
  if (!is_sub || !permissions) return new Set()
  return new Set(permissions.hidden_fields ?? (permissions.hide_finance ? Object.keys(FINANCE_FIELDS) : []))
}

/** What goods cost gives the profit away too. */
export function maySeeCosts(user: Holder): boolean {
  const hidden = hiddenFieldsOf(user)
  return !hidden.has('cogs') && !hidden.has('profit')
}
