/*
 * Builds demo shops for the named accounts and puts them into the store. Each shop starts as a
 * blank from newShop, gets sealed demo secrets through withKeys, and then has its visible fields
 * laid over that. The seed's run picks the builder by account name, stores each shop and publishes
 * the key of its site if it has one. Shop ids start from 1 in each account, so every account needs
 * a store of its own.
 */
import { KEY_PREFIXES } from '@/core/outside'
import { publishCode } from '../core/publicCodes'
import type { Seed } from '../core/seed'
import { newShop, type ShopFacts, type ShopSecret, secretOf, withSecrets } from './shopFacts'

/**
 * The token alone makes has_prom true; has_prom_credentials also needs the password and a
 * prom_login, which the shop has to set itself.
 */
const PROM: ShopSecret[] = ['prom_api_token', 'prom_password']
const ROZETKA: ShopSecret[] = ['rozetka_api_token', 'rozetka_password']
const NOVA_POSHTA: ShopSecret[] = ['np_api_key']

/** Demo keys only have to be there: nobody outside is ever asked with them. */
const withKeys = (shop: ShopFacts, names: ShopSecret[]) =>
  withSecrets(shop, Object.fromEntries(names.map((name) => [name, `demo-${name}-0123456789abcdef`])))

/**
 * The branch id is what makes has_meest_sender true. The password that goes with this login is
 * kept apart, among the secrets.
 */
const SENDER = {
  login: 'kovalchuk-api',
  contract_id: '',
  sender_name: 'Ковальчук Олена Вікторівна',
  sender_phone: '+380671234567',
  sender_branch_id: 'meest-1-26',
  sender_branch_label: 'Київ, відділення №26, просп. Перемоги, 67',
}

/**
 * Three cases: a shop with nearly everything connected, one whose NovaPay keys are 34 days old,
 * and a second cabinet. That last one has only a Prom token and points to shop 1, from which
 * inForce gives it requisites, register and delivery keys.
 */
function ownerShops(ago: (days: number) => string): ShopFacts[] {
  // These texts go straight to withSecrets and not through checkSecret, which would refuse some of
  // them: a Telegram bot token must begin with digits, not with "demo-".
  const main = withKeys(newShop(1, 'ФОП Ковальчук О. В.'), [
    ...PROM,
    ...ROZETKA,
    ...NOVA_POSHTA,
    'epicentr_api_token',
    'kasta_api_token',
    'woo_consumer_key',
    'woo_consumer_secret',
    'magento_api_user',
    'magento_api_key',
    'horoshop_password',
    'api_key',
    'rz_delivery_api_token',
    'ukrposhta_bearer',
    'ukrposhta_bearer_status',
    'ukrposhta_counterparty',
    'meest_password',
    'mono_token',
    'novapay_refresh_token',
    'novapay_certificate',
    'mono_acquire_token',
    'liqpay_private_key',
    'vchasno_edo_token',
    'vchasno_token',
    'telegram_bot_token',
    'viber_bot_token',
    'viber_number_key',
    'whatsapp_key',
    'tiktok_key',
    'binotel_key',
    'binotel_secret',
    'sms_api_token',
  ])
  // It has a mono_token but no card payment key, so acquirerOf finds no provider for it.
  const second = withKeys(newShop(2, 'ФОП Гнатюк А. М.'), [
    ...PROM,
    ...NOVA_POSHTA,
    'mono_token',
    'novapay_refresh_token',
    'novapay_certificate',
    'kasta_api_token',
  ])
  // Flags such as has_olx, has_ig and has_np_sender are stored, so they are set by hand here;
  // has_prom and its like are worked out from the secrets by shopRecord. The first shop holds both
  // Monobank and LiqPay card keys, and acquire_provider settles which one is used.
  return [
    {
      ...main,
      legal_name: 'ФОП Ковальчук Олена Вікторівна',
      edrpou: '3184710381',
      iban: 'UA213223130000026007233566001',
      legal_address: '03150, м. Київ, вул. Антоновича, 47, кв. 12',
      phone: '+380671234567',
      prom_login: 'olena@kovalchuk.shop',
      rozetka_login: 'olena@kovalchuk.shop',
      woo_store_url: 'https://kovalchuk.shop',
      magento_url: 'https://opt.kovalchuk.shop',
      horoshop_domain: 'dim.kovalchuk.shop',
      horoshop_login: 'kordyx',
      horoshop_warehouse: 'office',
      liqpay_public: 'i52709418336',
      acquire_provider: 'monobank',
      fiscal_provider: 'vchasno',
      vchasno_rro_fn: '4000512847',
      vchasno_taxgrp: '2',
      cod_novapay_tariff: 'universal',
      cod_novapay_bank: 'novapay',
      prom_payout: 'account',
      has_manual: true,
      has_np_sender: true,
      has_olx: true,
      has_ig: true,
      ig_status: 'connected',
      ig_username: 'kovalchuk.dim',
      ig_comments_ok: true,
      telegram_bot_username: 'kovalchuk_shop_bot',
      telegram_greeting: 'Вітаємо! Напишіть, що вас цікавить — відповімо за кілька хвилин.',
      viber_bot_name: 'Дім Ковальчук',
      viber_bot_uri: 'kovalchukdim',
      sms_provider: 'turbosms',
      sms_sender_name: 'KOVALCHUK',
      sms_auto_ttn: true,
      details: {
        novapay: { login: 'kovalchuk', saved_at: ago(11) },
        meest: SENDER,
        ukrposhta_sender: {
          last_name: 'Ковальчук',
          first_name: 'Олена',
          middle_name: 'Вікторівна',
          tin: '3184710381',
          phone: '0671234567',
          postcode: '03150',
          region: 'Київська',
          district: '',
          city: 'Київ',
          street: 'Антоновича',
          house: '47',
          apartment: '12',
        },
      },
    },
    {
      ...second,
      legal_name: 'ФОП Гнатюк Андрій Миколайович',
      edrpou: '2907518646',
      iban: ibanOf('322001', '26001840275519'),
      phone: '+380509876543',
      prom_login: 'andrii@hnatiuk.shop',
      has_np_sender: true,
      // These keys have run out.
      details: { novapay: { login: 'andrii', saved_at: ago(34) } },
    },
    { ...withKeys(newShop(3, 'Дім Ковальчук · Prom 2'), ['prom_api_token']), fop_parent_id: 1 },
  ]
}

