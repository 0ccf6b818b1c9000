import type { MemberAction } from '@/core/access'
import { dotted, formatUah, normalizePhoneUa } from '@/core/format'
import { notMine } from '@/core/notMine'
import type { ShopRecord } from '@/core/shop'
import { type CarrierKey, carrierMeant, carrierOf, carrierOfType, isHinted, isPickup } from '@/core/vocab/carriers'
import { heldBackText } from '@/orders/heldBackBuyer'
import { prepaidMistake } from '@/orders/moneyBack'
import {
  hasMeestLabel,
  isReceiptedByProm,
  mayKeepPrepaid,
  type OrderDetail,
  type OrderRecord,
  orderFacts,
} from '@/orders/order'
import { newParcel, owes } from '@/orders/owes'
import { parcelDoubts } from '@/orders/parcelDoubts'
import { TAKES_GOODS_BACK } from '@/orders/takesGoodsBack'
import { isReceiverComplete, receiverOf } from '@/payments/paymentLink'
import { mayNotePrepaid } from '@/payments/prepayment'
import { isReceipted, outdatedText, type Receipts } from '@/payments/receipts'
import { carrierChoice, isAcceptedByWaybill, isByEpicentr } from '@/waybills/carrierChoice'
import { mayTellSum } from '@/waybills/toldSum'
import { togetherText } from '@/waybills/typedSum'
import type { MadeWaybill } from '@/waybills/waybillData'

/** The list's row, and what the detail has added to it so far. */
export type CardOrder = OrderRecord & Partial<OrderDetail>

export interface AutoWaybillResult extends MadeWaybill {
  ukrposhta?: boolean
  uuid?: string
}

export function shippingOf(order: CardOrder) {
  const { marketplace, delivery_provider } = order
  const provider = delivery_provider ?? ''
  const choice = carrierChoice(order)
  const isMeest = choice === 'meest' || choice === 'meest_by_rozetka'
  const isUkrposhta = carrierMeant(order) === 'ukrposhta'
  const isPromByRozetka =
    marketplace === 'prom' && (choice === 'rozetka_delivery' || isHinted('rozetka_delivery', provider))
  return {
    isRozetka: marketplace === 'rozetka',
    isToAccept: isAcceptedByWaybill(order),
    isPromByRozetka,
    isEpicentrOwn: choice === 'epicentr_cabinet' || isByEpicentr(marketplace, provider),
    isMeest,
    /** Its waybill is not made on the phone, and no other carrier may take the parcel. */
    isElsewhere: isMeest || (choice === 'rozetka_delivery' && marketplace !== 'rozetka' && !isPromByRozetka),
    isUkrposhta,
    isByNovaPoshta: choice === 'nova_poshta' && !isUkrposhta,
  }
}

/** Who prints the label of the order's waybill; null when nobody can: its number was typed in by hand. */
export function labelCarrierOf(order: CardOrder, made?: AutoWaybillResult | null): CarrierKey | null {
  const { ttn, raw, ttn_delivery_type: kind } = order
  if (!ttn) return null
  const isUkrposhta = carrierOfType(kind) === 'ukrposhta' || shippingOf(order).isUkrposhta
  if (isUkrposhta && ukrposhtaUuid(order, made)) return 'ukrposhta'
  if (hasMeestLabel(raw, ttn)) return 'meest'
  if (made?.rozetka_delivery || kind === 'rozetka_delivery' || raw?.rz_delivery_state?.ttn === ttn)
    return 'rozetka_delivery'
  const carrier = carrierOf(order)
  return carrier === 'nova_poshta' || carrier === 'rozetka_delivery' ? carrier : null
}
export const ukrposhtaUuid = ({ raw }: CardOrder, made?: AutoWaybillResult | null) =>
  made?.uuid || raw?.ukrposhta_state?.uuid || ''

export function paymentOf({ payment_status, payment_reconciled }: CardOrder) {
  const isReconciled = Boolean(payment_reconciled)
  return {
    isReconciled,
    isPaid: isReconciled || payment_status === 'paid',
    isPaidByMarketplace: payment_status === 'paid' && !isReconciled,
  }
}

export type CardAction =
  | 'waybill'
  | 'ukrposhta'
  | 'print'
  | 'fiscal'
  | 'reissue'
  | 'refund'
  | 'paylink'
  | 'req'
  | 'reqViber'
  | 'status'
  | 'return'
  | 'prom'
  | 'prepaid'
  | 'prepay'
  | 'told'
  | 'form'
  | 'remove'
