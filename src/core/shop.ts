import { getActiveShopId } from './api/browserSession'
import { useRead } from './api/reads'
import { useLastKnown } from './useLastKnown'
import { type ChannelKey, CONNECTED_KEYS, type ConnectedKey, channelLabel, type MarketKey } from './vocab/channels'
import './coreContract'

/** Credentials are sent, never read back: `has_…` tells whether they are there. */
export interface ShopCredentials extends Record<`${MarketKey}_api_token`, string | null> {
  prom_login: string | null
  prom_password: string | null
  rozetka_login: string | null
  rozetka_password: string | null
  rz_delivery_api_token: string | null
  np_api_key: string | null
  ukrposhta_bearer: string | null
  ukrposhta_bearer_status: string | null
  ukrposhta_counterparty: string | null
  mono_acquire_token: string | null
}

type Connection =
  | ChannelKey
  | 'requisites'
  | 'prom_credentials'
  | 'rozetka_credentials'
  | 'api_key'
  | 'olx'
  | 'ig'
  | 'rz_delivery'
  | 'np'
  | 'np_sender'
  | 'ukrposhta'
  | 'ukrposhta_sender'
  | 'meest'
  | 'meest_sender'
  | 'mono'
  | 'novapay'
  | 'mono_acquire'
  | 'liqpay'
  | 'acquire'
  | 'vchasno_edo'
  | 'fiscal'
  | 'checkbox'
  | 'vchasno'
  | 'telegram_bot'
  | 'viber_bot'
  | 'sms'

/** One ФОП of the account. */
export interface ShopRecord extends Record<`has_${Connection}`, boolean> {
  id: number
  name: string
  is_active: boolean
  currency: string
  /** The names of what takes its key no longer. */
  ended_keys?: readonly string[]
  /** The main cabinet of the same person, for a second cabinet. */
  fop_parent_id: number | null
  legal_name: string | null
  edrpou: string | null
  iban: string | null
  legal_address: string | null
  phone: string | null
  vat_payer: boolean
  api_key: string | null
  prom_login: string | null
  rozetka_login: string | null
  woo_store_url: string | null
  magento_url: string | null
  horoshop_domain: string | null
  horoshop_login: string | null
  horoshop_warehouse: string | null
  liqpay_public: string | null
  acquire_provider: string | null
  fiscal_provider: 'checkbox' | 'vchasno' | null
  vchasno_rro_fn: string | null
  vchasno_taxgrp: string | null
  prom_pay_receipt_by_prom: boolean
  /** Since when; a server that doesn't tell applies it to all earlier sales as well. */
  prom_receipts_since?: string | null
  cod_novapay_tariff: string | null
  cod_novapay_bank: string | null
  prom_payout: string | null
  rzd_always_insure: boolean
  ig_status: string | null
  ig_username: string | null
  ig_comments_ok: boolean
  telegram_bot_username: string | null
  telegram_business: { enabled?: boolean; pending?: boolean; via?: string; name?: string; can_reply?: boolean } | null
  telegram_greeting: string | null
  viber_bot_name: string | null
  viber_bot_uri: string | null
  telephony_connected: boolean
  binotel_connected: boolean
  sms_provider: string | null
  sms_sender_name: string | null
  sms_auto_ttn: boolean
  sms_ttn_template: string | null
  auto_accept_new_orders: boolean
  auto_accept_after_min: number | null
  auto_accept_prom_status: string | null
  auto_accept_crm_status_id: number | null
  auto_ttn_status_prom: boolean
  auto_complete_delivery_prom: boolean
  auto_receipt_on_delivery: boolean
  auto_receipt_delivery_rozetka: boolean
  auto_receipt_delivery_other: boolean
  auto_receipt_manual: boolean
  auto_receipt_paid_ttn: boolean
  defer_stock_return_until_delivered: boolean
}

/** The account's shops; `undefined` until the first answer. */
export function useShops() {
  // Taken one by one: whoever reads all of a read's state renders again with every poll.
  const { data, error, mutate } = useRead('/api/shops')
  return { shops: data?.shops, error, mutate }
}

/** Whether an order has to say which ФОП has sold it: only where several are on the screen. */
export function useNamesShops(): boolean {
  const { shops } = useShops()
  return useLastKnown('shops', shops?.length) !== '1' && getActiveShopId() === ''
}

/** With which of these a form begins: the ФОП that is on screen, in the workspace by its header, else the first that works. */
export const startingShop = <Shop extends Pick<ShopRecord, 'id' | 'is_active'>>(
  shops: readonly Shop[],
  shownId = Number(getActiveShopId()),
): Shop | undefined =>
  shops.find(({ id }) => id === shownId) ?? shops.find(({ is_active }) => is_active !== false) ?? shops[0]

/** Calls have a place only where some shop has telephony. */
export function useHasTelephony() {
  const { shops } = useShops()
  const has = shops?.some((shop) => shop.telephony_connected || shop.binotel_connected)
  return useLastKnown('telephony', has) === 'true'
}

/** Where this ФОП sells. */
export const channelsOfShop = (shop: ShopRecord): ConnectedKey[] => CONNECTED_KEYS.filter((key) => shop[`has_${key}`])
/** What the steps of a set-up call its marketplace. */
export const marketStep = (channels: readonly ConnectedKey[]): string =>
  channels.length === 0 || channels.includes('prom') || channels.includes('rozetka')
    ? 'Prom або Розетка'
    : channels.map(channelLabel).join(', ')
/** Where the account sells, in the order in which the settings offer the channels. */
export function useConnectedChannels(): ConnectedKey[] {
  const { shops = [] } = useShops()
  return CONNECTED_KEYS.filter((key) => shops.some((shop) => shop[`has_${key}`]))
}
