import { defaultParcelDims } from '@/core/vocab/delivery'
import { kyivDay } from '../core/days'
import { on } from '../core/events'
import type { Store } from '../core/facts'
import { rounded } from '../core/money'
import { playsIn } from '../core/played'
import { attempt, refuse } from '../core/refusal'
import { rowNow } from '../stock/stockFacts'
import { npBranch } from '../waybills/npDirectory'
import { needNpKey, senderOf } from '../waybills/npSender'
import { checkParcel, newNpNumber, priceOf, sendingDay, type Wanted } from '../waybills/npWaybill'
import { kilograms } from '../waybills/sendingChecks'
import type { DropperOrderFacts } from './dropperOrder'
import { type DropperLinkFacts, tellDropper } from './linkFacts'
import { startParcel } from './parcelFacts'
import { sendingShop } from './shipper'

const LIGHTEST_KG = 0.5

/** Their parcels are as his other ones. */
function sellerAsSender(store: Store, shopId: number | null) {
  const shop = sendingShop(store, shopId) ?? refuse(400, 'Постачальник ще не підключив Нову Пошту')
  // The dropper reads it too, and has no settings.
  needNpKey(store, shop, 'Нова Пошта більше не приймає ключ постачальника')
  return { from: senderOf(shop, undefined), usual: shop.details.np_sender }
}

function dropperAsSender({ name, sender }: DropperLinkFacts) {
  const branch = npBranch(sender?.warehouse_ref) ?? refuse(400, 'Підключіть ключ Нової Пошти або вкажіть номер ТТН')
  return { from: { name, phone: '', city: branch.city.name, place: branch.name }, usual: undefined }
}

/** What Nova Poshta would be asked for; refuses what it would not take. */
export function wantedWaybill(store: Store, link: DropperLinkFacts, order: DropperOrderFacts): Wanted {
  const { lines, cod_amount } = order
  const { from, usual } =
    order.ship_mode === 'seller' ? sellerAsSender(store, order.terms.ship_shop_id) : dropperAsSender(link)
  const branch = npBranch(order.warehouse_ref) ?? refuse(400, 'Оберіть місто й відділення отримувача')
  const weight = lines.reduce((sum, { sku, qty }) => sum + (rowNow(store, sku)?.weight_kg ?? 0) * qty, 0)
  const wanted: Wanted = {
    from,
    to: { name: order.recipient_name, phone: order.recipient_phone, city: branch.city.name, place: branch.name },
    branch,
    weight: weight > 0 ? Math.max(LIGHTEST_KG, rounded(weight)) : Number(usual?.default_weight) || LIGHTEST_KG,
    dims: defaultParcelDims(usual),
    seats: 1,
    cost: Math.ceil(Math.max(1, cod_amount, order.amount_due ?? 0)),
    collected: cod_amount,
    description: lines[0]?.name ?? '',
  }
  checkParcel(wanted)
  return wanted
}

function askNovaPoshta(store: Store, link: DropperLinkFacts, order: DropperOrderFacts, at: string) {
  const isFirstTry = order.status !== 'error'
  if (isFirstTry && playsIn('refused', order.recipient_name)) refuse(400, 'Нова Пошта: сервіс не прийняв накладну')
  const wanted = wantedWaybill(store, link, order)
  const { from, to, collected, weight, cost } = wanted
  const facts = [kilograms(weight ?? 0), `оголошено ${cost} грн`]
  const label = { carrier: 'Нова Пошта', number: newNpNumber(), from, to, collected, facts }
  return { ...label, price: priceOf(wanted), created_at: at }
}

/** The order gets its waybill, or the reason why not. */
export function makeWaybill(store: Store, link: DropperLinkFacts, ordered: DropperOrderFacts, at: string) {
  // It may have waited for its deposit, and another ФОП ships for this dropper by now.
  const order = { ...ordered, terms: { ...ordered.terms, ship_shop_id: link.ship_shop_id } }
  const { done: waybill = null, refusal } = attempt(() =>
    order.manual_ttn ? null : askNovaPoshta(store, link, order, at),
  )
  if (refusal) return store.dropperOrder.put({ ...order, status: 'error', error_text: refusal })
  const ttn_number = waybill?.number ?? order.manual_ttn
  tellDropper(store, link.id, `Замовлення №${order.id}: ТТН ${ttn_number}`, at)
  const sender = waybill && order.ship_mode === 'seller' ? sendingShop(store, order.terms.ship_shop_id) : undefined
  const sentOn = sender ? sendingDay(sender, at) : kyivDay(at)
  return startParcel(store, { ...order, status: 'ttn_created', error_text: '', ttn_number, waybill }, at, sentOn)
}

/** What it was to ship for droppers goes from the first ФОП with Nova Poshta. */
export const shipFromAnother = on('shop.removed', ({ store, shop }) => {
  for (const link of store.dropperLink.where('ship_shop_id', shop.id))
    store.dropperLink.put({ ...link, ship_shop_id: null })
  for (const order of store.dropperOrder.all())
    if (order.terms.ship_shop_id === shop.id)
      store.dropperOrder.put({ ...order, terms: { ...order.terms, ship_shop_id: null } })
})
