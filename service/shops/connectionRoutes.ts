import { changeStorefront } from '../catalogue/storefrontFacts'
import { DAY } from '../core/days'
import { field, type Input } from '../core/fields'
import { PASSWORD } from '../core/password'
import { playedAnswer } from '../core/played'
import { publishCode, withdrawCodesTo } from '../core/publicCodes'
import { type RouteCall, refuse, route } from '../core/route'
import { randomCode } from '../core/secrets'
import { NOVAPAY_KEY_DAYS, openBankAccount } from './bankFacts'
import { followConnections } from './firstSync'
import { checkSecret, checkSite, KEY, refusalOf } from './keyChecks'
import { logPayee } from './payeeLog'
import {
  askedShop,
  FEES,
  inForce,
  meantShop,
  type ShopFacts,
  type ShopSecret,
  secretOf,
  withSecrets,
} from './shopFacts'

declare module '../core/facts' {
  interface Facts {
    /** One record for the account. */
    profitMode: { id: 'current'; simple: boolean }
  }
}

const ADDRESS = field.text(500).default('')
const LOGIN = field.text().default('')
const HOROSHOP = { domain: ADDRESS, login: LOGIN, password: PASSWORD, warehouse: field.text().default('') }

const needed = (text: string, missing: string) => text || refuse(400, missing)

/** Ends a connection that is the shop's own. What a second cabinet takes from its ФОП is ended there. */
export function without(shop: ShopFacts, secrets: ShopSecret[]): ShopFacts {
  if (shop.fop_parent_id !== null && !secrets.some((name) => shop.secrets[name]))
    refuse(409, 'Це підключення основного ФОПа — відʼєднайте його там')
  return withSecrets(shop, Object.fromEntries(secrets.map((name) => [name, null])))
}
/** An address that does so; `cleared` goes with the secrets. */
const ending = (address: string, secrets: ShopSecret[], cleared: Partial<ShopFacts> = {}) =>
  route(address, { right: 'settings' }, (call) => {
    const before = askedShop(call)
    const shop = call.store.shop.put({ ...without(before, secrets), ...cleared })
    followConnections(call.store, before, shop, call.now)
  })

const sites = [
  route(
    'POST /api/shops/:id/woocommerce',
    { right: 'settings', body: { store_url: ADDRESS, consumer_key: KEY, consumer_secret: KEY } },
    (call) => {
      const { store, body, now } = call
      const before = askedShop(call)
      const woo_store_url = needed(body.store_url, 'Вкажіть адресу сайту')
      const woo_consumer_key = body.consumer_key
      const woo_consumer_secret = body.consumer_secret
      checkSite(woo_store_url)
      checkSecret('woo_consumer_key', woo_consumer_key)
      checkSecret('woo_consumer_secret', woo_consumer_secret)
      const shop = store.shop.put({ ...withSecrets(before, { woo_consumer_key, woo_consumer_secret }), woo_store_url })
      followConnections(store, before, shop, now)
      return playedAnswer({ ok: true }, body)
    },
  ),
  ending('DELETE /api/shops/:id/woocommerce', ['woo_consumer_key', 'woo_consumer_secret'], { woo_store_url: null }),

  route(
    'POST /api/shops/:id/magento',
    { right: 'settings', body: { url: ADDRESS, api_user: LOGIN, api_key: KEY } },
    (call) => {
      const { store, body, now } = call
      const before = askedShop(call)
      const magento_url = needed(body.url, 'Вкажіть адресу сайту')
      const magento_api_user = needed(body.api_user, 'Вкажіть імʼя користувача')
      const magento_api_key = body.api_key
      checkSite(magento_url)
      checkSecret('magento_api_key', magento_api_key)
      const shop = store.shop.put({ ...withSecrets(before, { magento_api_user, magento_api_key }), magento_url })
      followConnections(store, before, shop, now)
      return playedAnswer({ ok: true }, body)
    },
  ),
  ending('DELETE /api/shops/:id/magento', ['magento_api_user', 'magento_api_key'], { magento_url: null }),

  route('POST /api/shops/:id/horoshop/check', { right: 'settings', body: HOROSHOP }, (call) => {
    const { domain } = horoshopOf(askedShop(call), call.body)
    return playedAnswer({ ok: true, message: `Доступ є: ${domain}, 1 склад` }, call.body)
  }),
  route('POST /api/shops/:id/horoshop', { right: 'settings', body: HOROSHOP }, (call) => {
    const { store, body, now } = call
    const before = askedShop(call)
    const { domain, login, password } = horoshopOf(before, body)
    const shop = store.shop.put({
      ...withSecrets(before, { horoshop_password: password }),
      horoshop_domain: domain,
      horoshop_login: login,
      horoshop_warehouse: body.warehouse || null,
    })
    followConnections(store, before, shop, now)
    return playedAnswer({ ok: true }, body)
  }),
  ending('DELETE /api/shops/:id/horoshop', ['horoshop_password'], {
    horoshop_domain: null,
    horoshop_login: null,
    horoshop_warehouse: null,
  }),

  route('POST /api/shops/:id/api-key', { right: 'settings' }, (call) => {
    const api_key = `kxk_${randomCode(24)}`
    const shop = call.store.shop.put(withSecrets(askedShop(call), { api_key }))
    withdrawCodesTo(call.store, 'site', shop.id)
    publishCode(call.store, 'site', shop.id, api_key)
    return { api_key }
  }),
  route('DELETE /api/shops/:id/api-key', { right: 'settings' }, (call) => {
    const shop = call.store.shop.put(without(askedShop(call), ['api_key']))
    withdrawCodesTo(call.store, 'site', shop.id)
  }),
]