export interface CardEntry {
  key: CardAction
  label: string
  busyLabel?: string
}
export interface CardState {
  order: CardOrder
  receipts: Receipts
  hasLabel: boolean
  /** The order names no carrier, and its ФОП sends by Ukrposhta too. */
  mayGoByUkrposhta?: boolean
  shop?: Pick<ShopRecord, 'legal_name' | 'iban' | 'edrpou' | 'has_requisites' | 'prom_pay_receipt_by_prom'>
  may: (action: MemberAction) => boolean
  /** What somebody with every right may. */
  mayOthers?: (action: MemberAction) => boolean
}

const RECEIPT: CardEntry = { key: 'fiscal', label: 'Видати чек', busyLabel: 'Створюю чек…' }
const REISSUE: CardEntry = { key: 'reissue', label: 'Перевиписати чек', busyLabel: 'Перевиписую чек…' }
const REFUND: CardEntry = { key: 'refund', label: 'Чек повернення', busyLabel: 'Створюю чек…' }
const ACCEPT: CardEntry = { key: 'status', label: 'Прийняти або скасувати' }
const STATUS: CardEntry = { key: 'status', label: 'Змінити статус' }
const BY_UKRPOSHTA = 'Виписати ТТН Укрпошта'
const IN_PROM: CardEntry = { key: 'prom', label: 'Відкрити у Prom' }

/** Also when the receipt was taken back, or issued elsewhere: the card would sell anew by one tap. */
const isReceiptDone = ({ order, receipts }: Pick<CardState, 'order' | 'receipts'>): boolean =>
  isReceipted(receipts) || orderFacts(order).hasReceipt
/** Where Prom issues it, one of ours would be a second one: it is no next step. */
export const isReceiptAwaited = (state: CardState): boolean =>
  !isReceiptDone(state) && !isReceiptedByProm(state.order, state.shop)

/** With a parcel, or handed over in person: it needs no waybill any more. */
export const hasLeft = (order: CardOrder): boolean => Boolean(order.ttn) || orderFacts(order).isDelivered
/** What the buyer has sent back can go to him once more. */
const mayBeSent = (order: CardOrder) =>
  !(orderFacts(order).isReturned ? order.ttn : hasLeft(order)) && parcelDoubts(order)[0]?.about !== 'impossible'

/** What the buyer sends back by a parcel of his own is received in the workspace. */
export const isPutBackByHand = ({ is_returning, stock_deducted, customer_return }: CardOrder): boolean =>
  Boolean(is_returning && stock_deducted && !customer_return)

/** The tax service counts a receipt of the order. */
const isValid = ({ sale, prepay }: Receipts) => Boolean(sale || prepay)

export function primaryCardAction(state: CardState): CardEntry | null {
  const { order, receipts, may } = state
  const { isPromByRozetka, isEpicentrOwn, isElsewhere, isUkrposhta, isToAccept } = shippingOf(order)
  const isToReturn = orderFacts(order).isUnsold && (receipts.sale || (receipts.prepay && !mayKeepPrepaid(order)))
  if (isToReturn && may('receipts')) return REFUND
  if (hasLeft(order)) {
    if (orderFacts(order).isUnsold || !may('receipts')) return null
    return outdatedText(state.receipts, order) ? REISSUE : isReceiptAwaited(state) ? RECEIPT : null
  }
  if (heldBackText(order) && !may('order_status')) return null
  if (heldBackText(order)) return may('order_cancel') ? ACCEPT : { ...ACCEPT, label: 'Прийняти' }
  if (!mayBeSent(order)) return null
  if (isPickup(order)) return may('order_status') ? STATUS : null
  if (isPromByRozetka) return IN_PROM
  if (!may('ttn') || isEpicentrOwn || isElsewhere) return null
  if (isToAccept && !isUkrposhta) return { key: 'waybill', label: 'Прийняти + ТТН', busyLabel: 'Приймаю + ТТН…' }
  return { key: 'waybill', label: isUkrposhta ? BY_UKRPOSHTA : 'Виписати ТТН', busyLabel: 'Створюю ТТН…' }
}

