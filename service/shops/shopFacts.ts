import { mayUseShop } from '@/core/access'
import type { ShopCredentials, ShopRecord } from '@/core/shop'
import { CONNECTED_KEYS, type ConnectedKey, channelLabel } from '@/core/vocab/channels'
import { fulfillingShopId } from '@/orders/order'
import type { NpSenderSettings } from '@/waybills/npSender'
import type { Store } from '../core/facts'
import { type RouteCall, refuse } from '../core/route'
import { type Sealed, seal, unseal } from '../core/secrets'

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
  | 'wfp_secret'
  | 'vchasno_edo_token'
  | 'vchasno_token'
  | 'checkbox_license_key'
  | 'checkbox_pin_code'
  | 'telegram_bot_token'
  | 'telegram_session'
  | 'viber_bot_token'
  | 'viber_number_key'
  | 'whatsapp_key'
  | 'tiktok_key'
  | 'binotel_key'
  | 'binotel_secret'
  | 'echat_voip_key'
  | 'stream_key'
  | 'sms_api_token'

/** Flags that follow from what is stored. The others belong to the modules that make those connections. */
type FollowingFlag =
  | `has_${ConnectedKey}`
  | 'has_requisites'
  | 'has_prom_credentials'
  | 'has_rozetka_credentials'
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
  | 'has_telegram_bot'
  | 'has_viber_bot'
  | 'has_sms'
  | 'binotel_connected'
  | 'telephony_connected'

/** One ФОП as it is stored. To know what it is connected to, ask `shopRecord(shop)`. */
export interface ShopFacts extends Omit<ShopRecord, FollowingFlag | 'api_key' | 'prom_receipts_since'> {
  secrets: Partial<Record<ShopSecret, Sealed>>
  details: ShopDetails
}

/** What is no secret, yet no part of the shop's record either. */
interface ShopDetails {
  /** Of a second cabinet that takes all other requisites from its ФОП. Null: emptied. */
  vat_payer?: boolean
  legal_name?: string | null
  legal_address?: string | null
  novapay?: { login: string; saved_at: string }
  ukrposhta_sender?: UkrposhtaSender
  meest?: MeestDetails
  np_sender?: NpSenderSettings
  /** When the SMS about waybills were switched on: the buyers of earlier waybills get none. */
  sms_since?: string
  /** When it had its first register here; none, or '', of one that has come before this was noted. */
  register_since?: string
  /** When «Хто пробиває чеки за Пром-оплату» was turned to the other answer: what was paid before goes by the former. */
  prom_receipts_turned?: readonly string[]
  /** WayForPay's merchant account. */
  wfp_account?: string
}
export const UKRPOSHTA_SENDER = [
  'last_name',
  'first_name',
  'middle_name',
  'tin',
  'phone',
  'postcode',
  'region',
  'district',
  'city',
  'street',
  'house',
  'apartment',
] as const
type UkrposhtaSender = Record<(typeof UKRPOSHTA_SENDER)[number], string>
export interface MeestDetails {
  login: string
  contract_id: string
  sender_name: string
  sender_phone: string
  sender_branch_id: string
  sender_branch_label: string
}

