import { hasRight, hiddenFieldsOf } from '@/core/access'
import { orderChannelLabel } from '@/core/vocab/channels'
import { orderStage } from '@/core/vocab/orderPhases'
import { isCanceledStatus, orderStatusLabel } from '@/core/vocab/orderStatuses'
import { paymentLabel } from '@/core/vocab/payments'
import {
  buyerName,
  type OrderDetail,
  type OrderList,
  type OrderRecord,
  type OrderSummaryRecord,
  type OrdersSavedView,
} from '@/orders/order'
import { file, SpecialAnswer } from '../core/answers'
import { csv } from '../core/csv'
import { kyivDay, later } from '../core/days'
import type { Store } from '../core/facts'
import { field, type Input } from '../core/fields'
import { type RouteCall, refuse, route } from '../core/route'
import { GOODS } from '../demo/goods'
import { NEW_GOODS } from '../demo/newGoods'
import { photoOf } from '../demo/pictures'
import { economicsOf, isRefusal, isTurnover } from './orderEconomics'
import type { OrderFacts } from './orderFacts'
import { filterTest, isAwaitedBack, ORDER_QUERY, ordersOf, summaryOf, TAB_QUERY } from './orderFilters'
import { askedOrder, orderIndex } from './orderIndex'
import { shownNumber } from './orderNumbers'
import { customStatusName, orderDetail, orderRow } from './orderViews'
import { toldBeside } from './sendingDoubts'

declare module '../core/facts' {
  interface Facts {
    savedView: OrdersSavedView & { marketplace: string; user: number }
  }
}

const MOST_REFS = 500
const LONGEST_PAGE = 200

const LIST_QUERY = {
  ...ORDER_QUERY,
  sort: field.text(10).optional(),
  ids_only: field.flag().default(false),
  page: field.whole(1, 1_000_000).default(1),
  page_size: field.whole(1, 1_000_000).default(50),
}
const TAB = field.text(40).default('all')
const NEW_VIEW = {
  marketplace: TAB,
  name: field.filled(300, 'Назвіть вид'),
  filters: field.record(field.json(500), 50),
}

function orderList({ store, query, now, isShopShown, user }: RouteCall<unknown, Input<typeof LIST_QUERY>>): OrderList {
  const inTab = ordersOf(store, query, now, isShopShown)
  const matching = inTab.filter(filterTest(store, query))
  if (query.sort === 'asc') matching.reverse()
  const total = matching.length
  if (query.ids_only)
    return {
      items: matching.slice(0, MOST_REFS).map((order) => ({
        id: order.id,
        shop_id: order.shop_id,
        marketplace: order.marketplace,
        ttn: order.ttn,
        delivery_provider: order.delivery_provider,
        ttn_delivery_type: order.ttn_delivery_type,
        is_canceled: isCanceledStatus(order.status),
        stock_deducted: order.stock_deducted,
      })) as OrderRecord[], // the caller knows them as `KnownOrderRef`
      total,
      returns_count: 0,
      custom_statuses: [],
    }
  const size = Math.min(query.page_size, LONGEST_PAGE)
  const first = (query.page - 1) * size
  return {
    items: matching.slice(first, first + size).map((order) => orderRow(store, order, user)),
    total,
    // The chip counts its period, whatever is searched for.
    returns_count: ordersOf(store, { ...query, search: '' }, now, isShopShown).filter(isAwaitedBack).length,
    custom_statuses: customStatuses(store),
  }
}
const customStatuses = (store: Store) => store.customStatus.all().map(({ id, name }) => ({ code: id, name }))

