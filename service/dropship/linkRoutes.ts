import { normKey, parseAmount } from '@/core/format'
import { matches } from '@/core/search'
import { isValidIban, plainIban } from '@/core/taxCodes'
import { areGoodsAway, awaitedPress, DROPSHIP_DEFAULTS, paidByDropper, type SellerTerms } from '@/dropship/dropper'
import { WRONG_IBAN } from '@/payments/paymentLink'
import type { Store } from '../core/facts'
import { field, fieldsOf, type Input } from '../core/fields'
import { rounded, roundedRate, shownSum } from '../core/money'
import { type RouteCall, refuse, route } from '../core/route'
import { askedShop, permittedShops } from '../shops/shopFacts'
import { visibleRows } from '../stock/stockFacts'
import { balanceOf, checkCard } from './balanceFacts'
import { type DropperOrderFacts, isOnWayToBuyer, orderRecord } from './dropperOrder'
import { addLink, askedLink, type DropperLinkFacts, type LinkSettings, linkRecord, shownLinks } from './linkFacts'
import { deleteLink } from './orderFacts'
import { firstSender, logDropship, maySeeLink, maySeeOrder } from './shipper'

const MOST_SKUS = 2_000
const LARGEST_TERM = 1_000_000

const LINK = {
  name: field.filled(120, 'Вкажіть назву дропера'),
  sku_list: field.list(field.exact(200), 2 * MOST_SKUS),
  prices: field.record(field.amount().nullable(), 2 * MOST_SKUS).default({}),
  prepay_required: field.flag().default(false),
  ...fieldsOf(['pay_iban', 'pay_card'], field.text(60).default('')),
  pay_recipient: field.text(300).default(''),
  pay_code: field.text(10).default(''),
  ship_mode: field.oneOf(['dropper', 'seller']).default('dropper'),
  ship_shop_id: field.maybe(field.id()),
  ...fieldsOf(['seller_prepay', 'hold_days', 'debt_limit', 'refusal_fee', 'cod_fee_pct'], field.text(20).default('')),
}
type LinkCall = RouteCall<Input<typeof LINK>>

/** The terms come as they were typed. */
function typedTerm(typed: string, name: string, most = LARGEST_TERM): number | null {
  if (!typed) return null
  const value = parseAmount(typed)
  return value !== null && value >= 0 && value <= most ? rounded(value) : refuse(400, `${name}: число від 0 до ${most}`)
}

/** The first ФОП with Nova Poshta may be closed to a member: then it is the first of theirs. */
function askedSender(call: LinkCall): number | null {
  const { ship_shop_id } = call.body
  if (ship_shop_id) return askedShop(call, ship_shop_id).id
  if (maySeeLink(call, { ship_mode: 'seller', ship_shop_id: null })) return null
  return (firstSender(call.store, permittedShops(call)) ?? refuse(400, 'Ваш ФОП ще не підключив Нову Пошту')).id
}

function askedTerms(call: LinkCall): SellerTerms {
  const { body } = call
  return {
    ship_shop_id: askedSender(call),
    seller_prepay: typedTerm(body.seller_prepay, 'Застава') || null,
    hold_days: Math.ceil(typedTerm(body.hold_days, 'Холд', 365) ?? DROPSHIP_DEFAULTS.hold_days),
    debt_limit: typedTerm(body.debt_limit, 'Ліміт боргу') ?? DROPSHIP_DEFAULTS.debt_limit,
    refusal_fee: typedTerm(body.refusal_fee, 'Утримання за відмову'),
    cod_fee_pct: typedTerm(body.cod_fee_pct, 'Комісія', 100) ?? 0,
  }
}

function checkPayee({ pay_iban, pay_card, pay_code }: LinkSettings) {
  if (!pay_iban && !pay_card) refuse(400, 'Вкажіть IBAN або картку, куди дропер платитиме')
  if (pay_iban && !isValidIban(plainIban(pay_iban))) refuse(400, WRONG_IBAN)
  if (pay_card) checkCard(pay_card)
  if (!/^(\d{8}|\d{10})?$/.test(pay_code)) refuse(400, 'ЄДРПОУ — 8 цифр, РНОКПП (ІПН) — 10 цифр')
}

/** A link on which the dropper ships keeps the seller's terms that it had. */
function askedSettings(call: LinkCall, known: SellerTerms): LinkSettings {
  call.need('prices')
  const { name, ship_mode, pay_iban, pay_card, pay_recipient, pay_code, ...body } = call.body
  const skus = new Map(body.sku_list.filter(normKey).map((sku) => [normKey(sku), sku]))
  if (skus.size === 0) refuse(400, 'Оберіть хоча б один товар')
  const prices = Object.entries(body.prices).flatMap(([sku, price]) =>
    price && skus.has(normKey(sku)) ? [[normKey(sku), roundedRate(price)] as const] : [],
  )
  const isSeller = ship_mode === 'seller'
  const settings: LinkSettings = {
    ...(isSeller ? askedTerms(call) : known),
    name,
    sku_list: [...skus.values()],
    prices: Object.fromEntries(prices),
    ship_mode,
    prepay_required: !isSeller && body.prepay_required,
    pay_iban,
    pay_card,
    pay_recipient,
    pay_code,
  }
  if (isSeller ? settings.seller_prepay : settings.prepay_required) checkPayee(settings)
  return settings
}

