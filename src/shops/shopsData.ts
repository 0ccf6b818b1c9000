import { at } from '@/core/api/contract'
import { ApiError } from '@/core/api/failures'
import { thenRefreshed, turnedIn } from '@/core/api/freshReads'
import { refreshKeys, useRead } from '@/core/api/reads'
import { ofShop, readOnce, sendJson } from '@/core/api/requests'
import { recordAt, recordIn } from '@/core/api/sharedRecord'
import { formatSum, formatUah, pluralUk } from '@/core/format'
import type { ShopRecord } from '@/core/shop'
import { kyivToday } from '@/core/time'
import type {
  CheckAnswer,
  FeeSettings,
  HoroshopAccess,
  MeestAccess,
  MeestChange,
  MeestSettingsRecord,
  ShopFields,
  UkrposhtaSenderRequest,
} from './shopsContract'
import './shopsContract'
import '@/finance/financeContract'
import '@/orders/ordersContract'

// Shops ------------------------------------------------------------------------------------------------------------

/** The notices above the pages and the first steps on the overview tell what a shop still lacks. */
const MISSING = ['/api/me/setup-status', '/api/onboarding/state']
export const refreshMissing = () => refreshKeys(...MISSING)
/** The first shop decides how the stock is kept, which the account tells. */
export const refreshShops = () => refreshKeys('/api/shops', '/api/auth/me', ...MISSING)

/** Every write below ends with the fresh list of shops on its way: one whose answer was lost may have been done. */
const writeShop = <T>(write: Promise<T>) => write.finally(() => void refreshShops())

export const readShops = async () => (await readOnce('/api/shops')).shops
/** What `of` takes from the shop as it is now; nothing, when somebody has deleted it. */
export async function readShop<T>(id: number, of: (shop: ShopRecord) => T): Promise<T | undefined> {
  const shop = (await readShops()).find((one) => one.id === id)
  return shop && of(shop)
}

/**
 * What one card or form has of a shop, under a name of its own: "provider" is another thing in each of them.
 *
 *     shopPart('fees', shop.id, feesOf)
 */
export const shopPart = <T extends object>(name: string, id: number, partOf: (shop: ShopRecord) => T) => ({
  ...recordIn('/api/shops', id, ({ shops }) => shops, partOf, ...MISSING),
  key: `shop-${name}:${id}`,
})

/** After a new key: a second cabinet's own one ends the sender of its ФОП, which only the shop as it is now tells. */
export async function lacksNpSender({ id, has_np_sender }: ShopRecord): Promise<boolean> {
  if (!has_np_sender) return true
  return (await readShop(id, (now) => now.has_np_sender).catch(() => true)) === false
}

export const createShop = (fields: ShopFields & { same_fop_as?: number }) =>
  writeShop(sendJson('POST', '/api/shops', fields))
export const saveShopFields = (id: number, fields: ShopFields) =>
  writeShop(sendJson('PATCH', at('/api/shops/:id', { id }), fields))
/** A single choice, which the list of shops tells of. */
export const chooseInShop = <T>(id: number, chosen: Partial<ShopRecord>, write: Promise<T>) =>
  turnedIn(
    '/api/shops',
    ({ shops }) => ({ shops: shops.map((shop) => (shop.id === id ? { ...shop, ...chosen } : shop)) }),
    write,
    ...MISSING,
  )
export const saveVatPayer = (id: number, vat_payer: boolean) =>
  chooseInShop(id, { vat_payer }, sendJson('PATCH', at('/api/shops/:id', { id }), { vat_payer }))

/** Tells in its `total` how many there are, cancelled ones too. */
const ALL_ORDERS = at('/api/orders/list', { marketplace: 'all', days: 9999, period: 'all', page: 1, page_size: 1 })

