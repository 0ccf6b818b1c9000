import { ApiError } from '@/core/api/failures'
import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { ofShop, readOnce, sendJson } from '@/core/api/requests'
import type { ShopCredentials, ShopRecord } from '@/core/shop'

// Shops ------------------------------------------------------------------------------------------------------------

/** What is absent or null stays as it is, "" erases. */
export type ShopFields = Partial<ShopCredentials> &
  Partial<Pick<ShopRecord, 'name' | 'legal_name' | 'edrpou' | 'iban' | 'legal_address' | 'vat_payer'>> & {
    vchasno_edo_token?: string
  }

const refreshShops = () => refreshKeys('/api/shops')
const shopPath = (id: number, rest = '') => `/api/shops/${id}${rest}`

/** Every write below ends with the fresh list of shops on its way: one whose answer was lost may have been done. */
async function writeShop<T = unknown>(...request: Parameters<typeof sendJson>) {
  try {
    return await sendJson<T>(...request)
  } finally {
    void refreshShops()
  }
}

export const readShops = async () => (await readOnce<{ shops?: ShopRecord[] }>('/api/shops')).shops ?? []

export const createShop = (fields: ShopFields & { same_fop_as?: number }) =>
  writeShop<{ shop?: ShopRecord }>('POST', '/api/shops', fields)
export const saveShopFields = (id: number, fields: ShopFields) => writeShop('PATCH', shopPath(id), fields)

export async function deleteShop(id: number) {
  try {
    await sendJson('DELETE', shopPath(id))
  } finally {
    // Its orders, products and figures went with it, also where the answer was lost.
    void refreshKeys('/api/')
  }
}

// Marketplaces -----------------------------------------------------------------------------------------------------

interface CheckAnswer {
  ok?: boolean
  message?: string
}
/** Asks whether a key or a login works: the answer says so itself, whatever its status. */
export const sendCheck = (address: string, access: object) =>
  sendJson<CheckAnswer>('POST', address, access).catch((problem): CheckAnswer => {
    if (problem instanceof ApiError && problem.body) return problem.body
    throw problem
  })
export const checkRozetkaLogin = (id: number, login: string | null, password: string | null) =>
  sendCheck(shopPath(id, '/verify-rozetka'), { login, password })
export const importKastaProducts = () => sendJson('POST', '/api/sync/kasta/products')

// Sites ------------------------------------------------------------------------------------------------------------

export const connectWooCommerce = (
  id: number,
  site: { store_url: string; consumer_key: string; consumer_secret: string },
) => writeShop('POST', shopPath(id, '/woocommerce'), site)
export const disconnectWooCommerce = (id: number) => writeShop('DELETE', shopPath(id, '/woocommerce'))

export const connectMagento = (id: number, site: { url: string; api_user: string; api_key: string }) =>
  writeShop('POST', shopPath(id, '/magento'), site)
export const disconnectMagento = (id: number) => writeShop('DELETE', shopPath(id, '/magento'))

export interface HoroshopAccess {
  domain: string
  login: string
  /** null keeps the stored one. */
  password: string | null
  /** null: no stock is sent to the site. */
  warehouse: string | null
}
export const checkHoroshop = (id: number, access: HoroshopAccess) =>
  sendJson<{ message?: string }>('POST', shopPath(id, '/horoshop/check'), access)
export const connectHoroshop = (id: number, access: HoroshopAccess) =>
  writeShop('POST', shopPath(id, '/horoshop'), access)
export const disconnectHoroshop = (id: number) => writeShop('DELETE', shopPath(id, '/horoshop'))

export const issueSiteKey = (id: number) => writeShop<{ api_key?: string }>('POST', shopPath(id, '/api-key'))
export const removeSiteKey = (id: number) => writeShop('DELETE', shopPath(id, '/api-key'))

// Acquiring --------------------------------------------------------------------------------------------------------

export interface MerchantRecord {
  merchant_name?: string | null
  edrpou?: string | null
  saved?: boolean
}
/** A token of null checks the stored one. */
export const verifyMonoAcquiring = (id: number, token: string | null) =>
  writeShop<MerchantRecord>('POST', shopPath(id, '/mono-acquire/verify'), { token, save: true })
export const saveLiqPay = (settings: {
  shop_id: number
  provider: string
  liqpay_public_key?: string
  liqpay_private_key?: string
}) => writeShop('POST', '/api/manual/payments', settings)

// Banks ------------------------------------------------------------------------------------------------------------

export const useNovaPayStatus = (id: number) =>
  useRead<{ connected: boolean; days_left: number | null }>(shopPath(id, '/novapay/status'))
export const connectNovaPay = (id: number, keys: { login: string; refresh_token: string; certificate: string }) =>
  writeShop('POST', shopPath(id, '/novapay/setup'), keys)
