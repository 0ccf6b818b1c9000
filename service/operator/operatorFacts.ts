import type { AuditLogEntry } from '@/operator/panelRecords'
import { removeMemberThread } from '../assistant/supportFacts'
import type { AccountFacts } from '../core/accounts'
import type { AiUseFacts } from '../core/ai'
import { type Common, emptyStore, type Store } from '../core/facts'
import { removeFile } from '../core/files'
import { type RouteCall, refuse } from '../core/route'
import { endSessions } from '../core/sessions'

declare module '../core/facts' {
  interface CommonFacts {
    auditEntry: AuditLogEntry
    /** The last top-up of a provider's account. */
    serviceBalance: { id: string; topup_usd: number; topup_at: string; threshold_usd: number }
    /** What accounts that are gone have spent there. */
    pastAiUse: Pick<AiUseFacts, 'id' | 'model' | 'created_at' | 'cost_usd'>
  }
  interface Facts {
    /** What the operator has noted of a newcomer who got stuck. */
    stuckLead: { id: 'current'; called_at?: string | null; admin_note?: string | null }
  }
}

export const OPERATOR = { right: 'operator' } as const
export type Account = Readonly<AccountFacts>

export function audit({ common, user, at }: RouteCall, action: string, target_email?: string) {
  common.auditEntry.put({
    id: common.auditEntry.nextId(),
    created_at: at,
    admin_email: user.email,
    action,
    target_email,
  })
}

export const askedAccount = ({ common, params }: RouteCall): Account =>
  common.account.get(Number(params.id)) ?? refuse(404, 'Користувача не знайдено')

export const ownersOf = (common: Common) => common.account.where('is_sub', false)

export const newestFirst = <T extends { created_at: string }>(list: readonly T[]): T[] =>
  list.toSorted((one, other) => other.created_at.localeCompare(one.created_at))

/** A record of a store is named to the operator as "<account>-<its own id>". */
export const keyOf = (account: number, id: number) => `${account}-${id}`
export function openKey({ common, params, storeOf }: RouteCall) {
  const [account, id = 0] = (params.id ?? '').split('-').map(Number)
  const owner = common.account.get(account ?? 0) ?? refuse(404, 'Запис не знайдено')
  return { owner, store: storeOf(owner.id), id }
}

/** What a call that is made in this account's own name would see: all its shops, whichever the operator has chosen. */
export const callAs = (call: RouteCall, user: Account): RouteCall => ({
  ...call,
  user,
  store: call.storeOf(user.owner),
  session: { ...call.session, account: user.owner, user: user.id, acting_operator: call.user.id },
  shopId: null,
  isShopShown: () => true,
})

function removePerson(common: Common, user: number) {
  endSessions(common, user)
  for (const { id } of common.referralCode.where('user', user)) common.referralCode.remove(id)
  for (const { id } of common.referralPayout.where('user', user)) common.referralPayout.remove(id)
  for (const { id } of common.callbackRequest.where('user_id', user)) common.callbackRequest.remove(id)
  for (const { id } of common.signupLead.where('user_id', user)) common.signupLead.remove(id)
  for (const guest of common.supportGuest.where('owner_user_id', user))
    common.supportGuest.put({ ...guest, owner_user_id: 0 })
  common.referrer.remove(user)
  common.account.remove(user)
}

/** The providers have been paid, whatever becomes of the account. */
export function keepAiCosts({ pastAiUse }: Common, store: Store) {
  for (const { model, created_at, cost_usd } of store.aiUse.all())
    if (cost_usd > 0) pastAiUse.put({ id: pastAiUse.nextId(), model, created_at, cost_usd })
}

/** An owner goes with the team and all records; a member leaves the owner's records as they are. */
export function removeAccount(common: Common, store: Store, account: Account) {
  if (account.is_sub) {
    for (const { id } of store.pushDevice.where('user', account.id)) store.pushDevice.remove(id)
    if (account.avatar_url) removeFile(store, account.avatar_url)
    removeMemberThread(store, account.id)
    return removePerson(common, account.id)
  }
  for (const { id } of common.account.where('owner', account.id)) {
    removeMemberThread(store, id)
    removePerson(common, id)
  }
  for (const { id } of common.payLink.where('account', account.id)) common.payLink.remove(id)
  for (const { id } of common.pushAccount.where('account', account.id)) common.pushAccount.remove(id)
  emptyStore(store)
}

const TOPICS: Record<string, string> = {
  connect: 'Підключити магазин',
  rozetka: 'Підключити Розетку',
  np: 'Підключити Нову Пошту',
  np_sender: 'Налаштувати відправника',
  payments: 'Налаштувати оплати',
  automation: 'Налаштувати автоматику',
}
/** What a call that the mascot has booked is about. */
export const topicLabel = (topic: string) =>
  (Object.hasOwn(TOPICS, topic) && TOPICS[topic]) || 'Допомога з налаштуванням'