/** What nobody can bring back once the shop is deleted; the figures that could be read. */
export async function lostWith(id: number): Promise<string[]> {
  // Last year's is still to be declared when a ФОП that closed with it is tidied away.
  const thisYear = Number(kyivToday().slice(0, 4))
  const taxOf = (year: number) => readOnce(at('/api/finance/single-tax', { year }))
  const [list, ...taxes] = await Promise.allSettled([
    readOnce(ALL_ORDERS, { headers: ofShop(id) }),
    taxOf(thisYear - 1),
    taxOf(thisYear),
  ])
  const orders = list.status === 'fulfilled' ? list.value.total : 0
  const incomes = taxes.flatMap((tax) => {
    const { year = 0, shops = [] } = tax.status === 'fulfilled' ? tax.value : {}
    const income = shops.find((shop) => shop.id === id)?.income ?? 0
    return income > 0 ? `${formatUah(income, { unit: 'грн', digits: 'exact' })} доходу ${year} року` : []
  })
  return [
    orders > 0 && `${formatSum(orders)} ${pluralUk(orders, 'замовлення', 'замовлення', 'замовлень')}`,
    incomes.length > 0 && `${incomes.join(' і ')} в «Єдиному податку»`,
  ].filter((one) => one !== false)
}

export async function deleteShop(id: number) {
  try {
    await sendJson('DELETE', at('/api/shops/:id', { id }))
  } finally {
    // Its orders, products and figures went with it, also where the answer was lost.
    void refreshKeys('/api/')
  }
}

// Marketplaces -----------------------------------------------------------------------------------------------------

/** Asks whether a key or a login works: the answer says so itself, whatever its status. */
export const checkAnswer = (asked: Promise<CheckAnswer>) =>
  asked.catch((problem): CheckAnswer => {
    if (problem instanceof ApiError && problem.body) return problem.body
    throw problem
  })
export const checkRozetkaLogin = (id: number, login: string | null, password: string | null) =>
  checkAnswer(sendJson('POST', at('/api/shops/:id/verify-rozetka', { id }), { login, password }))
/** The address names no ФОП: without its own header, those of the chosen one would come. */
export const importKastaProducts = (id: number) =>
  sendJson('POST', '/api/sync/kasta/products', undefined, { headers: ofShop(id) })

// Sites ------------------------------------------------------------------------------------------------------------

export const connectWooCommerce = (
  id: number,
  site: { store_url: string; consumer_key: string; consumer_secret: string },
) => writeShop(sendJson('POST', at('/api/shops/:id/woocommerce', { id }), site))
export const disconnectWooCommerce = (id: number) =>
  writeShop(sendJson('DELETE', at('/api/shops/:id/woocommerce', { id })))

export const connectMagento = (id: number, site: { url: string; api_user: string; api_key: string }) =>
  writeShop(sendJson('POST', at('/api/shops/:id/magento', { id }), site))
export const disconnectMagento = (id: number) => writeShop(sendJson('DELETE', at('/api/shops/:id/magento', { id })))

export const checkHoroshop = (id: number, access: HoroshopAccess) =>
  sendJson('POST', at('/api/shops/:id/horoshop/check', { id }), access)
export const connectHoroshop = (id: number, access: HoroshopAccess) =>
  writeShop(sendJson('POST', at('/api/shops/:id/horoshop', { id }), access))
export const disconnectHoroshop = (id: number) => writeShop(sendJson('DELETE', at('/api/shops/:id/horoshop', { id })))

export const issueSiteKey = (id: number) => writeShop(sendJson('POST', at('/api/shops/:id/api-key', { id })))
export const removeSiteKey = (id: number) => writeShop(sendJson('DELETE', at('/api/shops/:id/api-key', { id })))

/** How many orders a ФОП has had; not known while it is on its way. */
export const useOrderCount = (shopId: number | null) =>
  useRead(shopId === null ? null : ALL_ORDERS, { shopId: shopId ?? undefined }).data?.total

// Acquiring --------------------------------------------------------------------------------------------------------

/** A token of null checks the stored one. */
export const verifyMonoAcquiring = (id: number, token: string | null) =>
  writeShop(sendJson('POST', at('/api/shops/:id/mono-acquire/verify', { id }), { token, save: true }))
export const saveLiqPay = (settings: {
  shop_id: number
  provider: string
  liqpay_public_key?: string
  liqpay_private_key?: string
}) => writeShop(sendJson('POST', '/api/manual/payments', settings))

// Banks ------------------------------------------------------------------------------------------------------------

