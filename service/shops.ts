import type { ShopCredentials, ShopRecord } from '@/core/shop'
import { fulfillingShopId } from '@/orders/order'
import { ibanProblem, plainIban, taxNumberProblem } from '@/shops/requisites'
import type { NpSenderSettings } from '@/waybills/npSender'
import type { Store } from './facts'
import { hasRight, mayUseShop } from './rights'
import { type RouteCall, refuse, route } from './route'
import { type Sealed, seal, unseal } from './secrets'
import { askedSlowly, checkSecret } from './shopsChecks'
import { setSiteKey } from './shopsExternal'
import { startFirstSync } from './shopsSync'
import type { Collection } from './store'

/** What a shop keeps to itself: stored encrypted, never in an answer. */
export type ShopSecret =
  | Exclude<keyof ShopCredentials, 'prom_login' | 'rozetka_login'>
  | 'woo_consumer_key'
  | 'woo_consumer_secret'
  | 'magento_api_user'
  | 'magento_api_key'
  | 'horoshop_password'
  | 'api_key'
  | 'meest_password'
  | 'meest_api_token'
  | 'mono_token'
  | 'novapay_refresh_token'
  | 'novapay_certificate'
  | 'liqpay_private_key'
  | 'vchasno_edo_token'
  | 'vchasno_token'
  | 'checkbox_license_key'
  | 'checkbox_pin_code'

/** Flags that follow from what is stored. The others belong to the modules that make those connections. */
type FollowingFlag =
  | 'has_requisites'
  | 'has_prom'
  | 'has_prom_credentials'
  | 'has_rozetka'
  | 'has_rozetka_credentials'
  | 'has_epicentr'
  | 'has_kasta'
  | 'has_woocommerce'
  | 'has_magento'
  | 'has_horoshop'
  | 'has_api_key'
  | 'has_rz_delivery'
  | 'has_np'
  | 'has_ukrposhta'
  | 'has_ukrposhta_sender'
  | 'has_meest'
  | 'has_meest_sender'
  | 'has_mono'
  | 'has_novapay'
  | 'has_mono_acquire'
  | 'has_liqpay'
  | 'has_acquire'
  | 'has_vchasno_edo'
  | 'has_fiscal'
  | 'has_checkbox'
  | 'has_vchasno'

/** One ФОП as it is stored. To know what it is connected to, ask `shopRecord(shop)`. */
export interface ShopFacts extends Omit<ShopRecord, FollowingFlag | 'api_key'> {
  secrets: Partial<Record<ShopSecret, Sealed>>
  details: ShopDetails
}

/** What is no secret, yet no part of the shop's record either. */
interface ShopDetails {
  novapay?: { login: string; saved_at: string }
  ukrposhta_sender?: UkrposhtaSender
  meest?: MeestDetails
  np_sender?: NpSenderSettings
}
export type UkrposhtaSender = Record<
  | 'last_name'
  | 'first_name'
  | 'middle_name'
  | 'tin'
  | 'phone'
  | 'postcode'
  | 'region'
  | 'district'
  | 'city'
  | 'street'
  | 'house'
  | 'apartment',
  string
>
export interface MeestDetails {
  login: string
  contract_id: string
  sender_name: string
  sender_phone: string
  sender_branch_id: string
  sender_branch_label: string
}

declare module './facts' {
  interface Facts {
    shop: ShopFacts
  }
}

