import { NOVAPAY_KEY_DAYS, openBankAccount } from './bankFacts'
import { textOf } from './body'
import { DAY } from './days'
import { refuse, route } from './route'
import { randomCode } from './secrets'
import { askedShop, inForce, type ShopFacts, type ShopSecret, secretOf, shopRecord, withSecrets } from './shopFacts'
import { askedSlowly, checkSecret, checkSite, refusalOf } from './shopsChecks'
import { setSiteKey } from './shopsExternal'
import { startFirstSync } from './shopsSync'

declare module './facts' {
  interface Facts {
    /** One record for the account. */
    profitMode: { id: 'current'; simple: boolean }
  }
  interface CommonFacts {
    payLink: PayLinkFacts
  }
}

/** A public payment page, by the code in its address. The permanent one of a shop is of the kind "template". */
export interface PayLinkFacts {
  id: string
  account: number | null
  kind: 'payment' | 'template'
  shop_id: number | null
  receiver_name: string
  receiver_iban: string
  receiver_code: string
  amount: string
  purpose: string
  order_id: number | string | null
  order_marketplace: string | null
  created_at: string
}

const SETTINGS = { right: 'settings' } as const

const needed = (value: unknown, missing: string) => textOf(value) || refuse(400, missing)

/** Ends a connection that is the shop's own. What a second cabinet takes from its ФОП is ended there. */
export function without(shop: ShopFacts, secrets: ShopSecret[]): ShopFacts {
  if (shop.fop_parent_id !== null && !secrets.some((name) => shop.secrets[name]))
    refuse(409, 'Це підключення основного ФОПа — відʼєднайте його там')
  return withSecrets(shop, Object.fromEntries(secrets.map((name) => [name, null])))
}
/** An address that does so; `cleared` goes with the secrets. */
const ending = (address: string, secrets: ShopSecret[], cleared: Partial<ShopFacts> = {}) =>
  route(
    address,
    (call) => {
      call.store.shop.put({ ...without(askedShop(call), secrets), ...cleared })
    },
    SETTINGS,
  )

const sites = [
  route<{ store_url?: string; consumer_key?: string; consumer_secret?: string }>(
    'POST /api/shops/:id/woocommerce',
    (call) => {
      const { store, body, now } = call
      const before = askedShop(call)
      const woo_store_url = needed(body.store_url, 'Вкажіть адресу сайту')
      const woo_consumer_key = textOf(body.consumer_key)
      const woo_consumer_secret = textOf(body.consumer_secret)
      checkSite(woo_store_url)
      checkSecret('woo_consumer_key', woo_consumer_key)
      checkSecret('woo_consumer_secret', woo_consumer_secret)
      const shop = store.shop.put({ ...withSecrets(before, { woo_consumer_key, woo_consumer_secret }), woo_store_url })
      startFirstSync(store, before, shop, now)
      return askedSlowly(body, { ok: true })
    },
    SETTINGS,
  ),
  ending('DELETE /api/shops/:id/woocommerce', ['woo_consumer_key', 'woo_consumer_secret'], { woo_store_url: null }),

  route<{ url?: string; api_user?: string; api_key?: string }>(
    'POST /api/shops/:id/magento',
    (call) => {
      const { store, body, now } = call
      const before = askedShop(call)
      const magento_url = needed(body.url, 'Вкажіть адресу сайту')
      const magento_api_user = needed(body.api_user, 'Вкажіть імʼя користувача')
      const magento_api_key = textOf(body.api_key)
      checkSite(magento_url)
      checkSecret('magento_api_key', magento_api_key)
      const shop = store.shop.put({ ...withSecrets(before, { magento_api_user, magento_api_key }), magento_url })
      startFirstSync(store, before, shop, now)
      return askedSlowly(body, { ok: true })
    },
    SETTINGS,
  ),
  ending('DELETE /api/shops/:id/magento', ['magento_api_user', 'magento_api_key'], { magento_url: null }),

  route<HoroshopBody>(
    'POST /api/shops/:id/horoshop/check',
    (call) => {
      const { domain } = horoshopOf(askedShop(call), call.body)
      return askedSlowly(call.body, { ok: true, message: `Доступ є: ${domain}, 1 склад` })
    },
    SETTINGS,
  ),
  route<HoroshopBody>(
    'POST /api/shops/:id/horoshop',
    (call) => {
      const { store, body, now } = call
      const before = askedShop(call)
      const { domain, login, password } = horoshopOf(before, body)
      const shop = store.shop.put({
        ...withSecrets(before, { horoshop_password: password }),
        horoshop_domain: domain,
        horoshop_login: login,
        horoshop_warehouse: textOf(body.warehouse) || null,
      })
      startFirstSync(store, before, shop, now)
      return askedSlowly(body, { ok: true })
    },
    SETTINGS,
  ),
  ending('DELETE /api/shops/:id/horoshop', ['horoshop_password'], {
    horoshop_domain: null,
    horoshop_login: null,
    horoshop_warehouse: null,
  }),

  route(
    'POST /api/shops/:id/api-key',
    (call) => {
      const api_key = `kx_${randomCode(24)}`
      const shop = call.store.shop.put(withSecrets(askedShop(call), { api_key }))
      setSiteKey(call.common, call.session.account, shop.id, api_key)
      return { api_key }
    },
    SETTINGS,
  ),
  route(
    'DELETE /api/shops/:id/api-key',
    (call) => {
      const shop = call.store.shop.put(without(askedShop(call), ['api_key']))
      setSiteKey(call.common, call.session.account, shop.id, null)
    },
    SETTINGS,
  ),
]

