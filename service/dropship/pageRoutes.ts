import { hasRight } from '@/core/access'
import { type DropPageData, type DropperBalanceRecord, mayDropperDelete } from '@/dropship/dropper'
import { file } from '../core/answers'
import { field, fieldsOf } from '../core/fields'
import { rounded } from '../core/money'
import { playedAnswer, playsIn } from '../core/played'
import { type PublicCall, refuse, route } from '../core/route'
import { seal } from '../core/secrets'
import { findBranches, findCities, fullCityName, npBranch, npCity } from '../waybills/npDirectory'
import { balanceOf, checkCard, ledgerOf, requestPayout } from './balanceFacts'
import { orderRecord } from './dropperOrder'
import { dropperFeed } from './feed'
import { openLink } from './linkFacts'
import { offeredGoods } from './offeredGoods'
import { deleteOrder, placeOrder, reportPaid } from './orderFacts'
import { MOST_LINES } from './packingFacts'
import { shownOrders } from './shipper'
import { MONTH, statementFile } from './statement'
import { telegramAddress } from './telegramForm'

// The dropper has no account: the token in the address is his only key, and opens his own link alone.

const MOST_FOUND = 50
const REF = field.text().default('')
const QTY = field.whole(1, 100_000, 'Кількість — ціле число від 1')

const ORDER = {
  sku: field.text().optional(),
  qty: QTY.default(1),
  items: field.list(field.object({ sku: field.text(), qty: QTY }), MOST_LINES).optional(),
  ...fieldsOf(['recipient_name', 'city_ref', 'warehouse_ref'], REF),
  ...fieldsOf(['recipient_phone', 'manual_ttn'], field.text(40).default('')),
  cod_amount: field.amount().default(0),
}
const SENDER = { np_api_key: field.filled(200, 'Вставте ключ'), sender_city_ref: REF, sender_warehouse_ref: REF }
const PAYOUT = { amount: field.maybe(field.number(-1e9, 1e9)), card: field.text(40).default('') }
const FEED = { markup: field.number(0, 10_000).default(0), plus: field.amount().default(0) }

function ownOrder(call: PublicCall) {
  const { store, link } = openLink(call)
  const order = store.dropperOrder.get(Number(call.params.id))
  return { store, order: order?.link === link.id ? order : refuse(404, 'Замовлення не знайдено') }
}

export default [
  route('GET /api/drop/:token', { right: 'public' }, (call): DropPageData => {
    const { store, link, account } = openLink(call)
    const { ship_mode, prepay_required, pay_iban, pay_card, pay_code, pay_recipient } = link
    return {
      np_configured: ship_mode === 'seller' || link.sender !== null,
      ship_mode,
      seller_prepay: ship_mode === 'seller' ? (link.seller_prepay ?? 0) : 0,
      prepay_required,
      pay_iban,
      pay_card,
      pay_code,
      pay_recipient,
      tg_url: telegramAddress(account, link, call.headers),
      tg_connected: link.telegram_chat !== null,
      items: offeredGoods(store, link).map(({ item }) => item),
    }
  }),
  route('POST /api/drop/:token/sender', { right: 'public', body: SENDER }, (call) => {
    const { store, link } = openLink(call)
    const { np_api_key, sender_city_ref, sender_warehouse_ref: warehouse_ref } = call.body
    if (playsIn('refused', np_api_key)) refuse(400, 'Нова Пошта не прийняла цей ключ')
    if (npBranch(warehouse_ref)?.city.ref !== sender_city_ref) refuse(400, 'Оберіть місто й відділення відправника')
    store.dropperLink.put({ ...link, sender: { key: seal(np_api_key), warehouse_ref } })
    return playedAnswer({ ok: true }, np_api_key)
  }),
  route('GET /api/drop/:token/np-cities', { right: 'public', query: { q: field.cut(100) } }, (call) => {
    openLink(call)
    const cities = findCities(call.query.q, true).slice(0, MOST_FOUND)
    return { items: cities.map((city) => ({ ref: city.ref, name: fullCityName(city) })) }
  }),
  route(
    'GET /api/drop/:token/np-warehouses',
    { right: 'public', query: { city_ref: REF, q: field.cut(100) } },
    (call) => {
      openLink(call)
      const city = npCity(call.query.city_ref)
      const branches = city ? findBranches(city, call.query.q).slice(0, MOST_FOUND) : []
      return { items: branches.map(({ ref, name }) => ({ ref, name })) }
    },
  ),

  // The seller's panel reads here too.
  route('GET /api/drop/:token/orders', { right: 'public' }, (call) => {
    const { user } = call
    const isSeller = (account: number) => user?.owner === account && hasRight(user, 'orders')
    const { store, link, account } = openLink(call, isSeller)
    const viewer = { store, user: (isSeller(account) && user) || {} }
    const orders = shownOrders(viewer, link.id).sort((one, other) => other.id - one.id)
    return { orders: orders.map(orderRecord) }
  }),
  route('POST /api/drop/:token/orders', { right: 'public', body: ORDER }, (call) => {
    const { store, link } = openLink(call)
    const { sku, qty, items = sku ? [{ sku, qty }] : [], ...recipient } = call.body
    const order = placeOrder(store, link, { ...recipient, items }, call.at)
    return playedAnswer(orderRecord(order), order.recipient_name)
  }),
  route('POST /api/drop/:token/orders/:id/paid', { right: 'public' }, (call) => {
    const { store, order } = ownOrder(call)
    return orderRecord(reportPaid(store, order, call.at))
  }),
  route('DELETE /api/drop/:token/orders/:id', { right: 'public' }, (call) => {
    const { store, order } = ownOrder(call)
    if (!mayDropperDelete(order) || order.step > 0 || order.is_packed)
      refuse(409, 'Посилку вже оформлено до відправки: напишіть постачальнику')
    if (order.owner_confirmed) refuse(409, 'Ваші гроші вже отримано: напишіть постачальнику')
    if (order.paid_reported_at) refuse(409, 'Ви повідомили про оплату: напишіть постачальнику')
    deleteOrder(store, order, call.at)
  }),

  route('GET /api/drop/:token/balance', { right: 'public' }, (call): DropperBalanceRecord => {
    const { store, link } = openLink(call)
    const { balance, pending } = balanceOf(store, link, call.at)
    const enabled = link.ship_mode === 'seller'
    return { enabled, hold_days: link.hold_days, balance: { balance, pending }, ...ledgerOf(store, link, call.at) }
  }),
  route('POST /api/drop/:token/payout-request', { right: 'public', body: PAYOUT }, (call) => {
    const { store, link } = openLink(call)
    const amount = rounded(call.body.amount ?? 0)
    if (amount <= 0) refuse(400, 'Вкажіть суму')
    if (call.body.card) checkCard(call.body.card)
    requestPayout(store, link, amount, call.body.card, call.at)
  }),
  route('GET /api/drop/:token/statement.xlsx', { right: 'public', query: { month: MONTH } }, (call) => {
    const { store, link } = openLink(call)
    return statementFile(store, link, call.at, call.query.month)
  }),
  route('GET /api/drop/:token/feed.xml', { right: 'public', query: FEED }, (call) => {
    const { store, link } = openLink(call)
    const bytes = dropperFeed(store, link, { ...call.query, origin: call.origin, now: call.now })
    return file({ name: 'feed.xml', type: 'application/xml; charset=utf-8', bytes, isInline: true })
  }),
]
