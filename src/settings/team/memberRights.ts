import { FINANCE_FIELDS, hasRight, hiddenFieldsOf, normalizePermissions } from '@/core/access'
import { dotted } from '@/core/format'
import { CUSTOM_ROLE, MEMBER_ACTIONS, ROLE_PRESETS } from '@/core/roles'
import type { FinanceField, MemberPermissions } from '@/core/session'
import type { TeamMemberRecord } from '../records'

/** The editor's working copy. Each list holds a key once, in the order of adding. */
export interface MemberPermissionsForm {
  role: string
  secs: string[]
  actions: string[]
  hidden: FinanceField[]
  bank: boolean
  shops: number[]
}

export type NamedShop = { id: number; name: string }
export const shopLabel = (shops: readonly NamedShop[], id: number) =>
  shops.find((shop) => shop.id === id)?.name || `ФОП #${id}`

/** An older record opens with all that it allows, so that saving it takes nothing away. */
export function permissionsToForm(record: MemberPermissions | undefined, presetKey?: string): MemberPermissionsForm {
  const preset = ROLE_PRESETS.find(({ key }) => key === presetKey)?.rights
  const permissions: MemberPermissions | undefined = preset ? { ...preset, role: presetKey } : record
  const holder = { is_sub: true, permissions }
  const { sections, actions } = normalizePermissions(permissions)
  return {
    role: permissions?.role || CUSTOM_ROLE,
    secs: sections,
    actions,
    hidden: [...hiddenFieldsOf(holder)] as FinanceField[],
    bank: hasRight(holder, 'bank'),
    shops: permissions?.shops ?? [],
  }
}

export function formToPermissions({
  secs,
  actions,
  hidden,
  bank,
  shops,
  role,
}: MemberPermissionsForm): MemberPermissions {
  return { sections: secs, actions, hidden_fields: hidden, bank, shops, role }
}

/**
 * What is saved after two have changed a member's rights; `changes` is what this save brings. A role is taken whole:
 * together with what the other has ticked, it would allow more than either of them meant.
 */
export function settledRights(whole: MemberPermissionsForm, { shops: _, ...changes }: Partial<MemberPermissionsForm>) {
  if (whole.role === CUSTOM_ROLE || Object.keys(changes).length === 0) return whole
  return { ...permissionsToForm(undefined, whole.role), shops: whole.shops }
}

function actionsText(permissions: MemberPermissions | undefined): string {
  if (permissions?.legacy_actions) return 'може все, крім налаштувань'
  const count = permissions?.actions?.length
  return count ? `може: ${count} з ${Object.keys(MEMBER_ACTIONS).length}` : 'без додаткових прав'
}

export const roleLabel = (role: unknown) => ROLE_PRESETS.find(({ key }) => key === role)?.label

export function memberSummary({ email, permissions }: TeamMemberRecord, shops: readonly NamedShop[]): string {
  const { role, hidden, bank, shops: own } = permissionsToForm(permissions)
  return dotted(
    email,
    ROLE_PRESETS.find(({ key, rights }) => rights && key === role)?.label,
    actionsText(permissions),
    hidden.length > 0 ? `приховано: ${hidden.map((key) => FINANCE_FIELDS[key] ?? key).join(', ')}` : 'фінанси видні',
    bank ? 'рахунки видно' : 'рахунки приховано',
    `${permissions?.sections?.length ?? 0} розділів`,
    shops.length > 1 && (own.map((id) => shopLabel(shops, id)).join(', ') || 'усі ФОПи'),
  )
}
