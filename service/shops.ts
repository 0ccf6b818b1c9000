import type { ShopCredentials } from '@/core/shop'
import { ibanProblem, plainIban, taxNumberProblem } from '@/shops/requisites'
import { hasRight, mayUseShop } from './rights'
import { refuse, route } from './route'
import {
  askedShop,
  inForce,
  newShop,
  pick,
  REQUISITES,
  type ShopFacts,
  type ShopSecret,
  shopRecord,
  withSecrets,
} from './shopFacts'
import { askedSlowly, checkSecret } from './shopsChecks'
import { setSiteKey } from './shopsExternal'
import { startFirstSync } from './shopsSync'
import type { Collection } from './store'

/** Records that a shop takes along when it is deleted: one collection a line. */
const GOES_WITH_SHOP = [
  // orders
  'order',
  // stock
  'listing',
  // shops
  'firstSync',
  'bankAccount',
  'bankIncoming',
] as const

interface ShopChange extends Partial<ShopCredentials> {
  name?: string | null
  same_fop_as?: number
  legal_name?: string | null
  edrpou?: string | null
  iban?: string | null
  legal_address?: string | null
  vat_payer?: boolean
  vchasno_edo_token?: string | null
}

const LOGINS = ['prom_login', 'rozetka_login'] as const
const TEXTS = ['legal_name', 'edrpou', 'legal_address'] as const
const SENT_SECRETS = [
  'prom_api_token',
  'prom_password',
  'rozetka_api_token',
  'rozetka_password',
  'rz_delivery_api_token',
  'epicentr_api_token',
  'kasta_api_token',
  'np_api_key',
  'ukrposhta_bearer',
  'ukrposhta_bearer_status',
  'ukrposhta_counterparty',
  'mono_acquire_token',
  'vchasno_edo_token',
] as const satisfies readonly ShopSecret[]

/** Absent or null keeps what is stored, "" erases it. */
function changed(shop: ShopFacts, body: ShopChange): ShopFacts {
  const next: ShopFacts = { ...shop }
  const name = sentText(body.name)
  if (name !== undefined) next.name = name || refuse(400, "Назва обов'язкова")
  for (const field of [...LOGINS, ...TEXTS]) {
    const text = sentText(body[field])
    if (text !== undefined) next[field] = text || null
  }
  const iban = sentText(body.iban)
  if (iban !== undefined) next.iban = plainIban(iban) || null
  const mistake = ibanProblem(iban ?? '') ?? taxNumberProblem(sentText(body.edrpou) ?? '')
  if (mistake) refuse(400, mistake)
  if (typeof body.vat_payer === 'boolean') next.vat_payer = body.vat_payer

  const plain: Partial<Record<ShopSecret, string>> = {}
  for (const field of SENT_SECRETS) {
    const sent = body[field]
    if (typeof sent !== 'string') continue
    // A password may begin or end with a blank.
    const text = field.endsWith('_password') ? sent : sent.trim()
    if (text) checkSecret(field, text)
    plain[field] = text
  }
  return withSecrets(next, plain)
}
/** Undefined: the field was not sent, so what is stored stays. */
const sentText = (value: unknown) => (typeof value === 'string' ? value.trim() : undefined)

export default [
  // The chosen shop does not matter here: the switcher itself reads this list.
  route('GET /api/shops', ({ store, user }) => ({
    shops: store.shop
      .all()
      .filter((shop) => mayUseShop(user, shop.id))
      .sort((a, b) => a.id - b.id)
      .map((shop) => shopRecord(inForce(store, shop), hasRight(user, 'settings'))),
  })),

  route<ShopChange>(
    'POST /api/shops',
    ({ store, body, now }) => {
      const main = body.same_fop_as === undefined ? null : store.shop.get(Number(body.same_fop_as))
      if (main === undefined || main?.fop_parent_id) return refuse(400, 'Оберіть основний ФОП для цього кабінету')
      const shop = changed(
        { ...newShop(store.shop.nextId(), ''), fop_parent_id: main?.id ?? null },
        { ...body, name: body.name ?? '' },
      )
      store.shop.put(shop)
      startFirstSync(store, null, shop, now)
      return askedSlowly(body, { shop: shopRecord(inForce(store, shop), true) })
    },
    { right: 'settings' },
  ),

  route<ShopChange>(
    'PATCH /api/shops/:id',
    (call) => {
      const { store, body, now } = call
      const before = askedShop(call)
      // What a second cabinet took from its ФОП becomes its own with the first change of it.
      const isOwn = REQUISITES.some((field) => field in body)
      const shop = changed(isOwn ? { ...before, ...pick(inForce(store, before), REQUISITES) } : before, body)
      store.shop.put(shop)
      startFirstSync(store, before, shop, now)
      return askedSlowly(body, { shop: shopRecord(inForce(store, shop), true) })
    },
    { right: 'settings' },
  ),

  route(
    'DELETE /api/shops/:id',
    (call) => {
      const { store } = call
      const { id } = askedShop(call)
      // Second cabinets go on alone, with what they took from this ФОП.
      for (const shop of store.shop.all())
        if (shop.fop_parent_id === id) store.shop.put({ ...inForce(store, shop), fop_parent_id: null })
      for (const kind of GOES_WITH_SHOP) {
        const records: Pick<Collection<{ id: number | string; shop_id: number }>, 'all' | 'remove'> = store[kind]
        for (const record of records.all()) if (record.shop_id === id) records.remove(record.id)
      }
      // What it was to ship for others goes back to their own ФОП.
      for (const order of store.order.all())
        if (order.fulfill_shop_id === id) store.order.put({ ...order, fulfill_shop_id: null, fulfill_manual: false })
      store.shop.remove(id)
      setSiteKey(call.common, call.session.account, id, null)
    },
    { right: 'settings' },
  ),
]