/** A parcel on its way will still book something, and so will an order that waits for its deposit or its waybill. */
const willBook = (order: DropperOrderFacts) =>
  order.ship_mode === 'seller' && (isOnWayToBuyer(order) || (!order.ttn_number && awaitedPress(order) !== null))

const isDepositConfirmed = ({ ship_mode, owner_confirmed }: DropperOrderFacts) =>
  ship_mode === 'seller' && owner_confirmed

function refuseOpenMoney(
  { store, at }: RouteCall,
  link: DropperLinkFacts,
  orders: readonly DropperOrderFacts[],
  wayOut: string,
) {
  const { balance, pending } = balanceOf(store, link, at)
  if (balance !== 0 || pending !== 0 || orders.some(willBook))
    refuse(409, `З цим дропером є незакриті розрахунки. Закрийте їх або ${wayOut}`)
}

const stockByName = (store: Store) => visibleRows(store).toSorted((a, b) => a.name.localeCompare(b.name, 'uk'))

export default [
  route('GET /api/dropper-links', { right: 'orders' }, (call) => ({
    links: shownLinks(call).map((link) => linkRecord(call, link)),
  })),
  route('POST /api/dropper-links', { right: 'stock', body: LINK }, (call) => {
    const link = addLink(call.store, askedSettings(call, DROPSHIP_DEFAULTS))
    logDropship(call, link, `Створено посилання для дропера «${link.name}»`)
    return linkRecord(call, link)
  }),
  route('PATCH /api/dropper-links/:id', { right: 'orders', body: LINK }, (call) => {
    const { store } = call
    const link = askedLink(call)
    const changed = { ...link, ...askedSettings(call, link) }
    // Neither side sees a balance where the dropper ships.
    if (link.ship_mode === 'seller' && changed.ship_mode === 'dropper')
      refuseOpenMoney(call, link, store.dropperOrder.where('link', link.id), 'створіть для нього нове посилання')
    logDropship(call, changed, `Змінено посилання дропера «${changed.name}»`)
    return linkRecord(call, store.dropperLink.put(changed))
  }),
  route('PATCH /api/dropper-links/:id/toggle', { right: 'orders', body: { is_active: field.flag() } }, (call) => {
    call.need('prices')
    const link = call.store.dropperLink.put({ ...askedLink(call), is_active: call.body.is_active })
    logDropship(call, link, `${link.is_active ? 'Увімкнено' : 'Вимкнено'} посилання дропера «${link.name}»`)
  }),
  route('DELETE /api/dropper-links/:id', { right: 'orders' }, (call) => {
    call.need('order_cancel')
    const link = askedLink(call)
    const orders = call.store.dropperOrder.where('link', link.id)
    if (!orders.every((order) => maySeeOrder(call, order)))
      refuse(409, 'Частину замовлень цього дропера відправив ФОП, який вам закрито. Вимкніть посилання')
    // A confirmed deposit stands on his balance, or will.
    const paid = orders.find((order) => paidByDropper(orderRecord(order)) > 0 && !isDepositConfirmed(order))
    if (paid)
      refuse(
        409,
        paid.owner_confirmed
          ? `За замовлення №${paid.id} дропер заплатив, а товар у вас. Поверніть гроші й видаліть це замовлення або вимкніть посилання`
          : `Дропер повідомив про оплату замовлення №${paid.id}. Підтвердьте її або видаліть це замовлення`,
      )
    const unpaid = orders.find(
      (order) => areGoodsAway(orderRecord(order)) && !order.owner_confirmed && order.amount_due,
    )
    if (unpaid)
      refuse(
        409,
        `Дропер винен вам ${shownSum(unpaid.amount_due)} за замовлення №${unpaid.id}. Підтвердьте оплату, видаліть це замовлення або вимкніть посилання`,
      )
    const begun = orders.filter(({ status }) => status !== 'awaiting_payment')
    refuseOpenMoney(call, link, begun, 'вимкніть посилання')
    deleteLink(call.store, link, call.at)
    logDropship(call, link, `Видалено посилання дропера «${link.name}» з його замовленнями`)
  }),

  route('GET /api/dropper-links/all-skus', { right: ['orders', 'stock'] }, ({ store }) => {
    const rows = stockByName(store)
    const items = rows.slice(0, MOST_SKUS).map(({ id, name }) => ({ sku: id, name }))
    return { items, total: items.length, truncated: rows.length > items.length }
  }),
  route(
    'GET /api/dropper-links/sku-search',
    { right: ['orders', 'stock'], query: { q: field.cut(200), limit: field.whole(1, 500).default(100) } },
    ({ store, query }) => ({
      items: stockByName(store)
        .filter(({ id, name }) => matches(query.q, id, name))
        .slice(0, query.limit)
        .map(({ id, name, qty, image_url }) => ({ sku: id, name, qty, image_url })),
    }),
  ),
]
