import { isCanceledStatus } from '@/core/orderStatuses'
import { paymentKind } from '@/orders/order'
import {
  BANKS,
  type BankBalanceRecord,
  type BankIncomingRecord,
  type BankProvider,
  type IncomingMatch,
  orderNumberIn,
} from '@/shops/incomings'
import type { Store } from './facts'
import { editOrder, markPaid, type OrderFacts } from './orderFacts'
import { askedOrder, mayUseShop } from './orderViews'
import { type RouteCall, refuse, route } from './route'
import type { Seed } from './seed'
import { askedShop, type ShopFacts, shopRecord } from './shops'

interface BankAccountFacts {
  /** "<shop>:<provider>" */
  id: string
  shop_id: number
  provider: BankProvider
  /** What lay on it before the first payment that is known. */
  opening: number
  /** When the bank was last asked for the balance, and for the statement. */
  balance_asked_at: string | null
  statement_read_at: string | null
}
interface BankIncomingFacts {
  /** The bank's number of the transaction. */
  id: string
  shop_id: number
  provider: BankProvider
  amount: number
  at: string
  description: string
  comment: string
  /** The order that it has paid, whole or in part. */
  paid: { order: number; is_full: boolean } | null
  is_seen: boolean
}
declare module './facts' {
  interface Facts {
    bankAccount: BankAccountFacts
    bankIncoming: BankIncomingFacts
  }
}

const DAY = 86_400_000
const HOUR = 3_600_000
/** A bank takes its time for a balance; later ones are known for a while. */
const BALANCE_TAKES = { mono: 3_000, novapay: 7_000 }
const BALANCE_KEEPS = 15 * 60_000
const BETWEEN_STATEMENTS = 60_000

const idOf = (shopId: number, provider: BankProvider) => `${shopId}:${provider}`
const dueOf = (order: OrderFacts) =>
  order.payment_status === 'paid' ? 0 : Math.max(0, order.amount_total - order.prepaid)

// What has come in -------------------------------------------------------------------------------------------------------

/** A bank account is connected: its statement tells what buyers have paid since. */
export function openBankAccount(store: Store, shop: ShopFacts, provider: BankProvider, now: Date) {
  const id = idOf(shop.id, provider)
  if (store.bankAccount.get(id)) return
  const opening = 18_240.5 + ((shop.id * 7_919) % 40) * 850
  store.bankAccount.put({ id, shop_id: shop.id, provider, opening, balance_asked_at: null, statement_read_at: null })

  let count = 0
  const receive = (at: number, amount: number, text: Pick<BankIncomingFacts, 'description' | 'comment'>) => {
    const incoming: BankIncomingFacts = {
      id: `${provider}-${shop.id}-${(9_500_000 + count++ * 1_237).toString(36)}`,
      shop_id: shop.id,
      provider,
      amount,
      at: new Date(Math.min(at, now.getTime() - count * 60_000)).toISOString(),
      ...text,
      paid: null,
      is_seen: provider !== 'mono' || at < now.getTime() - 1.5 * DAY,
    }
    return store.bankIncoming.put(incoming)
  }
  for (const [days, amount, description, comment] of OTHER_PAYMENTS[provider])
    receive(now.getTime() - days * DAY, Math.round(amount * (1 + shop.id / 20)), { description, comment })

  const since = new Date(now.getTime() - (BANKS[provider].days + 1) * DAY).toISOString()
  const invoices = store.order
    .all()
    .filter((order) => order.shop_id === shop.id && order.date_created > since && !isCanceledStatus(order.status))
    .filter((order) => order.client_last_name && paymentKind(order.payment_option_name) === 'invoice')
    // Each buyer pays to one of the shop's accounts.
    .filter((order) => (order.id % 3 === 0) === (provider === 'novapay'))
    .sort((one, other) => other.date_created.localeCompare(one.date_created))
  const paidAfter = (order: OrderFacts, amount: number) =>
    receive(Date.parse(order.date_created) + 2 * HOUR, amount, textOf(order, provider))
  for (const order of invoices.filter(({ payment_status }) => payment_status === 'paid'))
    credit(store, paidAfter(order, order.amount_total), order, true, now)
  const unpaid = invoices.filter((order) => dueOf(order) > 0)
  const isTwin = (order: OrderFacts) => isInSeveralShops(ordersNumbered(store, order.order_id))
  for (const order of unpaid.filter(isTwin)) paidAfter(order, dueOf(order))
  // One has paid too little, one a part in advance, the next nothing yet.
  for (const [position, order] of unpaid.filter((order) => !isTwin(order)).entries()) {
    if (position % 3 === 0) paidAfter(order, Math.max(1, dueOf(order) - 20))
    if (position % 3 === 1) credit(store, paidAfter(order, Math.ceil(dueOf(order) * 0.3)), order, false, now)
  }
}
const OTHER_PAYMENTS: Record<BankProvider, [daysAgo: number, amount: number, description: string, comment: string][]> =
  {
    mono: [
      [0.9, 1_200, 'Від: Савчук Ірина Петрівна', 'за замовлення № 204518 дякую!'],
      [2.4, 38_412, 'Від: ТОВ «ЕВО»', 'Виплата за Пром-оплатою'],
      [4.2, 5_000, 'Поповнення рахунку', ''],
    ],
    novapay: [
      [1.1, 12_640, 'Перерахування післяплат · 14 відправлень', ''],
      [5.1, 9_380, 'Перерахування післяплат · 9 відправлень', ''],
      [8.1, 11_920, 'Перерахування післяплат · 12 відправлень', ''],
    ],
  }