export default [
  route('GET /api/orders/list', { right: 'orders', query: LIST_QUERY }, orderList),
  route('GET /api/orders', { right: 'member', query: LIST_QUERY }, (call) => {
    const custom_statuses = customStatuses(call.store)
    return hasRight(call.user, 'orders') ? orderList(call) : { items: [], total: 0, returns_count: 0, custom_statuses }
  }),

  route(
    'GET /api/orders/summary',
    { right: ['orders', 'overview'], query: TAB_QUERY },
    ({ store, query, now, isShopShown, user }): OrderSummaryRecord => {
      const { marketplace, period, days } = query
      const { revenue, ...counts } = summaryOf(ordersOf(store, { marketplace, period, days }, now, isShopShown))
      return hiddenFieldsOf(user).has('revenue') ? counts : { ...counts, revenue }
    },
  ),

  route(
    'GET /api/orders/recent-new',
    { right: 'orders', query: { minutes: field.whole(1, 1_440).default(60) } },
    ({ store, query, now, isShopShown, user }) => {
      const since = later(now, -query.minutes * 60_000)
      // What the first load of a marketplace brings has waited there before.
      const loadedAt = ({ shop_id, marketplace }: OrderFacts) =>
        store.firstSync.get(`${shop_id} ${marketplace}`)?.started_at ?? ''
      const isNews = (order: OrderFacts) =>
        orderStage(order) === 'new' &&
        order.entered_by !== user.id &&
        isShopShown(order.shop_id) &&
        order.date_created >= loadedAt(order)
      return {
        orders: orderIndex(store)
          .newestFirst.filter((order) => order.date_created >= since && isNews(order))
          .slice(0, 20)
          .map((order) => ({
            order_id: order.order_id,
            marketplace: order.marketplace,
            shop_name: store.shop.get(order.shop_id)?.name ?? '',
            client: buyerName(order),
            amount: order.amount_total,
          })),
      }
    },
  ),

  route(
    'GET /api/orders/saved-views',
    { right: 'orders', query: { marketplace: TAB } },
    ({ store, query, user }): { views: OrdersSavedView[] } => ({
      views: store.savedView
        .all()
        .filter((view) => view.user === user.id && view.marketplace === query.marketplace)
        .map(({ id, name, filters }) => ({ id, name, filters })),
    }),
  ),
  route(
    'POST /api/orders/saved-views',
    { right: 'orders', body: NEW_VIEW },
    ({ store, body, user }): OrdersSavedView => {
      const { id, name, filters } = store.savedView.put({ ...body, id: store.savedView.nextId(), user: user.id })
      return { id, name, filters }
    },
  ),
  route('DELETE /api/orders/saved-views/:id', { right: 'orders' }, ({ store, params, user }) => {
    const view = store.savedView.get(Number(params.id))
    if (view?.user !== user.id) refuse(404, 'Вид не знайдено')
    store.savedView.remove(Number(params.id))
  }),

  route(
    'GET /api/export/orders',
    { right: 'orders', query: ORDER_QUERY },
    ({ store, query, now, shopId, isShopShown, user, need }) => {
      need('bulk_export')
      const hidden = hiddenFieldsOf(user)
      const { marketplace, days, period, status, search } = query
      const found = { marketplace, days, period, status, search }
      const orders = ordersOf(store, found, now, isShopShown).filter(filterTest(store, found))
      const rows = orders.map((order) => {
        const isSold = isTurnover(order)
        // These columns add up to the figures of the same days, where nobody has sold what isn't accepted yet.
        const { commission, profit } =
          isSold || isRefusal(order) ? economicsOf(store, order) : { commission: 0, profit: 0 }
        return {
          Дата: kyivDay(order.date_created),
          Номер: order.order_id,
          '№': shownNumber(store, order),
          Майданчик: orderChannelLabel(order.marketplace),
          ФОП: store.shop.get(order.shop_id)?.name ?? '',
          Статус: orderStatusLabel({ ...order, status_label_uk: customStatusName(store, order.status) }).label,
          Покупець: buyerName(order),
          Телефон: order.phone,
          Товари: order.lines.map((line) => `${line.name} × ${line.quantity}`).join('; '),
          Сума: order.amount_total,
          ...(hidden.has('commission') ? {} : { Комісія: commission }),
          ...(hidden.has('profit') ? {} : { Прибуток: profit }),
          Оплата: paymentLabel(order.payment_option_name),
          Доставка: order.delivery_provider,
          ТТН: order.ttn,
          // A refused parcel or a return leaves the marketplace's status as it was.
          ...(hidden.has('revenue') ? {} : { Виручка: isSold ? order.amount_total : 0 }),
        }
      })
      const name = ['Замовлення', store.shop.get(shopId ?? 0)?.name, kyivDay(now)].filter(Boolean).join(' ')
      return file({ name: `${name}.csv`, type: 'text/csv; charset=utf-8', bytes: csv(rows) })
    },
  ),

  route('GET /api/pictures/:name', { right: 'public' }, ({ params }) => {
    const good = [...GOODS, ...NEW_GOODS].find(({ sku }) => sku === params.name?.replace(/\.\w+$/, ''))
    if (!good) return refuse(404, 'Немає такої картинки')
    return new SpecialAnswer(async (reply) => {
      const photo = await photoOf(good.shape, good.hue)
      return reply.type('image/webp').header('cache-control', 'public, max-age=31536000, immutable').send(photo)
    })
  }),

  route(
    'GET /api/orders/:id',
    { right: ['orders', 'chats', 'customers', 'tasks', 'pos', 'invoices', 'calls'] },
    (call): OrderDetail => {
      const order = askedOrder(call)
      return { ...orderDetail(call.store, order, call.user), ...toldBeside(call.store, order) }
    },
  ),
]
