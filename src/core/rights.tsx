import { type ReactNode, useSyncExternalStore } from 'react'
import {
  type Holder,
  hasRight,
  hiddenFieldsOf,
  type MemberAction,
  maySeeCosts,
  mayUseShop,
  normalizePermissions,
  PAGE_SECTIONS,
} from './access'
import { makeHearers } from './hearers'
import { type FinanceField, type SessionUser, storedUser } from './session'
import type { PageKey } from './shell'
import { writeJson } from './storage'

export const NO_RIGHT_TEXT = 'Немає права — попросіть власника акаунта'
/** Beside what belongs to the whole account. */
export const NO_SETTINGS_TEXT = 'Змінити може власник акаунта або той, кому відкрито налаштування.'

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

const changes = makeHearers()
/** The owner has given or taken some while this member was at work. */
export function takeNewRights(user: SessionUser) {
  writeJson('kordyx_user', user)
  changes.tell()
}
/** For what stays open for long: its buttons follow the rights. */
export const useNewRights = () => useSyncExternalStore(changes.listen, () => JSON.stringify(storedUser()?.permissions))

const me = (): Holder => storedUser() ?? {}

/** Each check reads the stored account anew, so a fresh sign-in counts from the next call on. Nothing for the owner. */
export function subUserPermissions() {
  const user = storedUser()
  return user?.is_sub ? normalizePermissions(user.permissions) : null
}

export function allowedSections(): Set<string> | null {
  const permissions = subUserPermissions()
  return permissions && new Set(permissions.sections)
}

export const canDo = (action: MemberAction) => hasRight(me(), action)
export const canUseShop = (shop: number) => mayUseShop(me(), shop)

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
export const hiddenFields = () => hiddenFieldsOf(me())
export const isFieldHidden = (field: FinanceField) => hiddenFields().has(field)
export const canSeeCosts = () => maySeeCosts(me())
export const anyFieldHidden = () => hiddenFields().size > 0

export const canSeeBank = () => hasRight(me(), 'bank')

export function FieldGuard({ field = 'profit', children }: { field?: FinanceField; children: ReactNode }) {
  return isFieldHidden(field) ? null : children
}
