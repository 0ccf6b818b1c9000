import { type Holder, hasRight, hiddenFieldsOf, type MemberAction, type MemberSection } from '@/core/access'

export interface MobilePermissions {
  isSub: boolean
  /** The finance figures to hide. */
  fin: ReadonlySet<string>
  can: (section: MemberSection) => boolean
  act: (action: MemberAction) => boolean
  canSeeBank: boolean
}

export function buildMobilePermissions(user: Holder | null | undefined): MobilePermissions {
  const holder = user ?? {}
  const has = (right: MemberSection | MemberAction) => hasRight(holder, right)
  const fin = hiddenFieldsOf(holder)
  const canSeeBank = hasRight(holder, 'bank') && !fin.has('revenue')
  return { isSub: Boolean(holder.is_sub), fin, can: has, act: has, canSeeBank }
}

/** For rows and cards, however deep they lie. The root sets it before it draws them. */
export let currentPermissions = buildMobilePermissions(null)
export function publishPermissions(permissions: MobilePermissions) {
  currentPermissions = permissions
}
