import { CHANNEL_KEYS, channelOf } from '@/core/vocab/channels'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { demandOf } from '@/orders/order'
import { paidBefore } from '@/waybills/cashOnDelivery'
import { tellCanceled } from '../automations/sellerActions'
import type { Store } from '../core/facts'
import { field, fieldsOf } from '../core/fields'
import { attempt } from '../core/refusal'
import { type OrderFacts, receiveRest } from '../orders/orderFacts'
import { setOrderStatus } from '../orders/statusChange'
import { fail, type KeyCall, keyRoute } from './keyRoute'
import { changeTime, orderView } from './orderView'
import { PAGE, pageOf, sinceField, untilField } from './pages'
import { CHANGED_ORDER, dataRecord, ORDER, pageRecord, SHARED_STATUSES, STATUS } from './records'
import { activeShops, askedShop } from './shops'
import { CANCEL_REASONS, rawStatus, SETTABLE, sharedStatus, statusDictionary } from './statuses'

const NUMBERED = { shop_id: field.id().optional() }

/** Orders in the form of their place in the list. */
const ORDER_PAGES = {
  like: ['', 0, '', ''],
  positionOf: (order: OrderFacts) => [changeTime(order), order.shop_id, order.marketplace, order.order_id],
}

const ordersOf = (store: Store, shop_id?: number) => {
  const shops = new Set(shop_id === undefined ? activeShops(store).map(({ id }) => id) : [askedShop(store, shop_id).id])
  return (order: OrderFacts) => shops.has(order.shop_id)
}

function askedOrder({ store, params, query }: KeyCall<unknown, { shop_id?: number }>): OrderFacts {
  const isInShops = ordersOf(store, query.shop_id)
  const found = store.order
    .where('order_id', params.id ?? '')
    .filter((order) => channelOf(order.marketplace) === params.marketplace && isInShops(order))
  if (found.length > 1) fail(409, 'ambiguous_order', 'Такий номер є в кількох ФОПів: додайте shop_id')
  return found[0] ?? fail(404, 'order_not_found', 'Замовлення не знайдено')
}

/** Where a part was paid before, or the carrier collects the money, the rest is still to come. */
const isOwedWhole = (order: OrderFacts) => paidBefore(order) === 0 && !isCashOnDelivery(order.payment_option_name)

const STATUS_CHANGE = {
  status: field.filled(60, 'Не вказано статус'),
  reason: field.text(100).default(''),
  comment: field.text(250).optional(),
  ...fieldsOf(['ttn', 'duplicate_order_id'], field.text(100).default('')),
}
const NEEDED = {
  reason: {
    code: 'reason_required',
    message: `Для скасування на Prom потрібна причина: ${Object.keys(CANCEL_REASONS).join(', ')}`,
  },
  duplicate: { code: 'reason_required', message: 'Для статусу 49 вкажіть duplicate_order_id' },
  ttn: { code: 'validation_error', message: 'Для статусу «sent» вкажіть ttn' },
}

export default [
  keyRoute(
    'GET /api/v1/orders',
    {
      summary: 'Замовлення всіх ФОПів: першими ті, що змінювалися найдавніше',
      query: {
        updated_since: sinceField(),
        created_from: sinceField(),
        created_to: untilField(),
        status: field.text(200).optional(),
        ...NUMBERED,
        marketplace: field.oneOf(CHANNEL_KEYS).optional(),
        ...PAGE,
      },
      answers: pageRecord(ORDER),
    },
    ({ store, owner, query }) => {
      const { updated_since = '', created_from = '', created_to = '9', marketplace } = query
      const wanted = query.status?.split(',').map((one) => one.trim())
      const unknown = wanted?.find((one) => !SHARED_STATUSES.some((status) => status === one))
      if (unknown !== undefined) fail(422, 'validation_error', `Немає статусу «${unknown}» у словнику`)
      const isInShops = ordersOf(store, query.shop_id)
      const orders = store.order
        .all()
        .filter(
          (order) =>
            changeTime(order) >= updated_since &&
            order.date_created >= created_from &&
            order.date_created <= created_to &&
            isInShops(order) &&
            (!marketplace || channelOf(order.marketplace) === marketplace) &&
            (!wanted || wanted.includes(sharedStatus(order))),
        )
      const { items, next_cursor } = pageOf(orders, query, ORDER_PAGES)
      return { data: items.map((order) => orderView(store, order, owner)), next_cursor }
    },
  ),

  keyRoute(
    'GET /api/v1/orders/:marketplace/:id',
    { summary: 'Одне замовлення', query: NUMBERED, answers: dataRecord(ORDER) },
    (call) => ({ data: orderView(call.store, askedOrder(call), call.owner) }),
  ),

  keyRoute(
    'POST /api/v1/orders/:marketplace/:id/status',
    {
      summary: 'Змінити статус: спершу на майданчику, потім у Kordyx',
      query: NUMBERED,
      body: STATUS_CHANGE,
      answers: dataRecord(CHANGED_ORDER),
      steeredBy: ({ body }) => [body.comment],
    },
    (call) => {
      const order = askedOrder(call)
      const marketplace = channelOf(order.marketplace)
      const { status, reason, comment, ttn, duplicate_order_id } = call.body
      const settable = SETTABLE[marketplace]
      if (!settable) return fail(422, 'status_not_supported', 'Статуси цього майданчика через API не змінюються')
      if (!settable.includes(status))
        fail(422, 'status_not_allowed', `Через API можна задати лише: ${settable.join(', ')}`)
      const given = {
        reason: Object.hasOwn(CANCEL_REASONS, reason),
        ttn: ttn || order.ttn,
        duplicate: duplicate_order_id,
      }
      const demand = demandOf(marketplace, status)
      if (demand && !given[demand]) fail(422, NEEDED[demand].code, NEEDED[demand].message)
      const change = {
        status,
        ...(demand === 'reason' && { reason: CANCEL_REASONS[reason as keyof typeof CANCEL_REASONS] }),
        ttn,
        duplicate_order_id,
        seller_comment: comment,
      }
      const { done, refusal } = attempt(() => setOrderStatus(call.store, order, change, call.at))
      if (!done) return fail(400, 'bad_request', refusal ?? '')
      if (isCanceledStatus(done.status) && !isCanceledStatus(order.status)) tellCanceled(call.store, done, call.at)
      if (status === 'paid' && isOwedWhole(done)) receiveRest(call.store, done, 'marked', call.at)
      const data = { id: done.order_id, marketplace, shop_id: done.shop_id, status: sharedStatus(done) }
      return { data: { ...data, status_raw: rawStatus(done) } }
    },
  ),

  keyRoute('GET /api/v1/statuses', { summary: 'Словник статусів', answers: dataRecord(STATUS.array()) }, () => ({
    data: statusDictionary(),
  })),
]
