import {
  bankLinkOf,
  orderPurpose,
  type PaymentLinkKind,
  type PaymentLinkRecord,
  type Receiver,
  receiverOf,
  type Transfer,
} from '@/payments/paymentLink'
import { dueOf, prepaidPart } from '@/waybills/cashOnDelivery'
import { DAY } from '../core/days'
import { on } from '../core/events'
import { accountOf, type Common, commonBeside, type Store } from '../core/facts'
import { rounded } from '../core/money'
import { publishCode, withdrawCode } from '../core/publicCodes'
import { refuse } from '../core/refusal'
import { randomCode } from '../core/secrets'
import type { OrderFacts } from '../orders/orderFacts'
import type { BankIncomingFacts } from '../shops/bankFacts'
import { shopOf, shopRecord } from '../shops/shopFacts'
import { checkAskable, sumToPay } from './askable'
import { openParts } from './transferUse'

/** A public payment page, by the code in its address. */
interface PayLinkFacts extends Transfer {
  id: string
  /** Null: made by a visitor. */
  account: number | null
  kind: PaymentLinkKind
  /** The ФОП that is the receiver; null where the requisites were typed. */
  shop_id: number | null
  /** The key of the order that it pays. */
  order_id: number | null
  /** Of a link for a part of its order: what has been prepaid once that part has come. */
  prepaid_after?: number
  /** It asks for all that its order owes, whatever that has come to be. */
  is_whole?: boolean
  created_at: string
}
declare module '../core/facts' {
  interface CommonFacts {
    payLink: PayLinkFacts
  }
}
declare module '../core/publicCodes' {
  interface PublicCodes {
    pay: string
  }
}

const ONE_OFF_DAYS = 30

/** Letters and digits alone: messengers take other signs for the end of an address. */
const newPayCode = () => randomCode(9).replace(/[-_]/g, 'k')
export const payLinkUrl = (origin: string, { id }: PayLinkFacts) => `${origin}/pay/${id}`

export const isOutdated = ({ kind, created_at }: PayLinkFacts, now: Date) =>
  kind === 'payment' && now.getTime() - Date.parse(created_at) > ONE_OFF_DAYS * DAY

type NewPayLink = Transfer &
  Pick<PayLinkFacts, 'kind'> &
  Partial<Pick<PayLinkFacts, 'id' | 'shop_id' | 'order_id' | 'prepaid_after' | 'is_whole'>>

function keepLink(common: Common, account: number | null, link: NewPayLink, at: string): PayLinkFacts {
  return common.payLink.put({
    shop_id: null,
    order_id: null,
    ...link,
    id: link.id ?? newPayCode(),
    account,
    created_at: at,
  })
}
export const makeVisitorsLink = (common: Common, link: NewPayLink, at: string) => keepLink(common, null, link, at)

export function makePayLink(store: Store, link: NewPayLink, at: string): PayLinkFacts {
  const order = store.order.get(link.order_id ?? 0)
  const is_whole = order && Boolean(link.amount) && Number(link.amount) === sumToPay(order)
  const kept = keepLink(commonBeside(store), accountOf(store), { ...link, is_whole }, at)
  publishCode(store, 'pay', kept.id, kept.id)
  return kept
}

const isPaid = ({ prepaid_after = Number.POSITIVE_INFINITY }: PayLinkFacts, order: OrderFacts) =>
  order.payment_status === 'paid' || rounded(prepaidPart(order)) >= prepaid_after

/** Whom a link's payer pays: a ФОП at its account of today, also where the page is printed or was sent long ago. */
export function payeeOf(link: PayLinkFacts, store: Store | null): Receiver {
  const shop = store ? shopOf(store, link.shop_id) : undefined
  return shop && shopRecord(shop).has_requisites ? receiverOf(shop) : link
}

/** All that a link tells its reader. The bank link is always made here: one that was sent could name another account. */
export function payLinkRecord(link: PayLinkFacts, store: Store | null): PaymentLinkRecord {
  const { receiver_name, receiver_iban, receiver_code } = payeeOf(link, store)
  const order = link.order_id === null ? null : store?.order.get(link.order_id)
  const paid = order ? isPaid(link, order) : null
  // The buyer would pay for what is not coming, or too much.
  if (order && store && !paid) checkAskable(order, 410)
  const rest = order && store && !paid ? sumToPay(order) : null
  if (order === undefined || (rest !== null && !link.is_whole && Number(link.amount) > rest))
    refuse(410, 'Замовлення змінено або скасовано, тож це посилання вже не діє. Попросіть у продавця нове.')
  const amount = rest !== null && link.is_whole ? rest.toFixed(2) : link.amount
  const transfer = { receiver_name, receiver_iban, receiver_code, amount, purpose: link.purpose }
  return { ...transfer, paid, bank_link: bankLinkOf(transfer) }
}

/** What is still to be paid, to the account of the order's ФОП. */
export const orderTransfer = (shop: Parameters<typeof receiverOf>[0], order: OrderFacts): Transfer => ({
  ...receiverOf(shop),
  amount: sumToPay(order).toFixed(2),
  purpose: orderPurpose(order.order_id),
})

/** A link of the order for this transfer: the one sent a moment ago serves again. */
export function orderPayLink(store: Store, order: OrderFacts, transfer: Transfer, at: string): PayLinkFacts {
  const known = commonBeside(store)
    .payLink.where('order_id', order.id)
    .find((link) => link.account === accountOf(store) && bankLinkOf(link) === bankLinkOf(transfer))
  const sum = Number(transfer.amount)
  const part = sum < dueOf(order) ? { prepaid_after: rounded(prepaidPart(order) + sum) } : {}
  return makePayLink(
    store,
    { ...transfer, ...part, id: known?.id, kind: 'payment', shop_id: order.shop_id, order_id: order.id },
    at,
  )
}

/** The transfers that links without an order have brought: their purpose and sum tell. */
export function paidByLinkAlone(store: Store): readonly BankIncomingFacts[] {
  const links = commonBeside(store)
    .payLink.where('account', accountOf(store))
    .filter(({ kind, order_id, purpose }) => kind === 'payment' && order_id === null && purpose)
  const isByLink = ({ comment, amount }: BankIncomingFacts) =>
    links.some((link) => link.purpose === comment && (!link.amount || Number(link.amount) === amount))
  return openParts(store, store.bankIncoming.all().filter(isByLink))
}

/** Nobody looks for what comes to its account any more. */
export const linksGoWithShop = on('shop.removed', ({ store, shop }) => {
  const { payLink } = commonBeside(store)
  for (const { id, shop_id } of payLink.where('account', accountOf(store))) {
    if (shop_id !== shop.id) continue
    withdrawCode(store, 'pay', id)
    payLink.remove(id)
  }
})
