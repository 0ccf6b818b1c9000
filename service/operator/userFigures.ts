/*
 * Works out what the operator sees of an account: its source, visits, AI costs, shops and last 30
 * days of trade. The record is put together from the smaller functions, which read the owner's
 * store and pick out the account's part by user id. Trade figures go through a call made in the
 * owner's name, so that they cover all shops and match the owner's overview.
 */
import { dotted } from '@/core/format'
import { MARKET_KEYS } from '@/core/vocab/channels'
import type { AdminUserRecord } from '@/operator/adminUser'
import type { AiUseFacts } from '../core/ai'
import { DAY, kyivDay, timeBefore } from '../core/days'
import type { Store } from '../core/facts'
import { playsIn } from '../core/played'
import type { RouteCall } from '../core/route'
import { accountLines, lastDays } from '../finance/reportScope'
import { sumLines } from '../finance/sums'
import { endedKeyText } from '../shops/endedKeys'
import { secretOf } from '../shops/shopFacts'
import { type Account, callAs } from './operatorFacts'

/**
 * Rounding to four decimals drops the noise of binary fractions: 0.1 + 0.2 gives 0.3. An empty
 * list gives 0.
 */
export const usdOf = (uses: readonly Pick<AiUseFacts, 'cost_usd'>[]) =>
  Number(uses.reduce((sum, { cost_usd }) => sum + cost_usd, 0).toFixed(4))

/** What a job has asked counts as the owner's. */
export const aiUsesOf = (store: Store, account: Account, since = '') =>
  store.aiUse.all().filter(({ user, created_at }) => (user ?? account.owner) === account.id && created_at >= since)

/** The latest first. */
export const visitsOf = (store: Store, account: Account) =>
  store.visit.where('user', account.id).toSorted((one, other) => other.last_seen_at.localeCompare(one.last_seen_at))

/**
 * The latest sign-in, which can be older than the last activity, since one sign-in may carry many
 * visits. Null if there are no visits.
 */
export const lastLoginOf = (store: Store, account: Account) =>
  store.visit
    .where('user', account.id)
    .map(({ signed_in_at }) => signed_in_at)
    .sort()
    .at(-1) ?? null

/** The last 30 days as the account's own overview has them. */
export const monthOf = (call: RouteCall, owner: Account) =>
  sumLines(accountLines(callAs(call, owner), lastDays(30, call.now)))

/**
 * Campaign marks win over a referral code. With neither, a member gets an empty string, and an
 * owner counts as having come directly.
 */
export function sourceOf({ utm_source, utm_campaign, utm_content, ref_code, is_sub }: Account): string {
  const marks = dotted(utm_source, utm_campaign, utm_content)
  return marks || (ref_code ? `реферал ${ref_code}` : is_sub ? '' : 'напряму')
}

const deadTokensOf = (store: Store) =>
  store.shop.all().flatMap((shop) =>
    MARKET_KEYS.filter(
      (mkt) => playsIn('refused', secretOf(shop, `${mkt}_api_token`)) || endedKeyText(store, shop.id, mkt),
    ).map((mkt) => {
      // The newest order of this shop in this market serves as the date since which the key is
      // dead; without orders it is undefined.
      const orders = store.order.where('shop_id', shop.id).filter(({ marketplace }) => marketplace === mkt)
      return {
        mkt,
        shop: shop.name,
        since: orders
          .map(({ date_created }) => date_created)
          .sort()
          .at(-1),
      }
    }),
  )

/**
 * Members get zeros, because the shops and orders belong to the owner and would otherwise be
 * counted again for each member.
 */
function businessOf(call: RouteCall, account: Account) {
  if (account.is_sub) return { shops_count: 0, orders_count: 0, orders_30d: 0, revenue_30d: 0, dead_tokens: [] }
  const store = call.storeOf(account.id)
  const { orders, revenue } = monthOf(call, account)
  return {
    shops_count: store.shop.all().length,
    orders_count: store.order.all().length,
    orders_30d: orders,
    revenue_30d: revenue,
    dead_tokens: deadTokensOf(store),
  }
}

/**
 * Reads the store of account.owner, so a member's visits and AI use are found in the owner's
 * store. Days are counted by the Kyiv calendar with both ends included: a sign-up today gives
 * account_days of 1, and one late yesterday already gives 2. Several visits that start on one day
 * make one active day.
 */
export function adminUserRecord(call: RouteCall, account: Account): AdminUserRecord {
  const store = call.storeOf(account.owner)
  const visits = visitsOf(store, account)
  const assisted = store.assisted.get(account.id)
  return {
    id: account.id,
    email: account.email,
    full_name: account.full_name ?? '',
    phone: account.phone ?? '',
    is_superadmin: account.is_superadmin,
    is_internal: account.is_internal ?? false,
    parent_user_id: account.is_sub ? account.owner : null,
    ...businessOf(call, account),
    ai_cost_30d: usdOf(aiUsesOf(store, account, timeBefore(call.now, 30))),
    created_at: account.created_at,
    last_seen_at: visits[0]?.last_seen_at ?? null,
    last_login_at: lastLoginOf(store, account),
    signup_src: sourceOf(account),
    account_days: (Date.parse(kyivDay(call.now)) - Date.parse(kyivDay(account.created_at))) / DAY + 1,
    active_days: new Set(visits.map(({ started_at }) => kyivDay(started_at))).size,
    app_platforms: [assisted?.has_app_ios && 'ios', assisted?.has_app_android && 'android'].flatMap((one) => one || []),
    admin_note: account.admin_note ?? '',
    admin_block_note: account.admin_block_note ?? '',
    admin_blocked_at: account.admin_blocked_at ?? null,
  }
}
