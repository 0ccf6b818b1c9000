import type { Right } from '@/core/access'
import { keysOf } from '@/core/collections'
import { pluralUk } from '@/core/format'
import { CARRIERS } from '@/core/vocab/carriers'
import { channelLabel, MARKET_KEYS } from '@/core/vocab/channels'
import { BANKS } from '@/shops/incomings'
import { endOutage, tellOnce, tellSyncError } from '../automations/outages'
import { DAY } from '../core/days'
import type { Due, DueCall } from '../core/due'
import type { Store } from '../core/facts'
import { keyProblem } from './bankBalances'
import { NOVAPAY_KEY_DAYS } from './bankFacts'
import { endedKeyText, isKeyEnded } from './endedKeys'
import { type ShopFacts, shopHas } from './shopFacts'

const WARNED_DAYS = 3

/** NovaPay's keys end by themselves, and the seller can renew them before. */
function warnOfNovapay({ store, now, at }: DueCall, { id: shop_id, details }: ShopFacts) {
  if (!details.novapay) return
  const ending = `novapay ending ${shop_id}`
  const left = Math.ceil(NOVAPAY_KEY_DAYS - (now.getTime() - Date.parse(details.novapay.saved_at)) / DAY)
  if (left > WARNED_DAYS) return endOutage(store, ending)
  if (left <= 0) return
  const days = `${left} ${pluralUk(left, 'день', 'дні', 'днів')}`
  const text = `Ключ NovaPay діє ще ${days}: без нього Kordyx не бачить оплат. Завчасно оновіть його в «Налаштування → ФОПи → NovaPay».`
  tellOnce(store, ending, { rights: ['bank'], shop_id, text }, at)
}

interface EndedKey {
  /** "mono ended 2" */
  id: string
  name: string
  right: Right
  shop_id: number
  text: string
}
/** Payments to such an account go unseen, and paid orders look unpaid; of such a marketplace no order is heard of. */
export const endedKeysOf = (store: Store, shop: ShopFacts, now: Date): EndedKey[] => [
  ...keysOf(BANKS).flatMap((provider): EndedKey[] => {
    const { name } = BANKS[provider]
    const text = `Ключ ${name} більше не діє, і Kordyx не бачить оплат на цей рахунок: оновіть його в «Налаштування → ФОПи → ${name}».`
    const known = { id: `${provider} ended ${shop.id}`, name, right: 'bank' as const, shop_id: shop.id, text }
    return shopHas(shop, `has_${provider}`) && keyProblem(store, { provider }, shop, now) ? [known] : []
  }),
  ...MARKET_KEYS.flatMap((market): EndedKey[] => {
    const refusal = endedKeyText(store, shop.id, market)
    const text = `${refusal}. Доти нові замовлення звідти не надходять, а ціни й залишки там старі.`
    const known = { id: `${market} ended ${shop.id}`, name: channelLabel(market), right: 'orders' as const }
    return refusal ? [{ ...known, shop_id: shop.id, text }] : []
  }),
  ...(isKeyEnded(store, shop, 'np_api_key')
    ? [
        {
          id: `np ended ${shop.id}`,
          name: CARRIERS.nova_poshta.label,
          right: 'ttn' as const,
          shop_id: shop.id,
          text: 'Нова Пошта більше не приймає ключ, і ТТН не створюються: оновіть його в «Налаштування → ФОПи → Нова Пошта».',
        },
      ]
    : []),
]

export const tellOfEndedKeys: Due = (call) => {
  const { store, now, at } = call
  const ended = store.shop.all().flatMap((shop) => endedKeysOf(store, shop, now))
  for (const shop of store.shop.all()) warnOfNovapay(call, shop)
  for (const { id } of store.outage.all())
    if (/^\w+ ended \d+$/.test(id) && !ended.some((one) => one.id === id)) endOutage(store, id)
  for (const { id, right, shop_id, text } of ended) tellSyncError(store, id, { rights: [right], shop_id, text }, at)
}
