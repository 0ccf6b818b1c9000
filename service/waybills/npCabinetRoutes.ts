import { mayUseShop } from '@/core/access'
import { fullName } from '@/core/format'
import { CARRIERS, carrierOf, typeLabel } from '@/core/vocab/carriers'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { fulfillingShopId } from '@/orders/order'
import type { NpCabinetAddress } from '@/waybills/npSender'
import { isSenderReady, type NpSenderSettings } from '@/waybills/npSender'
import type { NpDraft, NpParsedRecipient, TodayWaybill } from '@/waybills/waybillsContract'
import { hasAskedToCancel } from '../automations/conditions'
import { file } from '../core/answers'
import { addDays, kyivDay, shownDay } from '../core/days'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { refuse, route } from '../core/route'
import { labelOf } from '../orders/labelKind'
import { markLabelsPrinted, type OrderFacts } from '../orders/orderFacts'
import { shownNumber } from '../orders/orderNumbers'
import { meantShop, shippingShop } from '../shops/shopFacts'
import { collectedByParcel, ordersIn } from './collectedSum'
import { labelsPdf, type ParcelLabel } from './labelsPdf'
import { findBranches, findCities, findStreets, fullCityName, npCity, parseRecipient } from './npDirectory'
import {
  askedNpShop,
  cabinetAddresses,
  contactsOf,
  counterpartiesOf,
  NP_SHOP,
  needNpKey,
  ownSenderSettings,
  SENDER_SETTINGS,
  senderOf,
} from './npSender'
import type { NpWaybillFacts } from './npWaybill'
import { declaredFact, kilograms, labelOfOrder } from './sendingChecks'

const SEARCH = field.cut(200)
const REF = field.text().optional()

const directory = [
  route('GET /api/np/cities', { right: 'member', query: { q: SEARCH } }, ({ query }) => ({
    items: findCities(query.q, true).map(({ ref, name, area }) => ({
      Ref: ref,
      Description: name,
      AreaDescription: area,
    })),
  })),
  route('GET /api/np/warehouses', { right: 'member', query: { city_ref: REF, q: SEARCH } }, ({ query }) => {
    const city = npCity(query.city_ref)
    const found = city ? findBranches(city, query.q).slice(0, 50) : []
    return { items: found.map(({ ref, name }) => ({ Ref: ref, Description: name })) }
  }),
  route('GET /api/np/settlements', { right: 'member', query: { q: SEARCH } }, ({ query }) => ({
    items: findCities(query.q, false).map((city) => ({
      ref: city.ref,
      name: city.name,
      present: fullCityName(city),
      delivery_city: city.branches > 0 ? city.ref : '',
      area: city.area,
      region: city.region,
    })),
  })),
  ...['GET /api/np/settlement-streets', 'GET /api/np/streets'].map((address) =>
    route(address, { right: 'member', query: { settlement_ref: REF, city_ref: REF, q: SEARCH } }, ({ query }) => {
      const city = npCity(query.settlement_ref ?? query.city_ref)
      const found = city ? findStreets(city, query.q) : []
      return { items: found.map(({ ref, name, kind }) => ({ Ref: ref, Description: name, StreetsType: kind })) }
    }),
  ),
  route(
    'POST /api/np/parse-recipient',
    { right: 'member', body: { text: field.cut(2_000) } },
    ({ body }): NpParsedRecipient => {
      const found = parseRecipient(body.text)
      if (Object.keys(found).length === 0) refuse(422, 'у тексті немає ні імені, ні телефону, ні адреси')
      return found
    },
  ),
]

const sender = [
  route(
    'GET /api/np/settings',
    { right: 'member', query: NP_SHOP },
    (call): NpSenderSettings => askedNpShop(call).details.np_sender ?? {},
  ),
  route('POST /api/np/settings', { right: 'settings', query: NP_SHOP, body: SENDER_SETTINGS }, (call) => {
    const shop = meantShop(call, call.query.shop_id)
    const np_sender = ownSenderSettings(call.store, shop, call.body)
    call.store.shop.put({
      ...shop,
      has_np_sender: isSenderReady(np_sender),
      details: { ...shop.details, np_sender },
    })
  }),
  route('GET /api/np/senders', { right: 'member', query: NP_SHOP }, (call) => {
    const shop = askedNpShop(call)
    needNpKey(call.store, shop)
    return { items: counterpartiesOf(shop) }
  }),
  route('GET /api/np/test', { right: 'member', query: NP_SHOP }, (call) => {
    const shop = askedNpShop(call)
    needNpKey(call.store, shop)
    return { ok: true, senders_count: counterpartiesOf(shop).length }
  }),
  route('GET /api/np/sender/:ref/contacts', { right: 'member', query: NP_SHOP }, (call) => ({
    items: contactsOf(askedNpShop(call), call.params.ref ?? ''),
  })),
  route(
    'GET /api/np/sender/:ref/addresses',
    { right: 'member', query: NP_SHOP },
    (call): { items: NpCabinetAddress[] } => ({
      items: cabinetAddresses(askedNpShop(call), call.params.ref ?? ''),
    }),
  ),
]

// Printing -----------------------------------------------------------------------------------------------------------------

function labelOfWaybill(store: Store, made: NpWaybillFacts): ParcelLabel {
  const collected = collectedByParcel(store, made)
  return {
    carrier: 'Нова Пошта',
    number: made.id,
    day: shownDay(made.created_at),
    from: made.from,
    to: made.to,
    facts: [kilograms(made.weight), `місць: ${made.seats}`, declaredFact(made.cost, collected)],
    seats: made.seats,
    collected,
  }
}
/** A number that was typed in may be of any carrier, and one of another's would fail the whole print. */
const isByNovaPoshta = (order: OrderFacts) =>
  carrierOf(order) === 'nova_poshta' && CARRIERS.nova_poshta.numbers.test(order.ttn)
