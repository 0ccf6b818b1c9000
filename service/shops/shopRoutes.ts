import { hasRight } from '@/core/access'
import type { ShopRecord } from '@/core/shop'
import { plainIban } from '@/core/taxCodes'
import { MARKET_KEYS } from '@/core/vocab/channels'
import { orderStage } from '@/core/vocab/orderPhases'
import { ibanProblem, taxNumberProblem } from '@/shops/requisites'
import { logAction } from '../core/actionLog'
import { emit } from '../core/events'
import type { Store } from '../core/facts'
import { field, fieldsOf, type Input } from '../core/fields'
import { playedAnswer } from '../core/played'
import { withdrawCodesTo } from '../core/publicCodes'
import { refuse, route } from '../core/route'
import type { Collection } from '../core/store'
import { copiedPayeeFollows } from '../dropship/linkFacts'
import { deleteOrder, type OrderFacts } from '../orders/orderFacts'
import { followHeard } from '../stock/stockMode'
import { bankAccountId } from './bankFacts'
import { endedKeysOf } from './bankKeys'
import { followConnections } from './firstSync'
import { checkSecret } from './keyChecks'
import { logPayee } from './payeeLog'
import {
  askedShop,
  hasOwnRequisites,
  inForce,
  newShop,
  OWN_WORDS,
  permittedShops,
  pick,
  REQUISITE_TEXTS,
  REQUISITES,
  type ShopFacts,
  type ShopSecret,
  shopRecord,
  withSecrets,
} from './shopFacts'

/** Records that a shop takes along when it is deleted: one collection a line. */
const GOES_WITH_SHOP = [
  // orders
  'order',
  // stock
  'listing',
  // shops
  'firstSync',
  'formerSource',
  'bankAccount',
  'bankIncoming',
] as const

const BANK_SECRETS = ['mono_token', 'novapay_refresh_token', 'novapay_certificate'] as const
/** Buyers go on paying to the account of a ФОП that is deleted: the first cabinet that has it reads its statement. */
function handBankOn(store: Store, removed: ShopFacts, cabinet: ShopFacts) {
  const accounts = store.bankAccount.where('shop_id', removed.id)
  if (accounts.length === 0 || BANK_SECRETS.some((name) => cabinet.secrets[name])) return
  const secrets = { ...cabinet.secrets, ...pick(removed.secrets, BANK_SECRETS) }
  store.shop.put({ ...cabinet, secrets, details: { ...cabinet.details, ...pick(removed.details, ['novapay']) } })
  for (const { id, ...account } of accounts) {
    store.bankAccount.remove(id)
    store.bankAccount.put({ ...account, id: bankAccountId(cabinet.id, account.provider), shop_id: cabinet.id })
  }
  for (const incoming of store.bankIncoming.where('shop_id', removed.id))
    store.bankIncoming.put({ ...incoming, shop_id: cabinet.id })
}

const isUnsent = (order: OrderFacts) => ['new', 'working'].includes(orderStage(order))

const LOGINS = ['prom_login', 'rozetka_login'] as const
const TEXTS = ['legal_name', 'edrpou', 'legal_address'] as const
const SENT_SECRETS = [
  ...MARKET_KEYS.map((key) => `${key}_api_token` as const),
  'prom_password',
  'rozetka_password',
  'rz_delivery_api_token',
  'np_api_key',
  'ukrposhta_bearer',
  'ukrposhta_bearer_status',
  'ukrposhta_counterparty',
  'mono_acquire_token',
  'vchasno_edo_token',
] as const satisfies readonly ShopSecret[]

const SHOP_CHANGE = {
  ...fieldsOf(['name', 'iban', ...LOGINS, ...TEXTS], field.text(500).nullish()),
  ...fieldsOf(SENT_SECRETS, field.exact(4_000).nullish()),
  vat_payer: field.flag().nullish(),
}

/** Absent or null keeps what is stored, "" erases it. */
function changed(shop: ShopFacts, body: Input<typeof SHOP_CHANGE>): ShopFacts {
  const next: ShopFacts = { ...shop }
  if (body.vat_payer != null) {
    next.vat_payer = body.vat_payer
    next.details = { ...shop.details, vat_payer: body.vat_payer }
  }
  if (body.name != null) next.name = body.name || refuse(400, "Назва обов'язкова")
  for (const name of [...LOGINS, ...TEXTS]) if (body[name] != null) next[name] = body[name] || null
  if (body.iban != null) next.iban = plainIban(body.iban) || null
  const mistake = ibanProblem(body.iban ?? '') ?? taxNumberProblem(body.edrpou ?? '')
  if (mistake) refuse(400, mistake)

  const plain: Partial<Record<ShopSecret, string>> = {}
  for (const name of SENT_SECRETS) {
    const sent = body[name]
    if (sent == null) continue
    // A password may begin or end with a blank.
    const text = name.endsWith('_password') ? sent : sent.trim()
    if (text) checkSecret(name, text)
    plain[name] = text
  }
  return withSecrets(next, plain)
}

