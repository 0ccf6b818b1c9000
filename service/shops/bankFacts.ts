import { dotted, formatUah } from '@/core/format'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { paymentKind } from '@/core/vocab/payments'
import { awaitedPress } from '@/dropship/dropper'
import { fulfillingShopId } from '@/orders/order'
import { BANKS, type BankProvider, type IncomingMatch } from '@/shops/incomings'
import { dueOf } from '@/waybills/cashOnDelivery'
import { DAY, HOUR, timeBefore } from '../core/days'
import { on, replaying } from '../core/events'
import type { Store } from '../core/facts'
import { rounded, sumOf } from '../core/money'
import { type DropperOrderFacts, owedByDropper } from '../dropship/dropperOrder'
import { isSale } from '../orders/orderEconomics'
import { editOrder, type OrderFacts, receiveMoney } from '../orders/orderFacts'
import { cameBy, type Money, type MoneyFacts, overpaidFor, toldPart } from '../orders/orderMoney'
import { shownNumber } from '../orders/orderNumbers'
import { doubtAbout, owedBefore } from '../payments/askable'
import { asInvoiced } from '../payments/invoiceFacts'
import type { ShopFacts } from './shopFacts'

export interface BankAccountFacts {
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
export interface BankIncomingFacts {
  /** The bank's number of the transaction. */
  id: string
  shop_id: number
  provider: BankProvider
  amount: number
  at: string
  description: string
  comment: string
  /** The order among whose money it is, and whether that was paid with it. */
  paid: { order: number; is_full: boolean } | null
  /** The order that it had paid until the buyer got his money back. */
  given_back?: number
  /** The dropper's order that it was for when it came, also once that is confirmed or deleted. */
  dropper_order?: number
  is_seen: boolean
}
declare module '../core/facts' {
  interface Facts {
    bankAccount: BankAccountFacts
    bankIncoming: BankIncomingFacts
  }
}

/** How long NovaPay's refresh tokens work. */
export const NOVAPAY_KEY_DAYS = 30

export const bankAccountId = (shopId: number, provider: BankProvider) => `${shopId}:${provider}`

/** A bank account is connected: its statement tells what buyers have paid since. */
export function openBankAccount(store: Store, shop: ShopFacts, provider: BankProvider, now: Date) {
  const id = bankAccountId(shop.id, provider)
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

  const since = timeBefore(now, BANKS[provider].days + 1)
  const invoices = store.order
    .all()
    .filter((order) => order.shop_id === shop.id && order.date_created > since && !isCanceledStatus(order.status))
    .filter((order) => order.client_last_name && paymentKind(order.payment_option_name) === 'invoice')
    // Each buyer pays to one of the shop's accounts.
    .filter((order) => (order.id % 3 === 0) === (provider === 'novapay'))
    .sort((one, other) => other.date_created.localeCompare(one.date_created))
  const paidAfter = (order: OrderFacts, amount: number) =>
    receive(Date.parse(order.date_created) + 2 * HOUR, amount, paymentText(order, provider))
  for (const order of invoices.filter(({ payment_status }) => payment_status === 'paid'))
    credit(store, paidAfter(order, order.amount_total), order, now.toISOString())
  const unpaid = invoices.filter((order) => dueOf(order) > 0)
  const isTwin = (order: OrderFacts) => isInSeveralShops(ordersNumbered(store, order.order_id))
  for (const order of unpaid.filter(isTwin)) paidAfter(order, dueOf(order))
  // One has paid too little, one a part in advance, the next nothing yet.
  for (const [position, order] of unpaid.filter((order) => !isTwin(order)).entries()) {
    if (position % 3 === 0) paidAfter(order, Math.max(1, dueOf(order) - 20))
    if (position % 3 === 1) {
      const part = paidAfter(order, Math.ceil(dueOf(order) * 0.3))
      replaying(store, () => credit(store, part, order, now.toISOString()))
    }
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
function paymentText(order: OrderFacts, provider: BankProvider) {
  const payer = `Від: ${order.client_last_name} ${order.client_first_name}`
  const purpose = `Оплата за замовлення №${order.order_id}`
  return provider === 'mono'
    ? { description: payer, comment: purpose }
    : { description: `${payer} · ${purpose}`, comment: '' }
}

/** The payment is this order's; `known` is what had come for it, where this takes the place of some of that. */
export function credit(store: Store, incoming: BankIncomingFacts, order: OrderFacts, at: string, known?: Money) {
  const credited = receiveMoney(store, order, { by: 'bank', sum: incoming.amount, of: incoming.id }, at, known)
  const paid = { order: order.id, is_full: credited.payment_status === 'paid' }
  store.bankIncoming.put({ ...incoming, paid, given_back: undefined })
  return credited
}

/** The order that a payment belongs to, as far as its text tells, and of those that are open to the person who asks. */
export function matchOf(
  store: Store,
  incoming: BankIncomingFacts,
  isOpen: (order: OrderFacts) => boolean,
): IncomingMatch | null {
  const { amount, at } = incoming
  function about(one: OrderFacts) {
    const order = asInvoiced(store, one, amount, at)
    return {
      order_id: order.order_id,
      marketplace: order.marketplace,
      expected: owedBefore(order, amount),
      doubt: doubtAbout(order, amount),
      noted: toldPart(order, amount),
      price: order.amount_total,
    }
  }
  const paid = incoming.paid && store.order.get(incoming.paid.order)
  if (paid) {
    if (!isOpen(paid)) return null
    const isPaid = paid.payment_status === 'paid'
    const known = { ...about(paid), status: 'paid', fully_paid: isPaid && incoming.paid?.is_full }
    // What was prepaid for a refused parcel, sellers may keep for its way.
    const isKept = known.doubt === 'refused' && !isPaid
    const goesBack = ['canceled', 'refused', 'returned'].includes(known.doubt ?? '') && !isKept
    return goesBack ? { ...known, surplus: amount } : { ...known, ...gapOf(paid, incoming), doubt: undefined }
  }
  if (incoming.dropper_order) {
    const ofDropper = store.dropperOrder.get(incoming.dropper_order)
    const known = { status: 'dropper', order_id: incoming.dropper_order, marketplace: '' }
    if (!ofDropper) return { ...known, doubt: 'canceled' }
    const earlier = receivedFor(store, ofDropper).filter((one) => isBefore(one, incoming))
    const expected = Math.max(0, rounded((owedByDropper(ofDropper) ?? 0) - sumOf(earlier, ({ amount }) => amount)))
    return { ...known, fully_paid: ofDropper.owner_confirmed, expected }
  }
  const unsold = store.order.get(incoming.given_back ?? 0)
  if (unsold) return isOpen(unsold) ? { ...about(unsold), status: 'returned' } : null
  const named = ordersMeant(store, incoming)
  const order = named.find(isOpen)
  if (!order) return null
  // Nobody but the seller knows whose it is: all of them are to be looked at.
  if (isInSeveralShops(named)) return { status: 'ambiguous', ...about(order), marketplace: 'all' }
  return { status: 'amount_mismatch', ...about(order) }
}
/** What of a payment may be for another order: all of it, or what its own one doesn't need. */
export const freeOf = (store: Store, incoming: BankIncomingFacts): number =>
  incoming.paid ? Math.min(incoming.amount, matchOf(store, incoming, () => true)?.surplus ?? 0) : incoming.amount
/** So much of a payment is for another order: it stands in the statement by itself from now on. */
export function splitOff(store: Store, asked: BankIncomingFacts, sum: number): BankIncomingFacts {
  const incoming = store.bankIncoming.get(asked.id) ?? asked
  const { provider, shop_id, amount } = incoming
  const isPart = incoming.description.includes(PART)
  const whole = `${PART} ${formatUah(amount, { unit: 'грн', digits: 'exact' })}`
  const told = { ...incoming, description: isPart ? incoming.description : dotted(incoming.description, whole) }
  store.bankIncoming.put({ ...told, amount: rounded(amount - sum) })
  const id = `${provider}-${shop_id}-t${store.bankIncoming.nextId()}`
  return store.bankIncoming.put({ ...told, id, amount: sum, paid: null })
}
const PART = 'частина переказу на'
/** The payment of this sum that its order doesn't need. */
export function freed(store: Store, incoming: BankIncomingFacts, sum: number, at: string): BankIncomingFacts {
  const order = store.order.get(incoming.paid?.order ?? 0)
  if (!order) return incoming
  const left = rounded(incoming.amount - sum)
  const isOther = ({ of }: MoneyFacts) => of !== incoming.id
  if (left === 0) {
    keepMoney(store, order, order.money.filter(isOther), at)
    return { ...incoming, paid: null }
  }
  editOrder(store, order, { money: order.money.map((one) => (isOther(one) ? one : { ...one, sum: left })) }, at)
  return splitOff(store, incoming, sum)
}
/** What has come for an order that still owes something, as far as the payments' texts tell, and nobody has credited. */
export function uncreditedOf(store: Store, order: OrderFacts): BankIncomingFacts[] {
  if (dueOf(order) === 0) return []
  const isMeant = (one: BankIncomingFacts) =>
    !one.given_back && !one.dropper_order && ordersMeant(store, one).some(({ id }) => id === order.id)
  return freeFor(store, order).filter(isMeant)
}
export const uncreditedFor = (store: Store, order: OrderFacts): number =>
  sumOf(uncreditedOf(store, order), ({ amount }) => amount)
/** Those that nobody has credited, and whose text has one of the order's numbers: few of all that have ever come. */
export function freeFor(store: Store, { order_id, id, local_no }: OrderFacts): BankIncomingFacts[] {
  const numbers = [order_id, String(id), String(local_no ?? id)]
  return store.bankIncoming
    .all()
    .filter(
      ({ paid, description, comment }) => !paid && numbers.some((one) => `${description} ${comment}`.includes(one)),
    )
}
/** A cancelled order needs no payment while another one may be meant. */
function ordersMeant(store: Store, incoming: BankIncomingFacts): readonly OrderFacts[] {
  const told = ordersToldBy(store, incoming)
  const sold = told.filter(({ status }) => !isCanceledStatus(status))
  return sold.length > 0 ? sold : told
}
const isBefore = (one: BankIncomingFacts, other: BankIncomingFacts) =>
  one.at < other.at || (one.at === other.at && one.id < other.id)
/** How what has come differs from the order's price. The newest payment tells what is too much. */
function gapOf(order: OrderFacts, { id }: BankIncomingFacts): Pick<IncomingMatch, 'missing' | 'surplus'> {
  const isNewest = order.money.findLast(({ by }) => by === 'bank')?.of === id
  const came = order.money.find(({ of }) => of === id)?.at ?? ''
  // The seller had marked it as paid before: of what he had told of, this much hasn't come.
  const missing = sumOf(
    order.money.filter(({ by, at }) => by === 'marked' && at <= came),
    ({ sum }) => sum,
  )
  return { missing: missing >= 1 ? missing : undefined, surplus: isNewest ? overpaidFor(order) : undefined }
}

/**
 * The order that the seller has marked as paid, and that this payment names: the mark stands for it. A first one may have
 * any sum; what comes besides is the mark's as far as that goes.
 */
function markedFor(store: Store, incoming: BankIncomingFacts): OrderFacts | undefined {
  const own = ordersMeant(store, incoming).filter((one) => isPaidTo(store, one, incoming.shop_id))
  const isMarked = (one: OrderFacts) => {
    const marked = cameBy(one, 'marked')
    // What was added to the price since is paid beside it.
    const isAdded = incoming.amount === dueOf(one)
    return marked > 0 && !isAdded && (cameBy(one) === marked || incoming.amount < marked + 1)
  }
  return own.every(isMarked) ? own[0] : undefined
}
/** What has come takes the place of the marks «Оплачено» that told of it. What the buyer has back is none of theirs. */
export function creditMarked(store: Store, incomings: readonly BankIncomingFacts[], at: string) {
  const free = incomings.filter(({ paid, given_back, dropper_order }) => !paid && !given_back && !dropper_order)
  for (const incoming of free.sort((one, other) => (isBefore(one, other) ? -1 : 1))) {
    const order = markedFor(store, incoming)
    if (order) credit(store, incoming, order, at)
  }
}

type Told = Pick<BankIncomingFacts, 'shop_id' | 'amount' | 'description' | 'comment' | 'dropper_order'>
const ordersNumbered = (store: Store, number: string) => store.order.where('order_id', number)

/** Firms write «згідно рахунку-фактури №…», «зг. рах. …», «по рахунку на оплату …». */
const INVOICE =
  '(?<!\\p{L})рах(?:\\.|ун(?:ок|к(?:ами|ах|ів|и|[уао]м?)))?(?:[\\s-]*ф(?:акт\\p{L}*|[.-]\\p{L}*\\.?))?(?:\\s+на\\s+оплату)?'
/** Buyers type it by hand: «замовлення #481», «замовлення номер 481», «Замовлення: 481». */
const NAMED = `(замовленн[яі]|заказа?|${INVOICE})[\\s:]*(?:(?:[№N#]|номер)[\\s:]*)?`
const WHOLE_NUMBER = new RegExp(`${NAMED}([^\\s,;]*[^\\s,;.])`, 'giu')
const DIGITS = new RegExp(`${NAMED}(\\d+)`, 'iu')
function numberIn(store: Store, { description, comment }: Told) {
  const text = `${description} ${comment}`
  const wholes = [...text.matchAll(WHOLE_NUMBER)]
  // Sites number their orders as they like: "25-0157" is not the order 25, and "A-17" one as well.
  const known = wholes.find(([, , number = '']) => ordersNumbered(store, number).length > 0)
  const [, word = '', number = ''] = known ?? DIGITS.exec(text) ?? []
  return { number, isInvoices: /^рах/i.test(word), whole: (known ?? wholes[0])?.[2] }
}
/** Those that the payment's own text may mean. */
export function ordersToldBy(store: Store, told: Told): readonly OrderFacts[] {
  const { number, isInvoices, whole } = numberIn(store, told)
  // An order's invoice bears its channel's number, and one of «Виробництво» has a row of numbers of its own.
  if (isInvoices) return isInvoiceOfProduction(store, whole, told.amount) ? [] : ordersNumbered(store, number)
  return told.dropper_order ? [] : ordersNamed(store, number, told.shop_id)
}
/** All that its text names, and that are paid to this account: firms pay several invoices at once. */
export function ordersListed(store: Store, told: Told): readonly OrderFacts[] {
  // A day may stand beside the numbers: «№157,158 від 15.12.2026».
  const text = `${told.description} ${told.comment}`.replace(/\d+(\.\d+)+/g, '')
  const numbers = DIGITS.test(text) ? [...new Set(text.match(/\d+/g))] : []
  return numbers.flatMap((one) => ordersNumbered(store, one)).filter((one) => isPaidTo(store, one, told.shop_id))
}
const isInvoiceOfProduction = (store: Store, number: string | undefined, amount: number) =>
  store.salesDocument.all().some((one) => one.doc_type === 'invoice' && one.number === number && one.total === amount)

const receivedFor = (store: Store, { id }: DropperOrderFacts) => store.bankIncoming.where('dropper_order', id)
/**
 * Droppers' orders are numbered by themselves. The sum tells them from the seller's own; with another sum, that one of
 * them awaits money while no channel has given its number to an order, and none of the seller's needs just this sum.
 */
export function dropperOrderToldBy(store: Store, told: Told): number | undefined {
  const { number, isInvoices } = numberIn(store, told)
  if (isInvoices) return
  const id = Number(number)
  const order = store.dropperOrder.get(id)
  const named = ordersNamed(store, number, told.shop_id)
  const isNeeded = named.some((one) => owedBefore(one, told.amount) === told.amount)
  // A deleted order needs no payment while another one may be meant.
  if (!order) return !isNeeded && store.deletedDropperOrder.get(id)?.owed === told.amount ? id : undefined
  const owed = owedByDropper(order)
  if (!owed) return
  if (owed === told.amount) return id
  const received = sumOf(receivedFor(store, order), ({ amount }) => amount)
  const isAwaited = (received > 0 && received < owed) || (!order.owner_confirmed && awaitedPress(order))
  return isAwaited && !isNeeded && !named.some(({ order_id }) => order_id === number) ? id : undefined
}

/**
 * The orders that a payment to this shop may mean: buyers write the channel's number, our own links the order's key. Only
 * where nothing has that number is it the account's own one, which the seller has told by phone.
 */
export function ordersNamed(store: Store, number: string | undefined, shopId: number): readonly OrderFacts[] {
  if (!number) return []
  const numbered = ordersNumbered(store, number)
  const keyed = store.order.get(Number(number))
  if (keyed && keyed.order_id !== number && isPaidTo(store, keyed, shopId)) return [...numbered, keyed]
  if (numbered.length > 0) return numbered
  return store.order
    .where('local_no', Number(number))
    .filter((order) => shownNumber(store, order) && isPaidTo(store, order, shopId))
}
/** Buyers pay the order's own ФОП, a firm the one that ships; a second cabinet's orders are paid to its ФОП. */
export const isPaidTo = (store: Store, order: OrderFacts, shopId: number): boolean =>
  [order.shop_id, fulfillingShopId(order)].some((id) => id === shopId || store.shop.get(id)?.fop_parent_id === shopId)
export const isInSeveralShops = (orders: readonly OrderFacts[]) =>
  new Set(orders.map(({ shop_id }) => shop_id)).size > 1

/** Not all of this has come for the order, or it went back. What the bank has told of is free for another one. */
export function keepMoney(store: Store, order: OrderFacts, money: Money, at: string): OrderFacts {
  const isKept = new Set(money.map(({ of }) => of))
  const given_back = isSale(order) ? undefined : order.id
  release(store, ({ id, paid }) => paid?.order === order.id && !isKept.has(id), given_back)
  return editOrder(store, order, { money, is_payment_awaited: true }, at)
}
/** What had paid an order that is gone is free as well. */
const releaseOfDeleted = ({ store }: { store: Store }) =>
  release(store, ({ paid }) => Boolean(paid) && !store.order.get(paid?.order ?? 0))
/** A second cabinet's orders are paid to its ФОП: they may go alone, while the account stays. */
export const freePaymentsOfDeleted = [on('order.deleted', releaseOfDeleted), on('shop.removed', releaseOfDeleted)]

function release(store: Store, isFreed: (incoming: BankIncomingFacts) => boolean, given_back?: number) {
  for (const one of store.bankIncoming.all())
    if (isFreed(one)) store.bankIncoming.put({ ...one, paid: null, given_back })
}
