import { dotted, formatUah } from '@/core/format'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { paymentKind } from '@/core/vocab/payments'
import { awaitedPress } from '@/dropship/dropper'
import { fulfillingShopId } from '@/orders/order'
import {
  BANKS,
  type BankIncomingRecord,
  type BankProvider,
  type IncomingDoubt,
  type IncomingMatch,
} from '@/shops/incomings'
import { dueOf } from '@/waybills/cashOnDelivery'
import { DAY, HOUR, timeBefore } from '../core/days'
import { replaying } from '../core/events'
import type { Store } from '../core/facts'
import { rounded, sumOf } from '../core/money'
import { rememberingLast } from '../core/remembered'
import { type DropperOrderFacts, owedByDropper } from '../dropship/dropperOrder'
import { isSale } from '../orders/orderEconomics'
import { announce, editOrder, type OrderFacts, receiveMoney } from '../orders/orderFacts'
import { cameBy, isBy, isInAdvance, lessMoney, type Money, toldPart } from '../orders/orderMoney'
import { shownNumber } from '../orders/orderNumbers'
import { doubtAbout, owedBefore } from '../payments/askable'
import { b2bInvoiceOf } from '../payments/invoiceFacts'
import { isBefore, openParts, type PaidOrder, type TransferUse, transferUse } from '../payments/transferUse'
import { isAccountOf, type ShopFacts } from './shopFacts'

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
  /** The order whose buyer has back what this has paid no other with. */
  given_back?: number
  /** So much of it, where that isn't all that is left. */
  given_back_sum?: number
  /** The dropper's order that it was for when it came, also once that is confirmed or deleted. */
  dropper_order?: number
  /** A statement has handed it out, and somebody has looked at that. */
  is_shown?: boolean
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

/** The payment, or this part of it, is the order's; `known` is what had come for that, where this takes the place of some. */
export const credit = (
  store: Store,
  { id, amount }: Pick<BankIncomingFacts, 'id' | 'amount'>,
  order: OrderFacts,
  at: string,
  known?: Money,
) => receiveMoney(store, order, { by: 'bank', sum: amount, of: id }, at, known)

/** Why only the seller can say whether a payment is this order's. */
export const doubtOf = (store: Store, { shop_id, amount }: Told, order: OrderFacts): IncomingDoubt | undefined =>
  doubtAbout(order, amount) ?? (isPaidTo(store, order, shop_id) ? undefined : 'elsewhere')

function matchWith(store: Store, incoming: BankIncomingFacts, order: OrderFacts) {
  const { amount } = incoming
  return {
    order_id: order.order_id,
    marketplace: order.marketplace,
    expected: owedBefore(order, amount),
    doubt: doubtOf(store, incoming, order),
    noted: toldPart(order, amount),
    price: order.amount_total,
  }
}
function paidMatch(store: Store, part: BankIncomingFacts, { order, surplus }: PaidOrder): IncomingMatch {
  const known = { ...matchWith(store, part, order), status: 'paid', surplus: surplus || undefined }
  // Nothing is sold, and all of it goes back.
  if (surplus === part.amount && !isSale(order)) return known
  const missing = missingBeside(order, part)
  const isWhole = missing > 0 || !isInAdvance(order, part.id)
  const fully_paid = order.payment_status === 'paid' && isWhole
  return { ...known, fully_paid, missing: missing >= 1 ? missing : undefined, doubt: undefined }
}
/** What no order has been paid with, and the order that it belongs to as far as its text tells. */
function leftMatch(store: Store, incoming: BankIncomingFacts, { invoice }: TransferUse, isOpen: IsOpen) {
  if (invoice) {
    const { number, paid_at } = invoice.invoice
    const known = { status: 'invoice', order_id: number, marketplace: '', expected: invoice.needed }
    const surplus = Math.max(0, rounded(incoming.amount - invoice.needed)) || undefined
    return { ...known, fully_paid: Boolean(paid_at), surplus }
  }
  if (incoming.dropper_order) {
    const ofDropper = store.dropperOrder.get(incoming.dropper_order)
    const known = { status: 'dropper', order_id: incoming.dropper_order, marketplace: '' }
    if (!ofDropper) return { ...known, doubt: 'canceled' as const }
    const earlier = receivedFor(store, ofDropper).filter((one) => isBefore(one, incoming))
    const expected = Math.max(0, rounded((owedByDropper(ofDropper) ?? 0) - sumOf(earlier, ({ amount }) => amount)))
    return { ...known, fully_paid: ofDropper.owner_confirmed, expected }
  }
  const unsold = store.order.get(incoming.given_back ?? 0)
  if (unsold) return isOpen(unsold) ? { ...matchWith(store, incoming, unsold), status: 'returned' } : null
  const named = ordersMeant(store, incoming)
  const order = named.find(isOpen)
  if (!order) return null
  // Nobody but the seller knows whose it is: all of them are to be looked at.
  if (isInSeveralShops(named)) return { status: 'ambiguous', ...matchWith(store, incoming, order), marketplace: 'all' }
  return { status: 'amount_mismatch', ...matchWith(store, incoming, order) }
}
type IsOpen = (order: OrderFacts) => boolean