function textOf(order: OrderFacts, provider: BankProvider) {
  const payer = `Від: ${order.client_last_name} ${order.client_first_name}`
  const purpose = `Оплата за замовлення №${order.order_id}`
  return provider === 'mono'
    ? { description: payer, comment: purpose }
    : { description: `${payer} · ${purpose}`, comment: '' }
}

/** The payment belongs to this order: it is paid, or a part of it. */
function credit(store: Store, incoming: BankIncomingFacts, order: OrderFacts, isFull: boolean, now: Date) {
  const at = now.toISOString()
  store.bankIncoming.put({ ...incoming, paid: { order: order.id, is_full: isFull } })
  if (!isFull) editOrder(store, order, { prepaid: order.prepaid + incoming.amount }, at)
  else if (order.payment_status !== 'paid') markPaid(store, order, true, at)
}

function matchOf(store: Store, incoming: BankIncomingFacts): IncomingMatch | null {
  const about = (order: OrderFacts) => ({
    order_id: order.order_id,
    marketplace: order.marketplace,
    expected: dueOf(order),
    price: order.amount_total,
  })
  const paid = incoming.paid && store.order.get(incoming.paid.order)
  if (paid) return { status: 'paid', fully_paid: incoming.paid?.is_full, ...about(paid) }
  const number = orderNumberIn(`${incoming.description} ${incoming.comment}`)
  const [order, ...others] = number ? ordersNumbered(store, number) : []
  if (!order) return null
  // Nobody but the seller knows whose it is: all of them are to be looked at.
  if (isInSeveralShops([order, ...others])) return { status: 'ambiguous', ...about(order), marketplace: 'all' }
  return { status: 'amount_mismatch', ...about(order) }
}
const ordersNumbered = (store: Store, number: string) => store.order.all().filter(({ order_id }) => order_id === number)
const isInSeveralShops = (orders: OrderFacts[]) => new Set(orders.map(({ shop_id }) => shop_id)).size > 1

// Accounts ---------------------------------------------------------------------------------------------------------------

type Call = Pick<RouteCall<unknown>, 'store' | 'user'>

function connectedAccounts({ store, user }: Call) {
  return store.bankAccount.all().flatMap((account) => {
    const shop = store.shop.get(account.shop_id)
    if (!shop || !mayUseShop(user, shop.id) || !shopRecord(shop)[`has_${account.provider}`]) return []
    return [{ account, shop }]
  })
}

/** `cached`: the server holds it already. */
type Balance = BankBalanceRecord & { cached: boolean }

function balanceOf(store: Store, account: BankAccountFacts, shop: ShopFacts, now: Date): Balance {
  const { shop_id, provider } = account
  const known = { shop_id, shop_name: shop.name, provider, balance: null, pending: false, cached: false, error: null }
  const savedAt = shop.details.novapay?.saved_at
  if (provider === 'novapay' && savedAt && now.getTime() - Date.parse(savedAt) > NOVAPAY_KEYS_LAST)
    return { ...known, error: 'NovaPay: the refresh token does not apply (access denied)' }
  const askedAt = account.balance_asked_at ? Date.parse(account.balance_asked_at) : 0
  const age = now.getTime() - askedAt
  if (age > BALANCE_KEEPS) store.bankAccount.put({ ...account, balance_asked_at: now.toISOString() })
  if (age > BALANCE_KEEPS || age < BALANCE_TAKES[provider]) return { ...known, pending: true }
  const received = store.bankIncoming
    .all()
    .filter((one) => one.shop_id === shop_id && one.provider === provider)
    .reduce((sum, { amount }) => sum + amount, 0)
  return { ...known, balance: Math.round((account.opening + received) * 100) / 100, cached: true }
}
const NOVAPAY_KEYS_LAST = 30 * DAY

