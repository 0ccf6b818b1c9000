import { expect, test, vi } from 'vitest'
import { DEFAULT_ACTIONS, MEMBER_SECTIONS, type MemberAction } from '@/core/access'
import type { MemberPermissions } from '@/core/session'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { storeOf } from '../core/facts'
import type { Route } from '../core/route'
import { ROUTES } from '../modules'
import { startTestService } from '../testService'
import { plainFor } from './junkRequests'
import { isOfOthers, nameOf, shipFromFirst } from './routeAddresses'

// Every route that writes is asked here for records that exist: a new route that forgets a right is found by being there.

const { records, askAs, addMember } = startTestService()
const OWN_SHOP = 2

type Change = ReturnType<typeof records.changes>[number]
// biome-ignore lint/suspicious/noExplicitAny: records of every kind are looked at
type Fields = Record<string, any>

const differs = ({ before, after }: Change, ...names: string[]) =>
  names.some((name) => JSON.stringify((before as Fields)?.[name]) !== JSON.stringify((after as Fields)?.[name]))
const isOne = (change: Change, ...kinds: string[]) => kinds.includes(change.kind)
const isChanged = (change: Change, kind: string) => change.kind === kind && change.before && change.after
const isGone = (change: Change, ...kinds: string[]) => isOne(change, ...kinds) && change.before && !change.after
const isPaid = (order?: object) => (order as Fields)?.payment_status === 'paid'
const isCanceled = (order?: object) => isCanceledStatus((order as Fields)?.status ?? '')

/** What may only be changed with each right. */
const GUARDED: Partial<Record<MemberAction, (change: Change) => unknown>> = {
  prices: (one) => isChanged(one, 'listing') && differs(one, 'price', 'old_price', 'discount'),
  // Who issues a firm's invoice has the order wait for its money; that it has come, others say.
  order_status: (one) =>
    isChanged(one, 'order') && (differs(one, 'status') || isPaid(one.before) !== isPaid(one.after)),
  order_cancel: (one) =>
    isOne(one, 'order') &&
    one.before &&
    (!one.after || differs(one, 'customer_return') || isCanceled(one.before) !== isCanceled(one.after)),
  ttn: (one) => isChanged(one, 'order') && differs(one, 'ttn'),
  receipts: (one) => isChanged(one, 'order') && differs(one, 'fiscal'),
  // What orders take and bring back follows from them.
  stock_edit: (one) =>
    (isOne(one, 'ledger') &&
      /manual_(top|edit)|incoming|scan|reconcile|production/.test((one.after as Fields)?.source)) ||
    (isOne(one, 'material') && differs(one, 'qty')) ||
    isGone(one, 'stock', 'listing', 'sizedProduct', 'material', 'recipe', 'rawSupplier', 'rawPayment'),
  // The text with a parcel's number goes out by itself.
  chat_reply: (one) => isOne(one, 'chatMessage') || (isOne(one, 'sms') && !(one.after as Fields)?.ttn),
  settings: (one) =>
    isOne(one, 'fopRule', 'automationRule', 'chatTemplate', 'knowledge', 'alertSettings', 'profitMode') ||
    (isOne(one, 'shop') && differs(one, 'name', 'secrets', 'sms_auto_ttn', 'sms_ttn_template')),
  finance: (one) => isOne(one, 'expense', 'taxGroup'),
}
const isOnlyIn = (one: Change, ...fields: string[]) =>
  !differs(one, ...Object.keys(one.after ?? {}).filter((name) => !fields.includes(name)))
/** Stock is shared by all ФОПи, and with it what their cards hold, and from which purchase their orders get their pieces. */
const isForeign = (one: Change) =>
  isOfOthers(one.before ?? one.after, OWN_SHOP) &&
  !(isChanged(one, 'listing') && !differs(one, 'name', 'price', 'images')) &&
  !(isChanged(one, 'order') && isOnlyIn(one, 'lines', 'date_modified')) &&
  !(isChanged(one, 'ledger') && isOnlyIn(one, 'parts'))
/** Removing a ФОП takes along all that is its own; mass mailings have a right of their own. */
const EXCEPT = ['DELETE /api/shops/:id', 'POST /api/sms/bulk-send']
/** The account's own statuses, what a supplier's price list makes of the prices, and a market's analysis are the same for all ФОПи. */
const SPANNING = [
  'DELETE /api/order-crm-statuses/:id',
  'POST /api/suppliers/feeds/:id/link-suggested',
  'DELETE /api/market/runs/:id',
  'POST /api/market/runs/:id/ai-summary',
]

const ALL: MemberPermissions = {
  sections: [...MEMBER_SECTIONS],
  actions: [...DEFAULT_ACTIONS, 'settings', 'finance'],
  bank: true,
}