/** A valid IBAN of a bank (its 6 digits) and an account. */
function ibanOf(bank: string, account: string) {
  // Six bank digits and an account padded to 19 make 25, or 29 characters with "UA" and the check
  // digits. The remainder is taken digit by digit because the whole number is too long for exact
  // arithmetic in a Number.
  const body = bank + account.padStart(19, '0')
  // "UA00" as digits, by the standard's own way of reckoning.
  const rest = [...`${body}301000`].reduce((sum, digit) => (sum * 10 + Number(digit)) % 97, 0)
  // For bank 322001 and account 26001840275519 the remainder is 69, so the check digits are 98 −
  // 69 = 29 and the IBAN starts with UA29. Remainders of 89 and above leave one digit, hence the
  // padding.
  return `UA${String(98 - rest).padStart(2, '0')}${body}`
}

/** One small shop, for the accounts that are there for something else. */
function smallShop(name: string, login: string): ShopFacts {
  return {
    ...withKeys(newShop(1, name), [...PROM, ...NOVA_POSHTA]),
    prom_login: login,
    has_np_sender: true,
  }
}

export const shopSeed: Seed = {
  name: 'shops',
  version: 5,
  accounts: ['owner', 'demo', 'operator', 'twofactor', 'blocked', 'mode'],
  run: ({ name, store, ago }) => {
    // Functions, not ready lists, so that only the shops of the account being seeded are built and
    // sealed.
    const shops = {
      owner: () => ownerShops(ago),
      demo: () => [
        {
          ...withKeys(newShop(1, 'Демо-магазин'), [...PROM, ...ROZETKA, ...NOVA_POSHTA]),
          prom_login: 'demo@kordyx.test',
          rozetka_login: 'demo@kordyx.test',
          legal_name: 'ФОП Демченко Марія Ігорівна',
          edrpou: '3012456780',
          iban: ibanOf('305299', '26007345901288'),
          has_np_sender: true,
        },
      ],
      // Takes cards, and has no requisites yet.
      operator: () => [withKeys(smallShop('Перевірка Kordyx', 'operator@demo.test'), ['mono_acquire_token'])],
      twofactor: () => [smallShop('ФОП Мельник С. О.', 'sofia@melnyk.shop')],
      blocked: () => [smallShop('ФОП Шевчук П. І.', 'pavlo@shevchuk.shop')],
      mode: () => [smallShop('ФОП Лисенко К. Р.', 'kateryna@lysenko.shop')],
    }
    // An account name without a builder here yields no shops instead of an error.
    for (const shop of shops[name as keyof typeof shops]?.() ?? []) {
      store.shop.put(shop)
      // Among these shops only the owner's first one has an api_key; the stored value is sealed,
      // so it is opened before it is published.
      const siteKey = secretOf(shop, 'api_key')
      if (siteKey) publishCode(store, 'site', shop.id, siteKey)
    }
  },
}

/** For the README and the tests: keys that each service takes. */
export const WORKING_KEYS = {
  prom_api_token: '5f8e2c9b7a1d4036be5c71f9a8d2e604',
  rozetka_api_token: `${KEY_PREFIXES.rozetka}7c4a1e90b2d85f3660ae`,
  epicentr_api_token: `${KEY_PREFIXES.epicentr}91d0c7aa34`,
  kasta_api_token: 'hub-2f71c0a9d35e',
} as const