declare module '../core/facts' {
  interface Facts {
    shop: ShopFacts
  }
}
declare module '../core/events' {
  interface Events {
    /** Whoever keeps records of a shop removes them when it goes. */
    'shop.removed': { shop: ShopFacts }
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
  has_telegram_bot: ({ secrets }) => secrets.telegram_bot_token,
  has_viber_bot: ({ secrets }) => secrets.viber_bot_token,
  has_sms: ({ secrets }) => secrets.sms_api_token,
  binotel_connected: ({ secrets }) => secrets.binotel_secret,
  telephony_connected: ({ secrets }) => secrets.binotel_secret || secrets.echat_voip_key || secrets.stream_key,
}

/** One flag of `shopRecord`, for what is asked at every request. */
export const shopHas = (shop: ShopFacts, flag: FollowingFlag) => Boolean(FLAGS[flag](shop))

/** Whether a marketplace or site of this shop is heard of: orders from before it was disconnected stay as they are. */
export function isSynced(shop: ShopFacts | undefined, marketplace: string): boolean {
  const key = CONNECTED_KEYS.find((one) => one === marketplace)
  return Boolean(shop && key && shopHas(shop, `has_${key}`))
}

/** Why a marketplace or a site hears of no change now: its shop has disconnected it, or is gone. */
export const disconnectedText = (shop: ShopFacts | undefined, marketplace: string): string | null =>
  CONNECTED_KEYS.some((key) => key === marketplace) && !isSynced(shop, marketplace)
    ? `${channelLabel(marketplace).replace(/а$/, 'у')} не підключено`
    : null
export function refuseDisconnected(store: Store, shopId: number, marketplace: string) {
  const text = disconnectedText(store.shop.get(shopId), marketplace)
  if (text) refuse(409, text)
}

/** Who issues this shop's payment pages: the chosen provider, else the one that is there. */
export function acquirerOf({ acquire_provider, secrets }: ShopFacts) {
  const keys = {
    monobank: secrets.mono_acquire_token,
    liqpay: secrets.liqpay_private_key,
    wayforpay: secrets.wfp_secret,
  }
  const there = (['monobank', 'liqpay', 'wayforpay'] as const).filter((provider) => keys[provider])
  return there.find((provider) => !acquire_provider || provider === acquire_provider) ?? null
}

/** The shop as the client may know it; only those who may change settings see the key of its site. */
export function shopRecord(shop: ShopFacts, maySeeKey = false): ShopRecord {
  const { secrets, details, ...known } = shop
  const flags = Object.fromEntries(
    Object.entries(FLAGS).map(([flag, follows]) => [flag, Boolean(follows(shop))]),
  ) as Record<FollowingFlag, boolean>
  const prom_receipts_since = details.prom_receipts_turned?.at(-1) ?? null
  return {
    ...known,
    ...flags,
    prom_receipts_since,
    api_key: maySeeKey && secrets.api_key ? unseal(secrets.api_key) : null,
  }
}

export const REQUISITE_TEXTS = ['legal_name', 'edrpou', 'iban', 'legal_address', 'phone'] as const
export const REQUISITES = [...REQUISITE_TEXTS, 'vat_payer'] as const
/** A second cabinet may word these in its own way and still be paid to its ФОП's account. */
export const OWN_WORDS = ['legal_name', 'legal_address'] as const
const REGISTER = ['fiscal_provider', 'vchasno_rro_fn', 'vchasno_taxgrp'] as const
const REGISTER_SECRETS = ['vchasno_token', 'checkbox_license_key', 'checkbox_pin_code'] as const
/** What a paper says of the ФОП that has issued it. */
const ISSUER = ['legal_name', 'edrpou', 'iban', 'legal_address', 'vat_payer', ...REGISTER] as const
export type Issuer = Pick<ShopFacts, (typeof ISSUER)[number]>
/** What the ФОП's bank and carrier keep back, in each of his cabinets. */
export const FEES = ['cod_novapay_tariff', 'cod_novapay_bank', 'prom_payout'] as const
const DELIVERY_SECRETS = [
  'np_api_key',
  'rz_delivery_api_token',
  'ukrposhta_bearer',
  'ukrposhta_bearer_status',
  'ukrposhta_counterparty',
  'meest_password',
  'meest_api_token',
] as const

export function pick<T extends object, K extends keyof T>(from: T, names: readonly K[]): Pick<T, K> {
  return Object.fromEntries(names.filter((name) => from[name] !== undefined).map((name) => [name, from[name]])) as Pick<
    T,
    K
  >
}

export const hasOwnRequisites = ({ fop_parent_id, legal_name, iban }: ShopFacts) =>
  fop_parent_id === null || Boolean(legal_name || iban)

/** The shop in force: a second cabinet takes requisites, register and delivery from its ФОП where it has none of its own. */
export function inForce(store: Store, shop: ShopFacts): ShopFacts {
  const main = shop.fop_parent_id === null ? undefined : store.shop.get(shop.fop_parent_id)
  if (!main) return shop
  const hasRegister = Boolean(shop.fiscal_provider)
  const known = pick(shop.secrets.np_api_key ? {} : main.details, ['np_sender'])
  const np_sender = known.np_sender && { ...known.np_sender, ...shop.details.np_sender }
  return {
    ...shop,
    ...pick(
      main,
      FEES.filter((name) => !shop[name]),
    ),
    ...(hasOwnRequisites(shop)
      ? {}
      : { ...pick(main, REQUISITES), ...pick(shop.details, ['vat_payer', ...OWN_WORDS]) }),
    ...(hasRegister ? {} : pick(main, REGISTER)),
    has_np_sender: shop.has_np_sender || (main.has_np_sender && !shop.secrets.np_api_key),
    details: {
      ...pick(main.details, ['ukrposhta_sender', 'meest', ...(hasRegister ? [] : (['register_since'] as const))]),
      ...shop.details,
      ...(np_sender && { np_sender }),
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
/** Whether `id` is paid to this shop's account: a second cabinet's money comes to its ФОП, or to another cabinet of that. */
export function isAccountOf(store: Store, shopId: number, id: number): boolean {
  const [payee, owner] = [shopOf(store, id), shopOf(store, shopId)]
  return id === shopId || payee?.fop_parent_id === shopId || (Boolean(payee?.iban) && payee?.iban === owner?.iban)
}
/** What a paper that is settled now says of this ФОП for good, whatever becomes of him. */
export function issuerOf(store: Store, shopId: number): Issuer | undefined {
  const shop = shopOf(store, shopId)
  return shop && { ...pick(shop, ISSUER), legal_name: shop.legal_name ?? shop.name }
}
/** The ФОП as a settled paper names him; what he had not told by then, he may have told since. */
export function asIssued(shop: ShopFacts, issuer: Issuer | undefined): ShopFacts {
  if (!issuer?.edrpou) return shop
  const { iban, legal_address } = issuer.edrpou === shop.edrpou ? shop : issuer
  return { ...shop, ...issuer, iban: issuer.iban ?? iban, legal_address: issuer.legal_address ?? legal_address }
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
  { store, user, params }: Pick<RouteCall, 'store' | 'user' | 'params'>,
  id?: number | string | null,
) {
  const shop = store.shop.get(Number(id ?? params.id))
  return shop && mayUseShop(user, shop.id) ? shop : refuse(404, 'ФОП не знайдено')
}

/** The shops that this person may see, whichever of them is chosen in the header. */
export const permittedShops = ({ store, user }: Pick<RouteCall, 'store' | 'user'>): ShopFacts[] =>
  store.shop.all().filter(({ id }) => mayUseShop(user, id))

/** The shop that a request names, else the one chosen in the header, else the first that this person may use. */
export function meantShop(call: Pick<RouteCall, 'store' | 'user' | 'params' | 'shopId'>, id?: number | null) {
  const usable = permittedShops(call)
  if (usable.length === 0) refuse(409, 'Спершу додайте свій магазин (ФОП)')
  return askedShop(call, id || call.shopId || Math.min(...usable.map((shop) => shop.id)))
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