export const useNovaPayStatus = (id: number) => useRead(at('/api/shops/:id/novapay/status', { id }))
export const connectNovaPay = (id: number, keys: { login: string; refresh_token: string; certificate: string }) =>
  writeShop(sendJson('POST', at('/api/shops/:id/novapay/setup', { id }), keys))
export const disconnectNovaPay = (id: number) => writeShop(sendJson('DELETE', at('/api/shops/:id/novapay', { id })))
export const connectMonobank = (id: number, token: string) =>
  writeShop(sendJson('POST', at('/api/shops/:id/mono/setup', { id }), { token }))
export const disconnectMonobank = (id: number) => writeShop(sendJson('DELETE', at('/api/shops/:id/mono', { id })))

// Register, fees, payment page -------------------------------------------------------------------------------------

export const connectVchasno = (id: number, register: { token: string; taxgrp: string }) =>
  writeShop(sendJson('POST', at('/api/shops/:id/vchasno/setup', { id }), register))
export const connectCheckbox = (id: number, register: { license_key: string; pin_code: string }) =>
  writeShop(sendJson('POST', at('/api/shops/:id/checkbox/setup', { id }), register))
/** Whichever of the two it is. */
export const disconnectRegister = (id: number) => writeShop(sendJson('DELETE', at('/api/shops/:id/checkbox', { id })))
export const savePromReceipts = (id: number, enabled: boolean) =>
  chooseInShop(
    id,
    { prom_pay_receipt_by_prom: enabled },
    sendJson('PATCH', at('/api/shops/:id/automation/prom-pay-receipt', { id }), { enabled }),
  )

/** What deductions and profit are told by: the settings may be open over it. */
const WITH_PROFIT = ['kpi', 'sales', 'products/top', 'products/decision', 'cross-marketplace', 'finance/pnl', 'orders']
const writeProfitRule = <T>(write: Promise<T>) =>
  writeShop(write).finally(() => void refreshKeys(...WITH_PROFIT.map((feed) => `/api/${feed}`)))

export const saveFeeSettings = (id: number, settings: FeeSettings) =>
  writeProfitRule(sendJson('POST', at('/api/shops/:id/fee-settings', { id }), settings))

const PROFIT_MODE = '/api/finance/profit-mode'
export const useProfitMode = () => useRead(PROFIT_MODE)
export const saveProfitMode = (simple: boolean) =>
  turnedIn(PROFIT_MODE, (known) => ({ ...known, simple }), writeProfitRule(sendJson('POST', PROFIT_MODE, { simple })))

/** The permanent payment page of this shop, whichever shop is chosen in the workspace. */
export const paymentPageOf = (id: number) =>
  sendJson('POST', at('/api/shops/:id/pay-template', { id }), undefined, { headers: ofShop(id) })

// Carriers ---------------------------------------------------------------------------------------------------------

const MEEST_SETTINGS = '/api/meest/settings'
const meestOf = (shop_id: number) => at(MEEST_SETTINGS, { shop_id })
export const useMeestSettings = (shopId: number | null) =>
  useRead(shopId === null ? null : meestOf(shopId), {
    revalidateOnFocus: false,
  })
export const meestPart = <T extends object>(shopId: number, partOf: (settings: MeestSettingsRecord) => T) =>
  recordAt(meestOf(shopId), partOf, '/api/shops', ...MISSING)
export const saveMeest = (shop_id: number, change: MeestChange) =>
  sendJson('POST', MEEST_SETTINGS, { shop_id, ...change })
export const disconnectMeest = (shop_id: number) =>
  thenRefreshed(writeShop(sendJson('POST', MEEST_SETTINGS, { shop_id, disconnect: true })), MEEST_SETTINGS)
export const testMeest = (shop_id: number, access: MeestAccess) =>
  sendJson('POST', '/api/meest/test', { shop_id, ...access })

export const findMeestBranches = async (shop_id: number, q: string, signal?: AbortSignal) =>
  (await readOnce(at('/api/meest/branches', { shop_id, q }), { signal })).items
export const meestBranch = async (shop_id: number, branch_id: string) =>
  (await readOnce(at('/api/meest/branches', { shop_id, branch_id }))).items[0]

export const registerUkrposhtaSender = (sender: UkrposhtaSenderRequest) =>
  writeShop(sendJson('POST', '/api/ukrposhta/sender/setup', sender))