const FLAGS: Record<FollowingFlag, (shop: ShopFacts) => unknown> = {
  has_requisites: (shop) => shop.legal_name && shop.edrpou && shop.iban,
  has_prom: ({ secrets }) => secrets.prom_api_token,
  has_prom_credentials: (shop) => shop.prom_login && shop.secrets.prom_password,
  has_rozetka: ({ secrets }) => secrets.rozetka_api_token,
  has_rozetka_credentials: (shop) => shop.rozetka_login && shop.secrets.rozetka_password,
  has_epicentr: ({ secrets }) => secrets.epicentr_api_token,
  has_kasta: ({ secrets }) => secrets.kasta_api_token,
  has_woocommerce: ({ secrets }) => secrets.woo_consumer_secret,
  has_magento: ({ secrets }) => secrets.magento_api_key,
  has_horoshop: ({ secrets }) => secrets.horoshop_password,
  has_api_key: ({ secrets }) => secrets.api_key,
  has_rz_delivery: ({ secrets }) => secrets.rz_delivery_api_token,
  has_np: ({ secrets }) => secrets.np_api_key,
  has_ukrposhta: ({ secrets }) => secrets.ukrposhta_bearer,
  has_ukrposhta_sender: ({ details }) => details.ukrposhta_sender,
  has_meest: ({ secrets }) => secrets.meest_api_token || secrets.meest_password,
  has_meest_sender: ({ details }) => details.meest?.sender_branch_id,
  has_mono: ({ secrets }) => secrets.mono_token,
  has_novapay: ({ secrets }) => secrets.novapay_refresh_token,
  has_mono_acquire: ({ secrets }) => secrets.mono_acquire_token,
  has_liqpay: ({ secrets }) => secrets.liqpay_private_key,
  has_acquire: (shop) => acquirerOf(shop),
  has_vchasno_edo: ({ secrets }) => secrets.vchasno_edo_token,
  has_fiscal: (shop) => shop.fiscal_provider,
  has_checkbox: ({ secrets }) => secrets.checkbox_license_key,
  has_vchasno: ({ secrets }) => secrets.vchasno_token,
}

/** Who issues this shop's payment pages: the chosen provider, else the one that is there. */
export function acquirerOf({ acquire_provider, secrets }: ShopFacts): 'monobank' | 'liqpay' | null {
  const there = { monobank: secrets.mono_acquire_token, liqpay: secrets.liqpay_private_key }
  if (acquire_provider === 'monobank' || acquire_provider === 'liqpay')
    return there[acquire_provider] ? acquire_provider : null
  return there.monobank ? 'monobank' : there.liqpay ? 'liqpay' : null
}

/** The shop as the client may know it; only those who may change settings see the key of its site. */
export function shopRecord(shop: ShopFacts, maySeeKey = false): ShopRecord {
  const { secrets, details: _details, ...known } = shop
  const flags = Object.fromEntries(
    Object.entries(FLAGS).map(([flag, follows]) => [flag, Boolean(follows(shop))]),
  ) as Record<FollowingFlag, boolean>
  return { ...known, ...flags, api_key: maySeeKey && secrets.api_key ? unseal(secrets.api_key) : null }
}

const REQUISITES = ['legal_name', 'edrpou', 'iban', 'legal_address', 'phone', 'vat_payer'] as const
const REGISTER = ['fiscal_provider', 'vchasno_rro_fn', 'vchasno_taxgrp'] as const
const REGISTER_SECRETS = ['vchasno_token', 'checkbox_license_key', 'checkbox_pin_code'] as const
const DELIVERY_SECRETS = [
  'np_api_key',
  'rz_delivery_api_token',
  'ukrposhta_bearer',
  'ukrposhta_bearer_status',
  'ukrposhta_counterparty',
  'meest_password',
  'meest_api_token',
] as const

function pick<T extends object, K extends keyof T>(from: T, names: readonly K[]): Pick<T, K> {
  return Object.fromEntries(names.filter((name) => from[name] !== undefined).map((name) => [name, from[name]])) as Pick<
    T,
    K
  >
}

/** The shop in force: a second cabinet takes requisites, register and delivery from its ФОП where it has none of its own. */
export function inForce(store: Store, shop: ShopFacts): ShopFacts {
  const main = shop.fop_parent_id === null ? undefined : store.shop.get(shop.fop_parent_id)
  if (!main) return shop
  const hasRegister = Boolean(shop.fiscal_provider)
  return {
    ...shop,
    ...(shop.legal_name || shop.iban ? {} : pick(main, REQUISITES)),
    ...(hasRegister ? {} : pick(main, REGISTER)),
    has_np_sender: shop.has_np_sender || (main.has_np_sender && !shop.secrets.np_api_key),
    details: {
      ...pick(main.details, ['ukrposhta_sender', 'meest']),
      ...(shop.secrets.np_api_key ? {} : pick(main.details, ['np_sender'])),
      ...shop.details,
    },
    secrets: {
      ...pick(main.secrets, DELIVERY_SECRETS),
      ...(hasRegister ? {} : pick(main.secrets, REGISTER_SECRETS)),
      ...shop.secrets,
    },
  }
}

