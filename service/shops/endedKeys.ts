import { channelLabel, isMarketplace, MARKET_KEYS } from '@/core/vocab/channels'
import type { Store } from '../core/facts'
import { outsideForm } from '../core/outside'
import { refuse } from '../core/refusal'
import type { ShopFacts, ShopSecret } from './shopFacts'

declare module '../core/facts' {
  interface Facts {
    /** A key that its service takes no longer. A renewed one is sealed anew, and works. */
    endedKey: { id: string }
  }
}

export const isKeyEnded = (store: Store, shop: ShopFacts | undefined, name: ShopSecret): boolean =>
  store.endedKey.get(shop?.secrets[name] ?? '') !== undefined

const REGISTER_KEYS = ['vchasno_token', 'checkbox_license_key'] as const
/** `shop` as it is in force. */
export const isTaxOfficeOut = (store: Store, shop: ShopFacts | undefined) =>
  REGISTER_KEYS.some((name) => isKeyEnded(store, shop, name))

/** Why a marketplace takes nothing from this shop, though it is connected. */
export const endedKeyText = (store: Store, shopId: number, marketplace: string): string | null =>
  isMarketplace(marketplace) && isKeyEnded(store, store.shop.get(shopId), `${marketplace}_api_token`)
    ? `${channelLabel(marketplace)} більше не приймає ключ: оновіть його в «Налаштування → ФОПи»`
    : null

const SERVICES: readonly (readonly [secret: ShopSecret, service: string])[] = [
  ...MARKET_KEYS.map((market) => [`${market}_api_token`, channelLabel(market)] as const),
  ['mono_token', 'Monobank, виписка'],
  ['novapay_refresh_token', 'NovaPay, виписка'],
  ['vchasno_token', 'Податкова, чеки через Вчасно.Каса'],
  ['checkbox_license_key', 'Податкова, чеки через Checkbox'],
  ['np_api_key', 'Нова Пошта'],
  ['sms_api_token', 'SMS'],
]

const servicesOf = (store: Store) =>
  store.shop.all().flatMap(({ id, name, secrets }) =>
    SERVICES.flatMap(([secret, service]) => {
      const key = secrets[secret]
      return key ? { value: `${id} ${secret}`, key, label: `${service} · ${name}` } : []
    }),
  )

export const endedKeyForm = outsideForm({
  key: 'refusal',
  title: 'Сервіс перестає приймати ключ',
  button: 'Змінити',
  fields: {
    service: {
      label: 'Сервіс',
      options: (store) =>
        servicesOf(store).map(({ value, key, label }) => ({
          value,
          label: store.endedKey.get(key) ? `${label} — відмовляє` : label,
        })),
    },
    answer: {
      label: 'Що він відповідає',
      options: () => [
        { value: 'refuses', label: 'Відмовляє в усьому' },
        { value: 'works', label: 'Знову працює' },
      ],
    },
  },
  act: ({ store, values }) => {
    const { key, label } =
      servicesOf(store).find(({ value }) => value === values.service) ?? refuse(404, 'Такого підключення немає')
    if (values.answer === 'works') {
      store.endedKey.remove(key)
      return `${label}: знову працює.`
    }
    store.endedKey.put({ id: key })
    return `${label}: відмовляє, доки не оновлять ключ або він знову не запрацює.`
  },
})
