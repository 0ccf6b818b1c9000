/*
 * Serves the Nova Poshta side of the office: lookups of cities, branches and streets, the sender's
 * settings of a shop, and the printing and listing of waybills. The lookups read the directory
 * alone, while the sender routes first settle which shop is asked about. Printing and the lists
 * draw on two sources, the waybills in store.npWaybill and the orders that carry a number, and
 * show only what the user's shops allow. The groups of routes are joined into one list at the end.
 */
import { isNovaPoshtaTtn } from '@/core/delivery'
import { isSenderReady, type NpSenderSettings } from '@/waybills/npSender'
import type { NpDraft, TodayWaybill } from '@/waybills/waybillData'
import { file } from './answers'
import { addDays, kyivDay, shownDay } from './days'
import type { Store } from './facts'
import { markLabelsPrinted, type OrderFacts } from './orderFacts'
import { mayUseShop } from './rights'
import { refuse, route } from './route'
import { shippingShop } from './shopFacts'
import { labelsPdf, type ParcelLabel } from './waybillsLabels'
import type { NpWaybillFacts } from './waybillsNp'
import { findBranches, findCities, findStreets, fullCityName, npCity, parseRecipient } from './waybillsNpDirectory'
import {
  askedNpShop,
  cabinetAddresses,
  contactsOf,
  counterpartiesOf,
  needNpKey,
  readSender,
  senderOf,
} from './waybillsNpSender'
import { kilograms, labelOfOrder } from './waybillsShared'

/**
 * Keys such as Ref and Description follow the naming of Nova Poshta's own API. The settlements
 * route uses lower-case keys instead, and leaves delivery_city empty for a place without branches.
 */
const directory = [
  route('GET /api/np/cities', ({ query }) => ({
    items: findCities(query.q ?? '', true).map(({ ref, name, area }) => ({
      Ref: ref,
      Description: name,
      AreaDescription: area,
    })),
  })),
  route('GET /api/np/warehouses', ({ query }) => {
    // An unknown city gives an empty list, not an error; a known one gives at most 50 branches.
    const city = npCity(query.city_ref)
    const found = city ? findBranches(city, query.q ?? '').slice(0, 50) : []
    return { items: found.map(({ ref, name }) => ({ Ref: ref, Description: name })) }
  }),
  route('GET /api/np/settlements', ({ query }) => ({
    items: findCities(query.q ?? '', false).map((city) => ({
      ref: city.ref,
      name: city.name,
      present: fullCityName(city),
      delivery_city: city.branches > 0 ? city.ref : '',
      area: city.area,
      region: city.region,
    })),
  })),
  ...(['settlement-streets', 'streets'] as const).map((path) =>
    route(`GET /api/np/${path}`, ({ query }) => {
      // Both paths share this handler, so either parameter is accepted, and settlement_ref wins
      // when both are given.
      const city = npCity(query.settlement_ref ?? query.city_ref)
      const found = city ? findStreets(city, query.q ?? '') : []
      return { items: found.map(({ ref, name, kind }) => ({ Ref: ref, Description: name, StreetsType: kind })) }
    }),
  ),
  route('POST /api/np/parse-recipient', ({ body }) => {
    // Text that is not a string counts as empty, and only the first 2000 characters are read. When
    // no field is recognised the answer is 422 instead of an empty object.
    const text = typeof body.text === 'string' ? body.text.slice(0, 2_000) : ''
    const found = parseRecipient(text)
    if (Object.keys(found).length === 0) refuse(422, 'у тексті немає ні імені, ні телефону, ні адреси')
    return found
  }),
]

const sender = [
  route('GET /api/np/settings', (call): NpSenderSettings => askedNpShop(call).details.np_sender ?? {}),
  route<Record<string, unknown>>(
    'POST /api/np/settings',
    (call) => {
      const { id } = askedNpShop(call)
      const shop = call.store.shop.get(id) ?? refuse(404, 'ФОП не знайдено')
      // The form is read before the put, so input that readSender refuses leaves the shop
      // unchanged.
      const np_sender = readSender(call.body)
      // The flag is worked out from the same settings and saved in the same put, so the two cannot
      // disagree. Writing np_sender elsewhere means updating has_np_sender too.
      call.store.shop.put({
        ...shop,
        has_np_sender: isSenderReady(np_sender),
        details: { ...shop.details, np_sender },
      })
    },
    { right: 'settings' },
  ),
  route('GET /api/np/senders', (call) => {
    const shop = askedNpShop(call)
    // The key is required before the counterparties are listed; the test route below makes the
    // same check and returns only their count.
    needNpKey(shop)
    return { items: counterpartiesOf(shop) }
  }),
  route('GET /api/np/test', (call) => {
    const shop = askedNpShop(call)
    needNpKey(shop)
    return { ok: true, senders_count: counterpartiesOf(shop).length }
  }),
  route('GET /api/np/sender/:ref/contacts', (call) => ({
    items: contactsOf(askedNpShop(call), call.params.ref ?? ''),
  })),
  route('GET /api/np/sender/:ref/addresses', (call) => ({
    items: cabinetAddresses(askedNpShop(call), call.params.ref ?? ''),
  })),
]

// Printing -----------------------------------------------------------------------------------------------------------------

const labelOfWaybill = ({ id, created_at, from, to, weight, seats, cost, collected }: NpWaybillFacts): ParcelLabel => ({
  carrier: 'Нова Пошта',
  number: id,
  day: shownDay(created_at),
  from,
  to,
  facts: [kilograms(weight), `місць: ${seats}`, `оголошено ${cost} грн`],
  collected,
})
/**
 * For an order whose number has no waybill in the store. The sender then comes from the shop's
 * present settings, or is null when the shop is missing or its settings are not ready.
 */