/** As the statement tells of a payment: a line for each order that it has paid, and one for what is left. */
export function statementLines(store: Store, incoming: BankIncomingFacts, isOpen: IsOpen): BankIncomingRecord[] {
  const { id, amount, at, description, comment } = incoming
  const use = transferUse(store, incoming)
  const part = (sum: number) => ({ ...incoming, amount: sum })
  const lines = use.paid.map((one) => ({
    sum: one.sum,
    match: isOpen(one.order) ? paidMatch(store, part(one.sum), one) : null,
  }))
  const left = [{ ...part(rounded(use.left - use.back)), given_back: undefined }, part(use.back)]
    .filter((one) => one.amount > 0)
    .map((one) => ({ sum: one.amount, match: leftMatch(store, one, use, isOpen) }))
  const all = [...lines, ...left]
  const whole = all.length > 1 && `частина переказу на ${formatUah(amount, { unit: 'грн', digits: 'exact' })}`
  return all.map(({ sum, match }, place) => ({
    id: place > 0 ? `${id}${PART}${place}` : id,
    amount_uah: sum,
    time: Math.floor(Date.parse(at) / 1000),
    description: dotted(description, whole),
    comment,
    match,
  }))
}
const PART = '/'
/** The payment that one of those lines tells of. */
export const incomingOfLine = (store: Store, id: string) => store.bankIncoming.get(id.split(PART)[0] ?? '')

/** What its orders don't need of a payment is taken from them, until this much of it is free. */
export function freeUp(store: Store, incoming: BankIncomingFacts, sum: number, at: string) {
  const { paid, left } = transferUse(store, incoming)
  let missing = rounded(sum - left)
  for (const { order, surplus } of paid) {
    const less = Math.max(0, Math.min(missing, surplus))
    missing = rounded(missing - less)
    if (less > 0)
      keepMoney(
        store,
        order,
        lessMoney(order.money, less, ({ of }) => of === incoming.id),
        at,
      )
  }
}
/** By order, what is open of the payments whose texts may mean it. */
const openByOrder = rememberingLast((store: Store) => {
  const byOrder = new Map<number, BankIncomingFacts[]>()
  for (const one of openParts(store, store.bankIncoming.all()))
    for (const { id } of ordersMeant(store, one)) byOrder.set(id, [...(byOrder.get(id) ?? []), one])
  return byOrder
})
export const openFor = (store: Store, { id }: OrderFacts): readonly BankIncomingFacts[] =>
  openByOrder(store).get(id) ?? []
/** What has come for an order that still owes something, and nobody has credited. */
export const uncreditedOf = (store: Store, order: OrderFacts) => (dueOf(order) > 0 ? openFor(store, order) : [])
export const uncreditedFor = (store: Store, order: OrderFacts): number =>
  sumOf(notNoted(order, uncreditedOf(store, order)), ({ amount }) => amount)
/** Some of it is among that. */
export const isAwaited = (store: Store, { id }: BankIncomingFacts): boolean => awaited(store).has(id)
const awaited = rememberingLast(
  (store: Store) =>
    new Set(
      [...openByOrder(store).keys()].flatMap((id) => {
        const order = store.order.get(id)
        return order ? notNoted(order, uncreditedOf(store, order)).map((one) => one.id) : []
      }),
    ),
)
/** Each that the seller has noted stands among the order's money already. */
function notNoted({ money: known }: OrderFacts, waiting: readonly BankIncomingFacts[]) {
  let money = known
  return waiting.filter((one) => {
    const { length } = money
    money = withoutNoted(money, one)
    return money.length === length
  })
}
/** Who has noted a part of just this sum once the payment was there, meant this one. */
function withoutNoted(money: Money, { amount, at }: BankIncomingFacts): Money {
  const noted = money.filter(isBy('typed', 'receipt')).find((one) => one.sum === amount && one.at >= at)
  return money.filter((one) => one !== noted)
}
/** A cancelled order needs no payment while another one may be meant. */
function ordersMeant(store: Store, incoming: BankIncomingFacts): readonly OrderFacts[] {
  const told = ordersToldBy(store, incoming)
  const sold = told.filter(({ status }) => !isCanceledStatus(status))
  return sold.length > 0 ? sold : told
}
/** The seller had marked the order as paid before this came: of what he had told of, so much hasn't come. */
function missingBeside(order: OrderFacts, { id }: BankIncomingFacts): number {
  const came = order.money.find(({ of }) => of === id)?.at ?? ''
  return cameBy({ money: order.money.filter(({ at }) => at <= came) }, 'marked')
}