/** Made the evening before, perhaps by itself: nobody has printed its label, and the carrier has not seen it. */
const isOnShelf = ({ ttn_printed, parcel, stock_deducted }: OrderFacts) =>
  !ttn_printed && parcel?.category === 'created' && stock_deducted

function ofOrder(store: Store, order: OrderFacts): ParcelLabel {
  const shop = shippingShop(store, order)
  const isReady = shop && isSenderReady(shop.details.np_sender)
  return labelOfOrder(order, 'Нова Пошта', isReady ? senderOf(shop) : null)
}

/** With the account's own numbers of its orders, where it gives any: the packer looks for those. */
function withOwnNumbers(store: Store, label: ParcelLabel): ParcelLabel {
  const own = ordersIn(store, label.number).flatMap((order) => shownNumber(store, order) ?? [])
  return { ...label, facts: [...own.map((number) => `№${number}`), ...label.facts] }
}

/** "26.12.2026 14:05:33", as that cabinet writes times. */
const cabinetTime = (time: string) =>
  new Date(time).toLocaleString('uk-UA', { timeZone: 'Europe/Kyiv' }).replace(',', '')

const cabinet = [
  route(
    'GET /api/np/print-pdf',
    { right: ['orders', 'ttn'], query: { ttns: field.text(16_000).default('') } },
    ({ store, query, now, user }) => {
      const numbers = [...new Set(query.ttns.split(',').filter(Boolean))]
      if (numbers.length === 0) refuse(422, 'Не обрано жодної ТТН')
      const labels = numbers.map((number) => {
        const [made, order] = [store.npWaybill.get(number), store.order.find('ttn', number)]
        const shop = order?.shop_id ?? made?.shop_id
        const isKnown = shop && mayUseShop(user, shop)
        if (isKnown && made) return withOwnNumbers(store, labelOfWaybill(store, made))
        if (isKnown && order && isByNovaPoshta(order)) return withOwnNumbers(store, ofOrder(store, order))
        return refuse(404, `Нова Пошта не знає ТТН ${number}`)
      })
      markLabelsPrinted(store, numbers, now.toISOString())
      return file({
        name: `np-ttn-${kyivDay(now)}.pdf`,
        type: 'application/pdf',
        bytes: () => labelsPdf(labels),
        isInline: true,
      })
    },
  ),

  route(
    'GET /api/np/ttn-today',
    { right: 'orders', query: { days: field.whole(1, 3_650).default(1) } },
    ({ store, query, now, isShopShown }) => {
      const since = addDays(kyivDay(now), 1 - query.days)
      const made = store.order
        .all()
        .filter(
          (order) =>
            order.ttn_created_at &&
            (isByNovaPoshta(order) || !['np', ''].includes(labelOf(order).print)) &&
            // All of them are chosen for printing.
            !isCanceledStatus(order.status) &&
            (kyivDay(order.ttn_created_at) >= since || isOnShelf(order)) &&
            isShopShown(order.shop_id),
        )
        .sort((a, b) => ((a.ttn_created_at ?? '') < (b.ttn_created_at ?? '') ? 1 : -1))
      const items = made.map(
        (order): TodayWaybill => ({
          ...labelOf(order),
          // Rozetka's labels lie in the cabinet of the ФОП that has sold the goods.
          shop_id: order.marketplace === 'rozetka' ? order.shop_id : fulfillingShopId(order),
          carrier: typeLabel(order.ttn_delivery_type),
          marketplace: order.marketplace,
          order_id: order.order_id,
          date: order.ttn_created_at ?? '',
          ttn_printed: order.ttn_printed,
          asks_to_cancel: hasAskedToCancel(store, order),
          product_image: order.lines[0]?.image_url ?? '',
          product_name: order.lines[0]?.name ?? '',
          items_count: order.lines.length,
          client_name: fullName(order.client_first_name, order.client_last_name),
          price: order.amount_total,
        }),
      )
      return { count: items.length, items }
    },
  ),
  route(
    'GET /api/np/drafts',
    { right: ['orders', 'ttn'], query: { days: field.whole(1, 3_650).default(7) } },
    ({ store, query, now, isShopShown }) => {
      const since = addDays(kyivDay(now), 1 - query.days)
      const items = store.npWaybill
        .all()
        .filter(({ created_at, shop_id }) => kyivDay(created_at) >= since && isShopShown(shop_id))
        .sort((a, b) => (a.created_at < b.created_at ? 1 : -1))
        .map((draft): NpDraft => {
          const order = draft.order === null ? undefined : store.order.get(draft.order)
          return {
            is_draft: draft.is_draft,
            ref: draft.ref,
            number: draft.id,
            date: cabinetTime(draft.created_at),
            linked_client_name: order ? fullName(order.client_first_name, order.client_last_name) : null,
            recipient: draft.to.name,
            linked_marketplace: order?.marketplace ?? null,
            linked_shop_name: store.shop.get(draft.shop_id)?.name ?? '',
            linked_order_id: order?.order_id ?? null,
            linked_city: draft.to.city,
            cost: draft.cost,
          }
        })
      return { items }
    },
  ),
  route('DELETE /api/np/drafts/:ref', { right: 'ttn' }, ({ store, params, user }) => {
    const draft = store.npWaybill.all().find(({ ref, is_draft }) => is_draft && ref === params.ref)
    if (!draft || !mayUseShop(user, draft.shop_id)) return refuse(404, 'Чернетку вже видалено')
    store.npWaybill.remove(draft.id)
  }),
]

export default [...directory, ...sender, ...cabinet]
