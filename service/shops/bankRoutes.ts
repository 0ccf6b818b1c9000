import { mayUseShop } from '@/core/access'
import { BANKS, type BankBalanceRecord, type BankProvider } from '@/shops/incomings'
import { dueOf } from '@/waybills/cashOnDelivery'
import { timeBefore } from '../core/days'
import type { Store } from '../core/facts'
import { field, type Input } from '../core/fields'
import { type RouteCall, refuse, route } from '../core/route'
import type { Seed } from '../core/seed'
import { openParts } from '../payments/transferUse'
import { connectedAccounts, heldOn, keyProblem } from './bankBalances'
import {
  type BankAccountFacts,
  type BankIncomingFacts,
  bankAccountId,
  creditMarked,
  isAwaited,
  openBankAccount,
  statementLines,
} from './bankFacts'
import { askedShop, type ShopFacts, shopRecord } from './shopFacts'

/** A bank takes its time for a balance; later ones are known for a while. */
const BALANCE_TAKES = { mono: 3_000, novapay: 7_000 }
const BALANCE_KEEPS = 15 * 60_000
const BETWEEN_STATEMENTS = 60_000

type Balance = Required<BankBalanceRecord>

function balanceOf(store: Store, account: BankAccountFacts, shop: ShopFacts, now: Date): Balance {
  const { shop_id, provider } = account
  const error = keyProblem(store, account, shop, now)
  const known = { shop_id, shop_name: shop.name, provider, balance: null, pending: false, cached: false, error }
  if (error) return known
  const askedAt = account.balance_asked_at ? Date.parse(account.balance_asked_at) : 0
  const age = now.getTime() - askedAt
  if (age > BALANCE_KEEPS) store.bankAccount.put({ ...account, balance_asked_at: now.toISOString() })
  if (age > BALANCE_KEEPS || age < BALANCE_TAKES[provider]) return { ...known, pending: true }
  return { ...known, balance: heldOn(store, account), cached: true }
}

const STATEMENT = { days: field.whole(1, 3_650).optional() }

const statement = (provider: BankProvider) => (call: RouteCall<unknown, Input<typeof STATEMENT>>) => {
  const { store, query, now, user } = call
  const shop = askedShop(call)
  const account = store.bankAccount.get(bankAccountId(shop.id, provider))
  if (!account || !shopRecord(shop)[`has_${provider}`]) return refuse(400, 'Рахунок не підключено')
  const error = keyProblem(store, account, shop, now)
  if (error) refuse(502, error)
  const readAt = account.statement_read_at ? Date.parse(account.statement_read_at) : 0
  if (provider === 'mono' && now.getTime() - readAt < BETWEEN_STATEMENTS)
    refuse(429, 'Monobank: не більше одного запиту виписки на 60 секунд')
  store.bankAccount.put({ ...account, statement_read_at: now.toISOString() })

  const since = timeBefore(now, query.days ?? BANKS[provider].days)
  // However old: what an order waits for, and what nobody has seen yet. Only Monobank's is ever reported as seen.
  const isDue = (one: BankIncomingFacts) => (provider === 'mono' && !one.is_seen) || isAwaited(store, one)
  const isAsked = (one: BankIncomingFacts) =>
    one.shop_id === shop.id && one.provider === provider && (one.at >= since || isDue(one))
  // Earlier versions have left open what came for orders that were marked as paid.
  creditMarked(store, openParts(store, store.bankIncoming.all().filter(isAsked)), call.at)
  const asked = store.bankIncoming.all().filter(isAsked)
  for (const one of asked) if (!one.is_seen) store.bankIncoming.put({ ...one, is_shown: true })
  const incoming = asked
    .sort((one, other) => other.at.localeCompare(one.at))
    .flatMap((one) => statementLines(store, one, (order) => mayUseShop(user, order.shop_id)))
  return { incoming }
}

export default [
  route('GET /api/mono/balances', { right: 'bank' }, (call): { items: BankBalanceRecord[] } => ({
    items: connectedAccounts(call)
      .sort((one, other) => one.shop.id - other.shop.id || one.account.provider.localeCompare(other.account.provider))
      .map(({ account, shop }) => balanceOf(call.store, account, shop, call.now)),
  })),
  route('GET /api/mono/pending-count', { right: 'bank' }, (call) => {
    const by_shop: Record<number, number> = {}
    const shops = new Set(
      connectedAccounts(call).flatMap(({ account, shop }) => (account.provider === 'mono' ? [shop.id] : [])),
    )
    for (const { shop_id, provider, is_seen } of call.store.bankIncoming.all())
      if (!is_seen && provider === 'mono' && shops.has(shop_id)) by_shop[shop_id] = (by_shop[shop_id] ?? 0) + 1
    return { count: Object.values(by_shop).reduce((sum, count) => sum + count, 0), by_shop }
  }),
  route('POST /api/mono/mark-viewed', { right: 'bank' }, ({ store, user }) => {
    for (const one of store.bankIncoming.all())
      if (!one.is_seen && one.is_shown && mayUseShop(user, one.shop_id))
        store.bankIncoming.put({ ...one, is_seen: true })
  }),
  route('GET /api/shops/:id/mono/incoming', { right: 'bank', query: STATEMENT }, statement('mono')),
  route('GET /api/shops/:id/novapay/incoming', { right: 'bank', query: STATEMENT }, statement('novapay')),
]

export const bankSeed: Seed = {
  name: 'banks',
  version: 1,
  accounts: ['owner'],
  after: ['orders'],
  run: ({ store, now }) => {
    // Two shops have given their orders the same number: nobody but the seller knows whose payment it is.
    const [twin] = store.order
      .all()
      .filter((one) => one.marketplace === 'magento' && dueOf(one) > 0)
      .slice(-1)
    const other = store.order.all().findLast((one) => one.shop_id === 2 && one.marketplace === 'kasta')
    if (twin && other) store.order.put({ ...other, order_id: twin.order_id })
    for (const shop of store.shop.all())
      for (const provider of Object.keys(BANKS) as BankProvider[])
        if (shopRecord(shop)[`has_${provider}`]) openBankAccount(store, shop, provider, now)
  },
}