function ofOrder(store: Store, order: OrderFacts): ParcelLabel {
  const shop = shippingShop(store, order)
  const isReady = shop && isSenderReady(shop.details.np_sender)
  return labelOfOrder(order, 'Нова Пошта', isReady ? senderOf(shop) : null)
}

/** "26.12.2026 14:05:33", as that cabinet writes times. */
const cabinetTime = (time: string) =>
  new Date(time).toLocaleString('uk-UA', { timeZone: 'Europe/Kyiv' }).replace(',', '')

const cabinet = [
  route(
    'GET /api/np/print-pdf',
    ({ store, query, now, user }) => {
      // Empty parts and repeats are dropped, so "a,,b,a" prints two labels, a and b, in the order
      // first asked.
      const numbers = [...new Set((query.ttns ?? '').split(',').filter(Boolean))]
      if (numbers.length === 0) refuse(422, 'Не обрано жодної ТТН')
      // Indexed once by number, so that each requested label does not search all orders again.
      const orders = new Map(store.order.all().map((order) => [order.ttn, order]))
      const labels = numbers.map((number) => {
        const [made, order] = [store.npWaybill.get(number), orders.get(number)]
        // The order's shop goes before the waybill's when both are known, and the right to print
        // is judged by that one.
        const shop = order?.shop_id ?? made?.shop_id
        const isKnown = shop && mayUseShop(user, shop)
        // The stored waybill is preferred, as it holds the parcel's real data; the order is the
        // second choice. A number that is unknown and one from a shop the user may not use get the
        // same 404.
        if (isKnown && made) return labelOfWaybill(made)
        if (isKnown && order && isNovaPoshtaTtn(number)) return ofOrder(store, order)
        return refuse(404, `Нова Пошта не знає ТТН ${number}`)
      })
      // Reached only when every number has its label: one refusal above stops the whole print, and
      // no order is marked.
      markLabelsPrinted(store, numbers, now.toISOString())
      return file({
        name: `np-ttn-${kyivDay(now)}.pdf`,
        type: 'application/pdf',
        // Passed as a function, so the PDF is drawn when the bytes are asked for and not inside
        // this handler.
        bytes: () => labelsPdf(labels),
        isInline: true,
      })
    },
    { right: ['orders', 'ttn'] },
  ),

  route('GET /api/np/ttn-today', ({ store, query, now, isShopShown }) => {
    // Today counts as the first day: days=1 starts today, and days=7 on the 26th starts on the
    // 20th. Missing, zero or unreadable values become 1, and so do negative ones.
    const since = addDays(kyivDay(now), 1 - Math.max(1, Number(query.days) || 1))
    // Goes by when the number was given to the order, not by when the order came in. The sort puts
    // the newest first and works on the filtered copy, not on the store's own list.
    const made = store.order
      .all()
      .filter(
        ({ ttn_created_at, ttn_delivery_type, shop_id }) =>
          ttn_created_at &&
          ttn_delivery_type === 'nova_poshta' &&
          kyivDay(ttn_created_at) >= since &&
          isShopShown(shop_id),
      )
      .sort((a, b) => ((a.ttn_created_at ?? '') < (b.ttn_created_at ?? '') ? 1 : -1))
    const items = made.map(
      (order): TodayWaybill => ({
        ttn: order.ttn,
        marketplace: order.marketplace,
        order_id: order.order_id,
        date: order.ttn_created_at ?? '',
        product_image: order.lines[0]?.image_url ?? '',
        product_name: order.lines[0]?.name ?? '',
        items_count: order.lines.length,
        client_name: [order.client_first_name, order.client_last_name].filter(Boolean).join(' '),
        price: order.amount_total,
      }),
    )
    return { count: items.length, items }
  }),
  route(
    'GET /api/np/drafts',
    ({ store, query, now, isShopShown }) => {
      // Counts days as ttn-today does, but a missing or unreadable value means 7.
      const since = addDays(kyivDay(now), 1 - Math.max(1, Number(query.days) || 7))
      // Lists all the stored waybills of these days, including those made here; is_draft tells the
      // two kinds apart.
      const items = store.npWaybill
        .all()
        .filter(({ created_at, shop_id }) => kyivDay(created_at) >= since && isShopShown(shop_id))
        .sort((a, b) => (a.created_at < b.created_at ? 1 : -1))
        .map((draft): NpDraft => {
          // A waybill without an order, or whose order is gone, still gets a row, with null in the
          // linked fields that come from the order.
          const order = draft.order === null ? undefined : store.order.get(draft.order)
          return {
            is_draft: draft.is_draft,
            ref: draft.ref,
            number: draft.id,
            date: cabinetTime(draft.created_at),
            linked_client_name: order
              ? [order.client_first_name, order.client_last_name].filter(Boolean).join(' ')
              : null,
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
    { right: ['orders', 'ttn'] },
  ),
  route(
    'DELETE /api/np/drafts/:ref',
    ({ store, params, user }) => {
      // Only waybills made in the cabinet match. One created through the order routes is stored
      // with is_draft false, so asking to delete it ends in the 404 below.
      const draft = store.npWaybill.all().find(({ ref, is_draft }) => is_draft && ref === params.ref)
      if (!draft || !mayUseShop(user, draft.shop_id)) return refuse(404, 'Чернетку вже видалено')
      // The store removes by number, so the ref from the path serves only to find the row.
      store.npWaybill.remove(draft.id)
    },
    { right: 'ttn' },
  ),
]

export default [...directory, ...sender, ...cabinet]
