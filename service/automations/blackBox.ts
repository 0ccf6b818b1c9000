import type { BlackBoxSettingsRecord } from '@/automations/records'
import { BLACKBOX } from '@/core/outside'
import { on } from '../core/events'
import { field } from '../core/fields'
import { playedAnswer, playsIn } from '../core/played'
import { refuse, route } from '../core/route'
import { type Sealed, seal } from '../core/secrets'

declare module '../core/facts' {
  interface Facts {
    blackBox: { id: 1; on: boolean; key: Sealed; key_mask: string }
  }
}

/** The played base knows every phone that ends in 7. */
export const checkInBlackBox = on('order.arrived', ({ store, order, isReplay }) => {
  const buyer = store.customer.get(order.customer_id ?? 0)
  if (isReplay || !buyer?.phone || buyer.blackbox?.hit || !store.blackBox.get(1)?.on) return
  const hit = buyer.phone.endsWith('7')
  store.customer.put({ ...buyer, blackbox: { hit, names: hit ? [`${buyer.last_name} ${buyer.first_name}`] : [] } })
})

const SETTINGS = { on: field.flag(), key: field.text(200).optional() }

export const blackBoxRoutes = [
  route('GET /api/blackbox/settings', { right: 'automations' }, ({ store }): BlackBoxSettingsRecord => {
    const kept = store.blackBox.get(1)
    return { on: kept?.on ?? false, has_key: Boolean(kept), key_mask: kept?.key_mask ?? '', add_url: BLACKBOX.report }
  }),
  route('POST /api/blackbox/settings', { right: 'settings', body: SETTINGS }, ({ store, body: { on, key } }) => {
    const kept = store.blackBox.get(1)
    if (key) {
      if (key.length < 6 || playsIn('refused', key)) refuse(400, 'BlackBox не прийняв ключ')
      store.blackBox.put({ id: 1, on, key: seal(key), key_mask: `••••${key.slice(key.length < 12 ? -2 : -4)}` })
    } else if (kept) store.blackBox.put({ ...kept, on })
    else if (on) refuse(400, 'Спершу збережіть API-ключ BlackBox')
    return playedAnswer({ ok: true }, key)
  }),
]