/**
 * The order that the seller has marked as paid, and that this payment names: the mark stands for it. A first one that calls
 * its number may have any sum; what comes besides is the mark's as far as that goes.
 */
export function markedFor(store: Store, incoming: BankIncomingFacts): OrderFacts | undefined {
  const meant = ordersMeant(store, incoming)
  const paidHere = meant.filter((one) => isPaidTo(store, one, incoming.shop_id))
  // Who marks an order whose money lies with another ФОП knows of it.
  const own = paidHere.length > 0 ? paidHere : meant
  const isMarked = (one: OrderFacts) => {
    const marked = cameBy(one, 'marked')
    // What was added to the price since is paid beside it.
    const isAdded = incoming.amount === dueOf(one)
    const isMore = cameBy(one) === marked && isCalledIn(textOf(incoming), one)
    return marked > 0 && !isAdded && (isMore || incoming.amount < marked + 1)
  }
  return own.every(isMarked) ? own[0] : undefined
}
/**
 * Firms pay an invoice twice, the carrier as well, or what has been cancelled: of the one order that it names, this is too
 * much.
 */
function tooMuchOf(store: Store, incoming: BankIncomingFacts): OrderFacts | undefined {
  const [order, another] = ordersMeant(store, incoming)
  const isOwing = order && !isCanceledStatus(order.status) && !(isSale(order) && order.payment_status === 'paid')
  const isNamed = order && !another && !isOwing && isCalledIn(textOf(incoming), order)
  return isNamed && isPaidTo(store, order, incoming.shop_id) ? order : undefined
}
/**
 * What is open of these takes the place of the marks «Оплачено» that told of it, or is told as too much where the order's
 * money is.
 */
export function creditMarked(store: Store, open: readonly BankIncomingFacts[], at: string) {
  for (const incoming of open.toSorted((one, other) => (isBefore(one, other) ? -1 : 1))) {
    const order = markedFor(store, incoming) ?? tooMuchOf(store, incoming)
    if (order) credit(store, incoming, order, at, withoutNoted(order.money, incoming))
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
const textOf = ({ comment, description }: Told) => comment || description
const MOST_PIECES = 9_999
const CALLED = new RegExp(`([№N#]|номер|${INVOICE})[\\s:]*$`, 'iu')
/** «Замовлення 2 пледи» counts its goods: so small a number of an order is called one, or ends the text. */
export const isCalledIn = (text: string, { order_id, id, local_no }: OrderFacts) =>
  [order_id, id, local_no].some((number) => {
    const [before = '', ...after] = text.split(String(number))
    const mayBeCount = Number(number) <= MOST_PIECES && !CALLED.test(before)
    return after.length > 0 && (!mayBeCount || !after.join('').trim())
  })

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
/** Buyers pay the order's own ФОП or the one that ships, a firm just that one: all its papers are his. */
export function isPaidTo(store: Store, order: OrderFacts, shopId: number): boolean {
  const invoice = b2bInvoiceOf(store, order)
  const ships = fulfillingShopId(order)
  const payees = invoice && !invoice.is_canceled ? [ships] : [order.shop_id, ships]
  return payees.some((id) => isAccountOf(store, shopId, id))
}
export const isInSeveralShops = (orders: readonly OrderFacts[]) =>
  new Set(orders.map(({ shop_id }) => shop_id)).size > 1

/** Not all of this has come for the order, or it went back. What the bank has told of is free for another one. */
export function keepMoney(
  store: Store,
  order: OrderFacts,
  money: Money,
  at: string,
  isGivenBack = !isSale(order),
): OrderFacts {
  for (const id of new Set(order.money.map(({ of }) => of))) {
    const incoming = store.bankIncoming.get(String(id))
    const [before, now] = [order.money, money].map((all) => sumOf(all, ({ of, sum }) => (of === id ? sum : 0)))
    if (!incoming || before === now) continue
    const { back } = transferUse(store, incoming)
    const given_back_sum = isGivenBack ? rounded(back + (before ?? 0) - (now ?? 0)) : back
    const given_back = given_back_sum > 0 ? (isGivenBack ? order.id : incoming.given_back) : undefined
    store.bankIncoming.put({ ...incoming, given_back, given_back_sum })
  }
  const kept = editOrder(store, order, { money, is_payment_awaited: true }, at)
  return announce(store, 'order.refunded', { order: kept }, at)
}