interface HoroshopBody {
  domain?: string
  login?: string
  password?: string | null
  warehouse?: string | null
}
function horoshopOf(shop: ShopFacts, body: HoroshopBody) {
  const domain = needed(body.domain, 'Вкажіть домен сайту')
  const login = needed(body.login, 'Вкажіть логін адміністратора')
  const password = body.password || secretOf(shop, 'horoshop_password') || refuse(400, 'Вкажіть пароль адміністратора')
  checkSite(domain)
  checkSecret('horoshop_password', password)
  return { domain: domain.replace(/^https?:\/\//i, '').replace(/\/.*$/, ''), login, password }
}

const marketplaces = [
  route<{ login?: string | null; password?: string | null }>(
    'POST /api/shops/:id/verify-rozetka',
    (call) => {
      const shop = askedShop(call)
      const login = textOf(call.body.login) || shop.rozetka_login
      const password = call.body.password || secretOf(shop, 'rozetka_password')
      if (!login || !password) return { ok: false, message: 'Введіть логін і пароль кабінету Розетки' }
      const refusal = refusalOf('rozetka_password', password) ?? refusalOf('rozetka_password', login)
      return askedSlowly(
        call.body,
        refusal ? { ok: false, message: refusal } : { ok: true, message: `Логін працює: ${login}` },
      )
    },
    SETTINGS,
  ),
  /** Kasta's products come anew; they are here already, so there is nothing to wait for. */
  route(
    'POST /api/sync/kasta/products',
    ({ store }) => {
      if (!store.shop.all().some((shop) => shop.secrets.kasta_api_token)) refuse(400, 'Kasta ще не підключено')
    },
    SETTINGS,
  ),
]

const acquiring = [
  route<{ token?: string | null; save?: boolean }>(
    'POST /api/shops/:id/mono-acquire/verify',
    (call) => {
      const { store, body } = call
      const shop = askedShop(call)
      const typedToken = textOf(body.token)
      const token = typedToken || secretOf(shop, 'mono_acquire_token') || refuse(400, 'Вставте токен')
      checkSecret('mono_acquire_token', token)
      const saved = Boolean(typedToken && body.save)
      if (saved) store.shop.put(withSecrets(shop, { mono_acquire_token: token }))
      const isTest = /test/i.test(token)
      return askedSlowly(body, {
        merchant_name: isTest ? 'Test Caption' : (inForce(store, shop).legal_name ?? shop.name),
        edrpou: isTest ? null : inForce(store, shop).edrpou,
        saved,
      })
    },
    SETTINGS,
  ),
  route<{ shop_id?: number; provider?: string; liqpay_public_key?: string; liqpay_private_key?: string }>(
    'POST /api/manual/payments',
    (call) => {
      const { store, body } = call
      const shop = askedShop(call, body.shop_id)
      if (body.provider !== 'monobank' && body.provider !== 'liqpay') return refuse(400, 'Оберіть провайдера')
      const liqpay_private_key = textOf(body.liqpay_private_key)
      const liqpay_public = textOf(body.liqpay_public_key) || shop.liqpay_public
      if (liqpay_private_key) {
        if (!liqpay_public) refuse(400, 'Вкажіть Public key LiqPay')
        checkSecret('liqpay_private_key', liqpay_private_key)
      }
      store.shop.put({
        ...(liqpay_private_key ? withSecrets(shop, { liqpay_private_key }) : shop),
        liqpay_public,
        acquire_provider: body.provider,
      })
      return askedSlowly(body, { ok: true })
    },
    SETTINGS,
  ),
]

const banks = [
  route('GET /api/shops/:id/novapay/status', (call) => {
    const shop = askedShop(call)
    const from = shop.details.novapay?.saved_at
    const days = from ? Math.floor((call.now.getTime() - Date.parse(from)) / DAY) : 0
    return {
      connected: Boolean(shop.secrets.novapay_refresh_token),
      days_left: from ? Math.max(0, NOVAPAY_KEY_DAYS - days) : null,
    }
  }),
  route<{ login?: string; refresh_token?: string; certificate?: string }>(
    'POST /api/shops/:id/novapay/setup',
    (call) => {
      const { store, body, now } = call
      const shop = askedShop(call)
      const login = needed(body.login, 'Вкажіть логін кабінету NovaPay')
      const novapay_refresh_token = textOf(body.refresh_token)
      const novapay_certificate = textOf(body.certificate)
      checkSecret('novapay_refresh_token', novapay_refresh_token)
      checkSecret('novapay_certificate', novapay_certificate)
      store.shop.put({
        ...withSecrets(shop, { novapay_refresh_token, novapay_certificate }),
        details: { ...shop.details, novapay: { login, saved_at: now.toISOString() } },
      })
      openBankAccount(store, shop, 'novapay', now)
      return askedSlowly(body, { ok: true })
    },
    SETTINGS,
  ),
  route(
    'DELETE /api/shops/:id/novapay',
    (call) => {
      const shop = without(askedShop(call), ['novapay_refresh_token', 'novapay_certificate'])
      call.store.shop.put({ ...shop, details: { ...shop.details, novapay: undefined } })
    },
    SETTINGS,
  ),
  route<{ token?: string }>(
    'POST /api/shops/:id/mono/setup',
    (call) => {
      const { store, body, now } = call
      const mono_token = textOf(body.token)
      checkSecret('mono_token', mono_token)
      const shop = store.shop.put(withSecrets(askedShop(call), { mono_token }))
      openBankAccount(store, shop, 'mono', now)
      return askedSlowly(body, { ok: true })
    },
    SETTINGS,
  ),
  ending('DELETE /api/shops/:id/mono', ['mono_token']),
]

const TAX_GROUPS = ['1', '2', '3', '4', '5', '7', '9']
const register = [
  route<{ token?: string; taxgrp?: string }>(
    'POST /api/shops/:id/vchasno/setup',
    (call) => {
      const { store, body } = call
      const vchasno_token = textOf(body.token)
      checkSecret('vchasno_token', vchasno_token)
      if (!TAX_GROUPS.includes(String(body.taxgrp))) refuse(400, 'Оберіть податкову групу')
      const shop = withSecrets(askedShop(call), {
        vchasno_token,
        checkbox_license_key: null,
        checkbox_pin_code: null,
      })
      store.shop.put({
        ...shop,
        fiscal_provider: 'vchasno',
        vchasno_taxgrp: String(body.taxgrp),
        vchasno_rro_fn: registerNumberOf(vchasno_token),
      })
      return askedSlowly(body, { ok: true })
    },
    SETTINGS,
  ),
  route<{ license_key?: string; pin_code?: string }>(
    'POST /api/shops/:id/checkbox/setup',
    (call) => {
      const { store, body } = call
      const checkbox_license_key = textOf(body.license_key)
      const checkbox_pin_code = textOf(body.pin_code)
      checkSecret('checkbox_license_key', checkbox_license_key)
      checkSecret('checkbox_pin_code', checkbox_pin_code)
      const shop = withSecrets(askedShop(call), { checkbox_license_key, checkbox_pin_code, vchasno_token: null })
      store.shop.put({ ...shop, fiscal_provider: 'checkbox', vchasno_rro_fn: null })
      return askedSlowly(body, { ok: true })
    },
    SETTINGS,
  ),
  ending('DELETE /api/shops/:id/checkbox', ['vchasno_token', 'checkbox_license_key', 'checkbox_pin_code'], {
    fiscal_provider: null,
    vchasno_rro_fn: null,
  }),
  route<{ enabled?: boolean }>(
    'PATCH /api/shops/:id/automation/prom-pay-receipt',
    (call) => {
      call.store.shop.put({ ...askedShop(call), prom_pay_receipt_by_prom: call.body.enabled === true })
    },
    SETTINGS,
  ),
]
/** The same token always belongs to the same register. */
function registerNumberOf(token: string) {
  let sum = 0
  for (const letter of token) sum = (sum * 31 + letter.charCodeAt(0)) % 1_000_000
  return `4000${String(sum).padStart(6, '0')}`
}

const ONE_OF = {
  cod_novapay_tariff: ['universal', 'standard'],
  cod_novapay_bank: ['novapay', 'other'],
  prom_payout: ['card', 'account'],
}
type FeeSettings = Record<keyof typeof ONE_OF, string | null>

const money = [
  route('GET /api/finance/profit-mode', ({ store }) => ({ simple: store.profitMode.get('current')?.simple ?? false })),
  route<{ simple?: boolean }>(
    'POST /api/finance/profit-mode',
    ({ store, body }) => {
      const { simple } = store.profitMode.put({ id: 'current', simple: body.simple === true })
      return { simple }
    },
    SETTINGS,
  ),
  route<FeeSettings>(
    'POST /api/shops/:id/fee-settings',
    (call) => {
      const next = { ...askedShop(call) }
      for (const [field, values] of Object.entries(ONE_OF) as [keyof FeeSettings, string[]][]) {
        const value = call.body[field] ?? null
        if (value !== null && !values.includes(value)) refuse(400, 'Невідомий тариф')
        next[field] = value
      }
      call.store.shop.put(next)
    },
    SETTINGS,
  ),
  route('POST /api/shops/:id/pay-template', (call) => {
    const { store, common, session, now, origin } = call
    const shop = inForce(store, askedShop(call))
    const { legal_name, iban, edrpou } = shop
    if (!shopRecord(shop).has_requisites || !legal_name || !iban || !edrpou)
      return refuse(400, 'Спершу заповніть реквізити ФОПа')
    const known = common.payLink
      .all()
      .find((link) => link.kind === 'template' && link.account === session.account && link.shop_id === shop.id)
    const link = common.payLink.put({
      id: known?.id ?? randomCode(9).replace(/[-_]/g, 'k'),
      account: session.account,
      kind: 'template',
      shop_id: shop.id,
      receiver_name: legal_name.slice(0, 140),
      receiver_iban: iban,
      receiver_code: edrpou.replace(/\D/g, ''),
      amount: '',
      purpose: '',
      order_id: null,
      order_marketplace: null,
      created_at: known?.created_at ?? now.toISOString(),
    })
    return { url: `${origin}/pay/${link.id}` }
  }),
]

export default [...marketplaces, ...sites, ...acquiring, ...banks, ...register, ...money]
