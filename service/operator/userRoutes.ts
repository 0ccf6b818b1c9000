/*
 * Serves the operator's pages on users: counts, the list, profit by owner, and the actions on one
 * account. All routes require the operator's right. An action finds the account by the id in the
 * path, changes it and leaves an audit entry with the account's e-mail. Entering, blocking and
 * deleting are refused for a superadmin.
 */
import type { AdminMetricsRecord, ProfitByUser } from '@/operator/adminUser'
import { kyivDay, timeBefore } from '../core/days'
import { field } from '../core/fields'
import { type RouteCall, refuse, route } from '../core/route'
import { newSession } from '../core/sessions'
import { askedAccount, audit, keepAiCosts, newestFirst, OPERATOR, ownersOf, removeAccount } from './operatorFacts'
import { adminUserRecord, monthOf } from './userFigures'

/**
 * Gives the account to act on, or ends the call: 404 if there is none, 400 with the given text if
 * it is a superadmin.
 */
function askedSeller(call: RouteCall, refusal: string) {
  const account = askedAccount(call)
  return account.is_superadmin ? refuse(400, refusal) : account
}

export default [
  route('GET /api/admin/metrics', OPERATOR, ({ common, now }): AdminMetricsRecord => {
    // Filters and maps in one pass: an internal account yields an empty list and so drops out.
    // Members are not counted either.
    const times = ownersOf(common).flatMap(({ is_internal, created_at }) => (is_internal ? [] : created_at))
    return {
      total_users: times.length,
      signups_week: times.filter((time) => time >= timeBefore(now, 7)).length,
      signups_today: times.filter((time) => kyivDay(time) === kyivDay(now)).length,
    }
  }),

  route('GET /api/admin/users', OPERATOR, (call) => ({
    users: newestFirst(call.common.account.all()).map((account) => adminUserRecord(call, account)),
  })),

  route('GET /api/admin/users-profit', OPERATOR, (call) => {
    const byUser: ProfitByUser = {}
    for (const owner of ownersOf(call.common)) {
      const { has_costs, profit, margin_pct, revenue, revenue_without_cogs } = monthOf(call, owner)
      // The share of revenue whose cost of goods is known: with revenue 1,000, of which 250
      // without costs, it is 75. Null without revenue, which also avoids dividing by zero.
      const coverage_pct = revenue > 0 ? Math.round(100 * (1 - revenue_without_cogs / revenue)) : null
      // Owners without any costs are left out of the answer, rather than shown with a profit that
      // ignores them.
      if (has_costs) byUser[owner.id] = { profit, margin_pct: margin_pct ?? 0, coverage_pct }
    }
    return { profit: byUser }
  }),

  route('PATCH /api/admin/users/:id/note', { ...OPERATOR, body: { admin_note: field.exact(5_000) } }, (call) => {
    // The body is spread last, so its one declared field replaces the old value and the rest of
    // the account is kept.
    const { email } = call.common.account.put({ ...askedAccount(call), ...call.body })
    audit(call, 'змінив замітку', email)
  }),

  route('PATCH /api/admin/users/:id', { ...OPERATOR, body: { is_internal: field.flag() } }, (call) => {
    const { email, is_internal } = call.common.account.put({ ...askedAccount(call), ...call.body })
    audit(call, is_internal ? 'позначив внутрішнім' : 'зняв позначку «внутрішній»', email)
  }),

  route('POST /api/admin/users/:id/impersonate', OPERATOR, (call) => {
    const { id, email } = askedSeller(call, 'Увійти як адміністратор не можна')
    audit(call, 'увійшов в акаунт', email)
    // The session is opened for the seller's id, and the operator's own id goes along as the last
    // argument.
    return { token: newSession(call.common, id, call.now, call.device, call.user.id), user_email: email }
  }),

  route('POST /api/admin/users/:id/block', { ...OPERATOR, body: { note: field.filled(2_000) } }, (call) => {
    const account = askedSeller(call, 'Заблокувати адміністратора не можна')
    call.common.account.put({
      ...account,
      access_blocked: 'admin_blocked',
      admin_block_note: call.body.note,
      admin_blocked_at: call.at,
    })
    audit(call, 'заблокував', account.email)
  }),

  route('POST /api/admin/users/:id/unblock', OPERATOR, (call) => {
    // Uses askedAccount, so unlike blocking it is not refused for a superadmin.
    const account = askedAccount(call)
    call.common.account.put({ ...account, access_blocked: null, admin_block_note: null, admin_blocked_at: null })
    audit(call, 'розблокував', account.email)
  }),

  route('DELETE /api/admin/users/:id', OPERATOR, (call) => {
    const account = askedSeller(call, 'Видалити адміністратора не можна')
    const store = call.storeOf(account.owner)
    // Must come before the removal, which empties an owner's store together with its AI costs. A
    // member's uses stay in the owner's store, so there is nothing to carry over.
    if (!account.is_sub) keepAiCosts(call.common, store)
    removeAccount(call.common, store, account)
    // The account was read before the removal, so its e-mail is still at hand for the entry.
    audit(call, 'видалив акаунт', account.email)
  }),
]