export const disconnectNovaPay = (id: number) => writeShop('DELETE', shopPath(id, '/novapay'))
export const connectMonobank = (id: number, token: string) => writeShop('POST', shopPath(id, '/mono/setup'), { token })
export const disconnectMonobank = (id: number) => writeShop('DELETE', shopPath(id, '/mono'))

// Register, fees, payment page -------------------------------------------------------------------------------------

export const connectVchasno = (id: number, register: { token: string; taxgrp: string }) =>
  writeShop('POST', shopPath(id, '/vchasno/setup'), register)
export const connectCheckbox = (id: number, register: { license_key: string; pin_code: string }) =>
  writeShop('POST', shopPath(id, '/checkbox/setup'), register)
/** Whichever of the two it is. */
export const disconnectRegister = (id: number) => writeShop('DELETE', shopPath(id, '/checkbox'))
export const savePromReceipts = (id: number, enabled: boolean) =>
  writeShop('PATCH', shopPath(id, '/automation/prom-pay-receipt'), { enabled })

export type FeeSettings = Pick<ShopRecord, 'cod_novapay_tariff' | 'cod_novapay_bank' | 'prom_payout'>
export const saveFeeSettings = (id: number, settings: FeeSettings) =>
  writeShop('POST', shopPath(id, '/fee-settings'), settings)

const PROFIT_MODE = '/api/finance/profit-mode'
interface ProfitMode {
  simple: boolean
}
export const useProfitMode = () => useRead<ProfitMode>(PROFIT_MODE)
/** Shows at once wherever it is read; a refusal brings back the server's own. */
export async function saveProfitMode(simple: boolean) {
  void setRead<ProfitMode>(PROFIT_MODE, { simple })
  try {
    await setRead(PROFIT_MODE, await writeShop<ProfitMode>('POST', PROFIT_MODE, { simple }))
  } catch (problem) {
    void refreshKeys(PROFIT_MODE)
    throw problem
  }
}

/** The permanent payment page of this shop, whichever shop is chosen in the workspace. */
export const paymentPageOf = (id: number) =>
  sendJson<{ url?: string }>('POST', shopPath(id, '/pay-template'), undefined, { headers: ofShop(id) })

// Carriers ---------------------------------------------------------------------------------------------------------

export interface MeestSettingsRecord {
  connected: boolean
  login: string
  has_password: boolean
  has_token: boolean
  contract_id: string
  sender: { name: string; phone: string; branch_id: string; branch_label: string }
  /** A branch that the shop's own orders leave from. */
  suggested_branch_id?: string
}
export interface MeestBranchRecord {
  id: string
  label: string
  /** In kg. */
  max_weight?: number
}
export interface MeestChange {
  login?: string
  password?: string
  api_token?: string
  contract_id?: string
  sender_name?: string
  sender_phone?: string
  sender_branch_id?: string
  sender_branch_label?: string
}
export interface MeestCheck {
  message?: string
  allowed_cod?: boolean
  contract_error?: string | null
}

const MEEST_SETTINGS = '/api/meest/settings'
export const useMeestSettings = (shopId: number | null) =>
  useRead<MeestSettingsRecord>(shopId === null ? null : `${MEEST_SETTINGS}?shop_id=${shopId}`, {
    revalidateOnFocus: false,
  })
/** Done once the fresh settings are there. */
export async function saveMeest(shop_id: number, change: MeestChange | { disconnect: true }) {
  await writeShop('POST', MEEST_SETTINGS, { shop_id, ...change })
  await refreshKeys(MEEST_SETTINGS)
}
export const testMeest = (
  shop_id: number,
  access: { login: string | null; password: string | null; api_token: string | null },
) => sendJson<MeestCheck>('POST', '/api/meest/test', { shop_id, ...access })

const branches = (shopId: number, query: string, signal?: AbortSignal) =>
  readOnce<{ items?: MeestBranchRecord[] }>(`/api/meest/branches?shop_id=${shopId}&${query}`, { signal }).then(
    ({ items }) => items ?? [],
  )
export const findMeestBranches = (shopId: number, text: string, signal?: AbortSignal) =>
  branches(shopId, `q=${encodeURIComponent(text)}`, signal)
export const meestBranch = (shopId: number, id: string) =>
  branches(shopId, `branch_id=${encodeURIComponent(id)}`).then(([first]) => first)

/** The ФОП as Ukrposhta registers it, once. */
export interface UkrposhtaSenderRequest {
  shop_id: number
  last_name: string
  first_name: string
  middle_name: string
  tin: string
  phone: string
  postcode: string
  region: string
  district: string
  city: string
  street: string
  house: string
  apartment: string
}
export const registerUkrposhtaSender = (sender: UkrposhtaSenderRequest) =>
  writeShop('POST', '/api/ukrposhta/sender/setup', sender)