function horoshopOf(shop: ShopFacts, body: Input<typeof HOROSHOP>) {
  const domain = needed(body.domain, 'Вкажіть домен сайту')
  const login = needed(body.login, 'Вкажіть логін адміністратора')
  const password = body.password || secretOf(shop, 'horoshop_password') || refuse(400, 'Вкажіть пароль адміністратора')
  checkSite(domain)
  checkSecret('horoshop_password', password)
  return { domain: domain.replace(/^https?:\/\//i, '').replace(/\/.*$/, ''), login, password }
}

const marketplaces = [
  route(
    'POST /api/shops/:id/verify-rozetka',
    { right: 'settings', body: { login: LOGIN, password: PASSWORD } },
    (call) => {
      const shop = askedShop(call)
      const login = call.body.login || shop.rozetka_login
      const password = call.body.password || secretOf(shop, 'rozetka_password')
      if (!login || !password) return { ok: false, message: 'Введіть логін і пароль кабінету Розетки' }
      const refusal = refusalOf('rozetka_password', password) ?? refusalOf('rozetka_password', login)
      return playedAnswer(
        refusal ? { ok: false, message: refusal } : { ok: true, message: `Логін працює: ${login}` },
        call.body,
      )
    },
  ),
  /** Kasta's products come anew; they are here already, so there is nothing to wait for. */
  route('POST /api/sync/kasta/products', { right: 'settings' }, ({ store }) => {
    if (!store.shop.all().some((shop) => shop.secrets.kasta_api_token)) refuse(400, 'Kasta ще не підключено')
  }),
]

const acquiring = [
  route(
    'POST /api/shops/:id/mono-acquire/verify',
    { right: 'settings', body: { token: KEY, save: field.flag().default(false) } },
    (call) => {
      const { store, body } = call
      const shop = askedShop(call)
      const typedToken = body.token
      const token = typedToken || secretOf(shop, 'mono_acquire_token') || refuse(400, 'Вставте токен')
      checkSecret('mono_acquire_token', token)
      const saved = Boolean(typedToken && body.save)
      if (saved) logPayee(store, shop, store.shop.put(withSecrets(shop, { mono_acquire_token: token })), call.at)
      const isTest = /test/i.test(token)
      return playedAnswer(
        {
          merchant_name: isTest ? 'Test Caption' : (inForce(store, shop).legal_name ?? shop.name),
          edrpou: isTest ? null : inForce(store, shop).edrpou,
          saved,
        },
        body,
      )
    },
  ),
  route(
    'POST /api/manual/payments',
    {
      right: 'settings',
      body: {
        shop_id: field.maybe(field.id()),
        provider: field.text(40).default(''),
        liqpay_public_key: field.text().default(''),
        liqpay_private_key: KEY,
        mono_acquire_token: KEY,
        wfp_account: field.text().optional(),
        wfp_secret: KEY,
      },
    },
    (call) => {
      const { store, body } = call
      const before = meantShop(call, body.shop_id)
      let shop = before
      if (!['', 'monobank', 'liqpay', 'wayforpay'].includes(body.provider)) refuse(400, 'Оберіть провайдера')
      const liqpay_public = body.liqpay_public_key || shop.liqpay_public
      const wfp_account = body.wfp_account ?? shop.details.wfp_account
      if (body.liqpay_private_key && !liqpay_public) refuse(400, 'Вкажіть Public key LiqPay')
      // A key whose field was left empty stays as it is stored.
      for (const name of ['liqpay_private_key', 'mono_acquire_token', 'wfp_secret'] as const) {
        if (!body[name]) continue
        checkSecret(name, body[name])
        shop = withSecrets(shop, { [name]: body[name] })
      }
      if (body.provider === 'wayforpay' && !(wfp_account && shop.secrets.wfp_secret))
        refuse(400, 'Вкажіть merchantAccount і merchantSecretKey')
      if (body.provider === 'liqpay' && !(liqpay_public && shop.secrets.liqpay_private_key))
        refuse(400, 'Вкажіть Public key і Private key LiqPay')
      // The shop editor saves Monobank's token in a card of its own; the storefront's form has the field at hand.
      if (body.provider === 'monobank' && !body.shop_id && !shop.secrets.mono_acquire_token)
        refuse(400, 'Вкажіть токен Monobank')
      const details = { ...shop.details, wfp_account }
      // The storefront's own form names no shop: without cards there, orders are still paid by the ФОП's provider.
      const isOfStorefront = !body.shop_id
      if (isOfStorefront) changeStorefront(store, shop.id, { takes_no_cards: !body.provider })
      const acquire_provider = body.provider || (isOfStorefront ? shop.acquire_provider : null)
      const saved = store.shop.put({ ...shop, liqpay_public, details, acquire_provider })
      logPayee(store, before, saved, call.at)
      return playedAnswer({ ok: true }, body)
    },
  ),
]

const banks = [
  route('GET /api/shops/:id/novapay/status', { right: 'member' }, (call) => {
    const shop = askedShop(call)
    const from = shop.details.novapay?.saved_at
    const days = from ? Math.floor((call.now.getTime() - Date.parse(from)) / DAY) : 0
    return {
      connected: Boolean(shop.secrets.novapay_refresh_token),
      days_left: from ? Math.max(0, NOVAPAY_KEY_DAYS - days) : null,
    }
  }),
  route(
    'POST /api/shops/:id/novapay/setup',
    { right: 'settings', body: { login: LOGIN, refresh_token: KEY, certificate: field.text(20_000).default('') } },
    (call) => {
      const { store, body, now } = call
      const shop = askedShop(call)
      const login = needed(body.login, 'Вкажіть логін кабінету NovaPay')
      const novapay_refresh_token = body.refresh_token
      const novapay_certificate = body.certificate
      checkSecret('novapay_refresh_token', novapay_refresh_token)
      checkSecret('novapay_certificate', novapay_certificate)
      store.shop.put({
        ...withSecrets(shop, { novapay_refresh_token, novapay_certificate }),
        details: { ...shop.details, novapay: { login, saved_at: now.toISOString() } },
      })
      openBankAccount(store, shop, 'novapay', now)
      return playedAnswer({ ok: true }, body)
    },
  ),
  route('DELETE /api/shops/:id/novapay', { right: 'settings' }, (call) => {
    const shop = without(askedShop(call), ['novapay_refresh_token', 'novapay_certificate'])
    call.store.shop.put({ ...shop, details: { ...shop.details, novapay: undefined } })
  }),
  route('POST /api/shops/:id/mono/setup', { right: 'settings', body: { token: KEY } }, (call) => {
    const { store, body, now } = call
    const mono_token = body.token
    checkSecret('mono_token', mono_token)
    const shop = store.shop.put(withSecrets(askedShop(call), { mono_token }))
    openBankAccount(store, shop, 'mono', now)
    return playedAnswer({ ok: true }, body)
  }),
  ending('DELETE /api/shops/:id/mono', ['mono_token']),
]

/** The shop with the moment of its first register; '' for one that was here before it was noted. */
function sinceFirstRegister(call: RouteCall): ShopFacts {
  const shop = askedShop(call)
  const { fiscal_provider, details } = inForce(call.store, shop)
  const register_since = details.register_since ?? (fiscal_provider ? '' : call.at)
  return { ...shop, details: { ...shop.details, register_since } }
}
const TAX_GROUPS = ['1', '2', '3', '4', '5', '7', '9']
const register = [
  route(
    'POST /api/shops/:id/vchasno/setup',
    { right: 'settings', body: { token: KEY, taxgrp: field.text(10).default('') } },
    (call) => {
      const { store, body } = call
      const vchasno_token = body.token
      checkSecret('vchasno_token', vchasno_token)
      if (!TAX_GROUPS.includes(body.taxgrp)) refuse(400, 'Оберіть податкову групу')
      const shop = withSecrets(sinceFirstRegister(call), {
        vchasno_token,
        checkbox_license_key: null,
        checkbox_pin_code: null,
      })
      const vchasno_rro_fn = registerNumberOf(vchasno_token)
      const register = { fiscal_provider: 'vchasno', vchasno_taxgrp: body.taxgrp, vchasno_rro_fn } as const
      store.shop.put({ ...shop, ...register })
      return playedAnswer({ ok: true }, body)
    },
  ),
  route(
    'POST /api/shops/:id/checkbox/setup',
    { right: 'settings', body: { license_key: KEY, pin_code: KEY } },
    (call) => {
      const { store, body } = call
      const checkbox_license_key = body.license_key
      const checkbox_pin_code = body.pin_code
      checkSecret('checkbox_license_key', checkbox_license_key)
      checkSecret('checkbox_pin_code', checkbox_pin_code)
      const shop = withSecrets(sinceFirstRegister(call), {
        checkbox_license_key,
        checkbox_pin_code,
        vchasno_token: null,
      })
      store.shop.put({ ...shop, fiscal_provider: 'checkbox', vchasno_rro_fn: null })
      return playedAnswer({ ok: true }, body)
    },
  ),
  route('DELETE /api/shops/:id/checkbox', { right: 'settings' }, (call) => {
    const shop = without(sinceFirstRegister(call), ['vchasno_token', 'checkbox_license_key', 'checkbox_pin_code'])
    call.store.shop.put({ ...shop, fiscal_provider: null, vchasno_rro_fn: null })
  }),
  route(
    'PATCH /api/shops/:id/automation/prom-pay-receipt',
    { right: 'settings', body: { enabled: field.flag().default(false) } },
    (call) => {
      const { enabled } = call.body
      const shop = askedShop(call)
      if (enabled === shop.prom_pay_receipt_by_prom) return
      const prom_receipts_turned = [...(shop.details.prom_receipts_turned ?? []), call.at]
      const details = { ...shop.details, prom_receipts_turned }
      call.store.shop.put({ ...shop, prom_pay_receipt_by_prom: enabled, details })
    },
  ),
]
/** The same token always belongs to the same register. */
function registerNumberOf(token: string) {
  let sum = 0
  for (const letter of token) sum = (sum * 31 + letter.charCodeAt(0)) % 1_000_000
  return `4000${String(sum).padStart(6, '0')}`
}

const tariff = (...names: string[]) => field.maybe(field.oneOf(names, 'Невідомий тариф')).default(null)
const FEE_SETTINGS = {
  cod_novapay_tariff: tariff('universal', 'standard'),
  cod_novapay_bank: tariff('novapay', 'other'),
  prom_payout: tariff('card', 'account'),
}

const money = [
  route('GET /api/finance/profit-mode', { right: 'member' }, ({ store }) => ({
    simple: store.profitMode.get('current')?.simple ?? false,
  })),
  route(
    'POST /api/finance/profit-mode',
    { right: 'settings', body: { simple: field.flag().default(false) } },
    ({ store, body }) => {
      const { simple } = store.profitMode.put({ id: 'current', simple: body.simple })
      return { simple }
    },
  ),
  route('POST /api/shops/:id/fee-settings', { right: 'settings', body: FEE_SETTINGS }, ({ body, ...call }) => {
    const shop = askedShop(call)
    const main = call.store.shop.get(shop.fop_parent_id ?? 0)
    // They come together: in what a second cabinet has as its ФОП, it goes on following him.
    const own = FEES.map((name) => [name, body[name] === main?.[name] ? null : body[name]])
    call.store.shop.put({ ...shop, ...Object.fromEntries(own) })
  }),
]

export default [...marketplaces, ...sites, ...acquiring, ...banks, ...register, ...money]