const RIGHTS: Partial<Record<CardAction, [right: MemberAction, work: string]>> = {
  waybill: ['ttn', 'виписати ТТН'],
  status: ['order_status', 'змінити статус'],
  fiscal: ['receipts', 'видати чек'],
  reissue: ['receipts', 'перевиписати чек'],
  refund: ['receipts', 'видати чек повернення'],
}
/** What is to be done now, where that is somebody else's work. */
export function othersWork({ mayOthers = () => true, ...state }: CardState): string | null {
  const due = primaryCardAction(state) ? null : primaryCardAction({ ...state, may: mayOthers })
  // Whoever may issue a receipt can do so at once; nobody has to be asked for it before the goods are taken.
  const isEarly = due?.key === 'fiscal' && !orderFacts(state.order).isDelivered
  const needed = due && !isEarly && RIGHTS[due.key]
  return needed ? notMine(...needed) : null
}

export function cardMoreEntries(state: CardState): CardEntry[] {
  const { order, hasLabel, mayGoByUkrposhta, shop, may } = state
  const isAskable = owes(order).askable > 0
  const mistake = prepaidMistake(order)
  const entries: [unknown, CardEntry][] = [
    [
      mayGoByUkrposhta && may('ttn') && mayBeSent(order),
      { key: 'ukrposhta', label: BY_UKRPOSHTA, busyLabel: 'Створюю ТТН…' },
    ],
    [may('ttn') && shippingOf(order).isByNovaPoshta && mayBeSent(order), { key: 'form', label: 'Виписати вручну' }],
    [hasLabel && may('ttn'), { key: 'print', label: 'Друк ТТН', busyLabel: 'Готую ТТН…' }],
    [!isReceiptDone(state) && may('receipts'), RECEIPT],
    [outdatedText(state.receipts, order) && may('receipts'), REISSUE],
    [isValid(state.receipts) && may('receipts'), REFUND],
    [
      isAskable && shop && isReceiverComplete(receiverOf(shop)),
      { key: 'paylink', label: 'Посилання на оплату', busyLabel: 'Створюю посилання…' },
    ],
    [isAskable && shop?.has_requisites && may('chat_reply'), { key: 'req', label: 'Реквізити в чат / SMS' }],
    [isAskable && shop?.has_requisites, { key: 'reqViber', label: 'Реквізити у Viber' }],
    [mayNotePrepaid(order) && may('order_status'), { key: 'prepay', label: 'Передоплата' }],
    [mayTellSum(order), { key: 'told', label: 'Скільки коштує замовлення' }],
    [mistake && may('order_status'), { key: 'prepaid', label: mistake?.label ?? '', busyLabel: 'Записую…' }],
    [may('order_status'), STATUS],
    [
      isPutBackByHand(order) && TAKES_GOODS_BACK.some(may),
      { key: 'return', label: 'Повернути на склад', busyLabel: 'Повертаю…' },
    ],
    [order.marketplace === 'prom', IN_PROM],
    [order.ttn && may('ttn'), { key: 'remove', label: 'Прибрати ТТН', busyLabel: 'Прибираю ТТН…' }],
  ]
  return entries.flatMap(([isShown, entry]) => (isShown ? entry : []))
}

/** Without it, each of the buyer's orders gets a parcel of its own: on the phone only the waybill's form joins them. */
export function otherOrdersText(state: CardState): string | null {
  const { order } = state
  if (!order.joinable?.length || primaryCardAction(state)?.key !== 'waybill') return null
  const canJoin = newParcel(order).collects > 0 && cardMoreEntries(state).some(({ key }) => key === 'form')
  const way = canJoin
    ? `${togetherText(order, order.joinable)}: впишіть цю суму в «Ще» → «Виписати вручну».`
    : 'В одну посилку їх складають на компʼютері.'
  return `У покупця є ще замовлення. ${way}`
}

/** As messengers take it; null for what is too short to be a number. */
export const normalizeBuyerPhone = (phone: string | null | undefined): string | null => normalizePhoneUa(phone) || null

export function waybillSubline(made: AutoWaybillResult): string {
  if (made.rozetka_delivery) return made.note || 'ROZETKA Delivery'
  const whom = made.recipient && `Отримувач: ${made.recipient}`
  if (made.ukrposhta) return dotted(whom, 'Укрпошта · доставка на адресу')
  return dotted(
    whom,
    made.city,
    made.warehouse,
    made.cod ? `післяплата ${formatUah(made.cod_amount, { digits: 'exact' })}` : 'без післяплати',
  )
}
