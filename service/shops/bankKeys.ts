import type { Right } from '@/core/access'
import { keysOf } from '@/core/collections'
import { pluralUk } from '@/core/format'
import { MARKET_KEYS } from '@/core/vocab/channels'
import { BANKS } from '@/shops/incomings'
import { endOutage, tellOnce, tellSyncError } from '../automations/outages'
import { DAY } from '../core/days'
import type { Due, DueCall } from '../core/due'
import { keyProblem } from './bankBalances'
import { NOVAPAY_KEY_DAYS } from './bankFacts'
import { endedKeyText } from './endedKeys'
import type { ShopFacts } from './shopFacts'

const WARNED_DAYS = 3

/** NovaPay's keys end by themselves, and the seller can renew them before. */
function warnOfNovapay({ store, now, at }: DueCall, { id: shop_id, details }: ShopFacts) {
  if (!details.novapay) return
  const ending = `novapay ending ${shop_id}`
  const left = Math.ceil(NOVAPAY_KEY_DAYS - (now.getTime() - Date.parse(details.novapay.saved_at)) / DAY)
  if (left > WARNED_DAYS) return endOutage(store, ending)
  if (left <= 0) return
  const days = `${left} ${pluralUk(left, 'день', 'дні', 'днів')}`
  const text = `Ключ NovaPay діє ще ${days}: без нього Kordyx не бачить оплат. Завчасно оновіть його в «Магазини (ФОП)» → NovaPay.`
  tellOnce(store, ending, { rights: ['bank'], shop_id, text }, at)
}

/** Payments to such an account go unseen, and paid orders look unpaid; of such a marketplace no order is heard of. */
export const tellOfEndedKeys: Due = (call) => {
  const { store, now, at } = call
  for (const shop of store.shop.all()) {
    const tellWhile = (isEnded: boolean, id: string, right: Right, text: string) =>
      isEnded
        ? tellSyncError(store, `${id} ended ${shop.id}`, { rights: [right], shop_id: shop.id, text }, at)
        : endOutage(store, `${id} ended ${shop.id}`)
    warnOfNovapay(call, shop)
    for (const provider of keysOf(BANKS)) {
      const { name } = BANKS[provider]
      const text = `Ключ ${name} більше не діє, і Kordyx не бачить оплат на цей рахунок: оновіть його в «Магазини (ФОП)» → ${name}.`
      tellWhile(keyProblem(store, { provider }, shop, now) !== null, provider, 'bank', text)
    }
    for (const market of MARKET_KEYS) {
      const refusal = endedKeyText(store, shop.id, market)
      const text = `${refusal}. Доти нові замовлення звідти не надходять, а ціни й залишки там старі.`
      tellWhile(refusal !== null, market, 'orders', text)
    }
  }
}