const statement = (provider: BankProvider) => (call: RouteCall<unknown>) => {
  const { store, query, now } = call
  const shop = askedShop(call)
  const account = store.bankAccount.get(idOf(shop.id, provider))
  if (!account || !shopRecord(shop)[`has_${provider}`]) return refuse(400, 'Рахунок не підключено')
  const { error } = balanceOf(store, account, shop, now)
  if (error) refuse(502, error)
  const readAt = account.statement_read_at ? Date.parse(account.statement_read_at) : 0
  if (provider === 'mono' && now.getTime() - readAt < BETWEEN_STATEMENTS)
    refuse(429, 'Monobank: не більше одного запиту виписки на 60 секунд')
  store.bankAccount.put({ ...account, statement_read_at: now.toISOString() })

  const since = new Date(now.getTime() - (Number(query.days) || BANKS[provider].days) * DAY).toISOString()
  const incoming = store.bankIncoming
    .all()
    .filter((one) => one.shop_id === shop.id && one.provider === provider && one.at >= since)
    .sort((one, other) => other.at.localeCompare(one.at))
    .map(
      (one): BankIncomingRecord => ({
        id: one.id,
        amount_uah: one.amount,
        time: Math.floor(Date.parse(one.at) / 1000),
        description: one.description,
        comment: one.comment,
        match: matchOf(store, one),
      }),
    )
  return { incoming }
}

const BANK = { right: 'bank' } as const

export default [
  route(
    'GET /api/mono/balances',
    (call) => ({
      items: connectedAccounts(call)
        .sort((one, other) => one.shop.id - other.shop.id)
        .map(({ account, shop }) => balanceOf(call.store, account, shop, call.now)),
    }),
    BANK,
  ),
  route(
    'GET /api/mono/pending-count',
    (call) => {
      const by_shop: Record<number, number> = {}
      const shops = new Set(
        connectedAccounts(call).flatMap(({ account, shop }) => (account.provider === 'mono' ? [shop.id] : [])),
      )
      for (const { shop_id, provider, is_seen } of call.store.bankIncoming.all())
        if (!is_seen && provider === 'mono' && shops.has(shop_id)) by_shop[shop_id] = (by_shop[shop_id] ?? 0) + 1
      return { count: Object.values(by_shop).reduce((sum, count) => sum + count, 0), by_shop }
    },
    BANK,
  ),
  route(
    'POST /api/mono/mark-viewed',
    ({ store, user }) => {
      for (const one of store.bankIncoming.all())
        if (!one.is_seen && mayUseShop(user, one.shop_id)) store.bankIncoming.put({ ...one, is_seen: true })
    },
    BANK,
  ),
  route('GET /api/shops/:id/mono/incoming', statement('mono'), BANK),
  route('GET /api/shops/:id/novapay/incoming', statement('novapay'), BANK),

  route<{ source?: unknown; unset?: unknown; txn_id?: unknown }>(
    'POST /api/orders/:id/mark-paid',
    (call) => {
      const { store, body, now } = call
      const order = askedOrder(call)
      if (body.source !== 'mono' && body.source !== 'novapay') {
        const isPaid = body.unset !== true
        markPaid(store, order, isPaid, now.toISOString())
        // A payment that was credited by mistake is free for another order again.
        for (const one of isPaid ? [] : store.bankIncoming.all())
          if (one.paid?.order === order.id) store.bankIncoming.put({ ...one, paid: null })
        return
      }
      call.need('bank')
      const incoming = store.bankIncoming.get(String(body.txn_id)) ?? refuse(404, 'Надходження не знайдено')
      if (!incoming.paid) credit(store, incoming, order, true, now)
      else if (incoming.paid.order !== order.id) refuse(409, 'Це надходження вже зараховано за інше замовлення')
    },
    { right: 'orders' },
  ),
]

export const bankSeed: Seed = {
  name: 'banks',
  version: 1,
  accounts: ['owner'],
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