/** Whose records name a ФОП. */
const OF_A_SHOP = [
  'adCampaign',
  'adProject',
  'bankIncoming',
  'call',
  'chatThread',
  'dropperLink',
  'dropperOrder',
  'expense',
  'igComment',
  'invoice',
  'npWaybill',
  'salesDocument',
  'sizedProduct',
] as const

function knownRecords() {
  return records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    const { order, listing } = store
    shipFromFirst(store)
    const orders = order.all().filter(({ shop_id, status }) => shop_id !== OWN_SHOP && !isCanceledStatus(status))
    const last = (fits: (one: (typeof orders)[number]) => unknown) => orders.findLast(fits) ?? expect.fail(`${fits}`)
    const cards = ['prom', 'manual'].map((marketplace) => listing.find('marketplace', marketplace))
    return {
      orders: [
        last(({ ttn, marketplace }) => !ttn && marketplace === 'prom'),
        last(({ ttn, marketplace }) => !ttn && marketplace === 'manual'),
        last(({ ttn, marketplace }) => !ttn && marketplace === 'rozetka'),
        last(({ ttn, stock_deducted }) => ttn && stock_deducted),
        last(({ fiscal }) => fiscal?.fiscal_code),
      ],
      cards,
      others: new Set([
        1,
        2,
        ...OF_A_SHOP.map((kind) => store[kind].all().find((one) => isOfOthers(one, OWN_SHOP))?.id),
      ]),
    }
  })
}

test('no member changes what the missing right guards, or what belongs to a ФОП that is closed to them', async () => {
  const still = vi.spyOn(clock, 'now').mockReturnValue(clock.now())
  addMember('all', ALL)
  const ask = askAs('all')
  addMember('one-shop', { ...ALL, shops: [OWN_SHOP] })
  const askOneShop = askAs('one-shop')
  const guards = (Object.keys(GUARDED) as MemberAction[]).map((right) => {
    addMember(`no-${right}`, { ...ALL, actions: ALL.actions?.filter((one) => one !== right) })
    return { right, isGuarded: GUARDED[right] as (change: Change) => unknown, askWithout: askAs(`no-${right}`) }
  })
  // All that is due comes first.
  await ask('GET /api/orders/list')
  const { orders, cards, others } = knownRecords()
  records.mark()

  const found = new Set<string>()
  const tried = new Set<string>()
  async function tryOut(one: Route, place: number, key: string | number) {
    const order = orders.find(({ id }) => id === key) ?? orders[place % 2]
    const card = cards[place % 2]
    const body = one.body && plainFor(one.body, { ...NAMED, ...valuesOf(order, card) })
    const address = nameOf(one).replace(/:\w+/g, String(key))
    const { status } = await ask(address, body)
    const changes = records.changes()
    records.rewind()
    if (status >= 300) return
    for (const { right, isGuarded, askWithout } of guards) {
      if (!changes.some(isGuarded)) continue
      tried.add(right)
      if ((await askWithout(address, body)).status !== 403) found.add(`${nameOf(one)} without ${right}`)
      records.rewind()
    }
    if (changes.some(isForeign) && !SPANNING.includes(nameOf(one))) {
      tried.add('shops')
      await askOneShop(address, body)
      if (records.changes().some(isForeign)) found.add(`${nameOf(one)} for another ФОП`)
      records.rewind()
    }
  }
  for (const one of ROUTES) {
    const isPersonal = /\/(admin|auth)\//.test(one.url)
    if (one.method === 'GET' || one.isPublic || isPersonal || EXCEPT.includes(nameOf(one))) continue
    const isOfOrder = one.url.includes('/orders/:id')
    const keys = one.url.includes(':') ? (isOfOrder ? orders.map(({ id }) => id) : [...others]) : ['', '']
    for (const [place, key] of keys.entries()) await tryOut(one, place, key ?? 1)
  }
  still.mockRestore()
  expect([...found]).toEqual([])
  expect([...tried].sort()).toEqual([...Object.keys(GUARDED), 'shops'].sort())
}, 300_000)

/** So that most routes find something to do. */
const NAMED = {
  price: [777],
  new_price: [777],
  qty: [5],
  phone: ['+380671234567'],
  status: ['delivered', 'canceled'],
  name: ['Проба'],
  template: ['Проба'],
  url: ['https://a.test/x'],
}
const valuesOf = (order: Fields | undefined, card: Fields | undefined) => ({
  id: [order?.id],
  order_id: [order?.id],
  order_ids: [[order?.id]],
  ids: [[order?.id]],
  orders: [[{ id: order?.id }]],
  shop_id: [card?.shop_id],
  sku: [card?.sku],
  marketplace: [card?.marketplace],
  product_id: [card?.product_id, String(card?.product_id)],
})