export default [
  // The chosen shop does not matter here: the switcher itself reads this list.
  route('GET /api/shops', { right: 'member' }, (call): { shops: ShopRecord[] } => ({
    shops: permittedShops(call)
      .sort((a, b) => a.id - b.id)
      .map((own) => {
        const shop = inForce(call.store, own)
        const ended_keys = endedKeysOf(call.store, shop, call.now).map(({ name }) => name)
        return { ...shopRecord(shop, hasRight(call.user, 'settings')), ended_keys }
      }),
  })),

  route(
    'POST /api/shops',
    { right: 'settings', body: { ...SHOP_CHANGE, same_fop_as: field.maybe(field.id()) } },
    (call) => {
      const { store, common, user, body, now } = call
      const main = body.same_fop_as == null ? null : permittedShops(call).find(({ id }) => id === body.same_fop_as)
      if (main === undefined || main?.fop_parent_id) return refuse(400, 'Оберіть основний ФОП для цього кабінету')
      const shop = changed(
        { ...newShop(store.shop.nextId(), ''), fop_parent_id: main?.id ?? null },
        { ...body, name: body.name ?? '' },
      )
      store.shop.put(shop)
      // A member who is kept to some of the shops has to see the one they add.
      const { permissions } = user
      if (permissions?.shops?.length)
        common.account.put({ ...user, permissions: { ...permissions, shops: [...permissions.shops, shop.id] } })
      followConnections(store, null, shop, now)
      return playedAnswer({ shop: shopRecord(inForce(store, shop), true) }, body)
    },
  ),

  route('PATCH /api/shops/:id', { right: 'settings', body: SHOP_CHANGE }, (call) => {
    const { store, body, now } = call
    const before = askedShop(call)
    const known = inForce(store, before)
    const typed = changed({ ...before, ...pick(known, REQUISITES) }, body)
    // A second cabinet follows its ФОП to a new IBAN until it has another code or account.
    const isOwn = hasOwnRequisites(before) || typed.edrpou !== known.edrpou || typed.iban !== known.iban
    const reworded = OWN_WORDS.filter((name) => typed[name] !== known[name])
    const shop = isOwn
      ? typed
      : { ...typed, ...pick(before, REQUISITE_TEXTS), details: { ...typed.details, ...pick(typed, reworded) } }
    store.shop.put(shop)
    logPayee(store, before, shop, call.at)
    copiedPayeeFollows(store, known, inForce(store, shop))
    followConnections(store, before, shop, now)
    return playedAnswer({ shop: shopRecord(inForce(store, shop), true) }, body)
  }),

  route('DELETE /api/shops/:id', { right: 'settings' }, (call) => {
    const { store } = call
    const removed = askedShop(call)
    const { id } = removed
    // Second cabinets go on alone, with what they took from this ФОП.
    for (const shop of store.shop.all())
      if (shop.fop_parent_id === id) {
        const alone = store.shop.put({ ...inForce(store, shop), fop_parent_id: null })
        if (alone.iban === removed.iban) handBankOn(store, removed, alone)
      }
    // The goods that wait to be sent are still there, for the other ФОПи to sell.
    for (const order of store.order.all())
      if (order.shop_id === id && isUnsent(order)) deleteOrder(store, order, call.at)
    const cards = store.listing.where('shop_id', id)
    for (const kind of GOES_WITH_SHOP) {
      const records: Pick<Collection<{ id: number | string; shop_id: number }>, 'all' | 'remove'> = store[kind]
      for (const record of records.all()) if (record.shop_id === id) records.remove(record.id)
    }
    // What it was to ship for others goes back to their own ФОП.
    for (const order of store.order.all())
      if (order.fulfill_shop_id === id) store.order.put({ ...order, fulfill_shop_id: null, fulfill_manual: false })
    store.shop.remove(id)
    followHeard(store, cards, call.at)
    withdrawCodesTo(store, 'site', id)
    logAction(store, 'shop', `${removed.name}: видалено з усіма замовленнями`, call.at, id)
    emit(store, 'shop.removed', { shop: removed }, call.at)
  }),
]
