import { pluralUk } from '@/core/format'
import { endOutage, tellOnce, tellSyncError } from '../automations/outages'
import { DAY } from '../core/days'
import type { Due } from '../core/due'
import { NOVAPAY_KEY_DAYS } from './bankFacts'

const WARNED_DAYS = 3

/** NovaPay's keys end by themselves. Payments to such an account go unseen, and paid orders look unpaid. */
export const tellOfEndingKeys: Due = ({ store, now, at }) => {
  for (const { id: shop_id, details } of store.shop.all()) {
    if (!details.novapay) continue
    const [ending, ended] = [`novapay ending ${shop_id}`, `novapay ended ${shop_id}`]
    const left = Math.ceil(NOVAPAY_KEY_DAYS - (now.getTime() - Date.parse(details.novapay.saved_at)) / DAY)
    const alert = (text: string) => ({ rights: ['bank'] as const, shop_id, text })
    const renew = 'оновіть його в «Магазини (ФОП)» → NovaPay'
    if (left > WARNED_DAYS) {
      endOutage(store, ending)
      endOutage(store, ended)
    } else if (left > 0) {
      const days = `${left} ${pluralUk(left, 'день', 'дні', 'днів')}`
      const text = `Ключ NovaPay діє ще ${days}: без нього Kordyx не бачить оплат. Завчасно ${renew}.`
      tellOnce(store, ending, alert(text), at)
    } else {
      const text = `Ключ NovaPay більше не діє, і Kordyx не бачить оплат на цей рахунок: ${renew}.`
      tellSyncError(store, ended, alert(text), at)
    }
  }
}
