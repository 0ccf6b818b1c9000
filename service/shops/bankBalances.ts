import { mayUseShop } from '@/core/access'
import { DAY } from '../core/days'
import type { Store } from '../core/facts'
import { rounded } from '../core/money'
import type { RouteCall } from '../core/route'
import { type BankAccountFacts, NOVAPAY_KEY_DAYS } from './bankFacts'
import { isKeyEnded } from './endedKeys'
import { type ShopFacts, shopRecord } from './shopFacts'

export function connectedAccounts({ store, user }: Pick<RouteCall, 'store' | 'user'>) {
  return store.bankAccount.all().flatMap((account) => {
    const shop = store.shop.get(account.shop_id)
    if (!shop || !mayUseShop(user, shop.id) || !shopRecord(shop)[`has_${account.provider}`]) return []
    return [{ account, shop }]
  })
}

export function keyProblem(store: Store, { provider }: Pick<BankAccountFacts, 'provider'>, shop: ShopFacts, now: Date) {
  if (provider === 'mono') return isKeyEnded(store, shop, 'mono_token') ? "Unknown 'X-Token'" : null
  const savedAt = shop.details.novapay?.saved_at
  const isOutdated = savedAt && now.getTime() - Date.parse(savedAt) > NOVAPAY_KEY_DAYS * DAY
  return isOutdated || isKeyEnded(store, shop, 'novapay_refresh_token') ? 'Refresh Token більше не діє' : null
}

/** What lies on the account now. */
export function heldOn(store: Store, { shop_id, provider, opening }: BankAccountFacts): number {
  const received = store.bankIncoming.all().filter((one) => one.shop_id === shop_id && one.provider === provider)
  return rounded(received.reduce((sum, { amount }) => sum + amount, opening))
}