/** For other modules: the shop with what it takes from its ФОП. */
export function shopOf(store: Store, id: number | null | undefined): ShopFacts | undefined {
  const shop = id ? store.shop.get(id) : undefined
  return shop && inForce(store, shop)
}
/** The ФОП that ships an order and issues its receipts. */
export const shippingShop = (store: Store, order: { shop_id: number; fulfill_shop_id: number | null }) =>
  shopOf(store, fulfillingShopId(order))
export const secretOf = (shop: ShopFacts, name: ShopSecret) => {
  const sealed = shop.secrets[name]
  return sealed ? unseal(sealed) : null
}

/** The shop that a request names, when this person may see it; as it is stored, not as in force. */
export function askedShop(
  { store, user, params }: Pick<RouteCall<unknown>, 'store' | 'user' | 'params'>,
  id?: unknown,
) {
  const shop = store.shop.get(Number(id ?? params.id))
  return shop && mayUseShop(user, shop.id) ? shop : refuse(404, 'ФОП не знайдено')
}

export function newShop(id: number, name: string): ShopFacts {
  return {
    id,
    name,
    is_active: true,
    currency: 'UAH',
    fop_parent_id: null,
    legal_name: null,
    edrpou: null,
    iban: null,
    legal_address: null,
    phone: null,
    vat_payer: false,
    prom_login: null,
    rozetka_login: null,
    woo_store_url: null,
    magento_url: null,
    horoshop_domain: null,
    horoshop_login: null,
    horoshop_warehouse: null,
    liqpay_public: null,
    acquire_provider: null,
    fiscal_provider: null,
    vchasno_rro_fn: null,
    vchasno_taxgrp: null,
    prom_pay_receipt_by_prom: false,
    cod_novapay_tariff: null,
    cod_novapay_bank: null,
    prom_payout: null,
    rzd_always_insure: false,
    ig_status: null,
    ig_username: null,
    ig_comments_ok: false,
    telegram_bot_username: null,
    telegram_business: null,
    telegram_greeting: null,
    viber_bot_name: null,
    viber_bot_uri: null,
    telephony_connected: false,
    binotel_connected: false,
    sms_provider: null,
    sms_sender_name: null,
    sms_auto_ttn: false,
    sms_ttn_template: null,
    auto_accept_new_orders: false,
    auto_accept_after_min: null,
    auto_accept_prom_status: null,
    auto_accept_crm_status_id: null,
    auto_ttn_status_prom: false,
    auto_complete_delivery_prom: false,
    auto_receipt_on_delivery: false,
    auto_receipt_delivery_rozetka: false,
    auto_receipt_delivery_other: false,
    auto_receipt_manual: false,
    auto_receipt_paid_ttn: false,
    defer_stock_return_until_delivered: false,
    has_manual: false,
    has_olx: false,
    has_ig: false,
    has_np_sender: false,
    has_telegram_bot: false,
    has_viber_bot: false,
    has_sms: false,
    secrets: {},
    details: {},
  }
}

export const withSecrets = (shop: ShopFacts, plain: Partial<Record<ShopSecret, string | null>>): ShopFacts => {
  const secrets = { ...shop.secrets }
  for (const [name, text] of Object.entries(plain) as [ShopSecret, string | null][])
    if (text) secrets[name] = seal(text)
    else delete secrets[name]
  return { ...shop, secrets }
}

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
    // A password may begin or end with a blank.
    const text = field.endsWith('_password') ? (body[field] ?? undefined) : sentText(body[field])
    if (text === undefined) continue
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
