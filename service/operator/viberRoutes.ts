import type { ViberNumberRecord } from '@/operator/panelRecords'
import { gatewayId } from '../conversations/messengerFacts'
import type { Store } from '../core/facts'
import { type RouteCall, refuse, route } from '../core/route'
import { type Account, audit, keyOf, OPERATOR, openKey, ownersOf } from './operatorFacts'

const numberOf = (store: Store, shop: number) => store.gateway.get(gatewayId('viber_number', shop))
const isConnected = (store: Store, shop: number) => Boolean(store.shop.get(shop)?.secrets.viber_number_key)

const numbersOf = (store: Store, owner: Account): ViberNumberRecord[] =>
  store.shop.all().flatMap((shop) => {
    const gateway = numberOf(store, shop.id)
    if (!gateway) return []
    const isLeft = !isConnected(store, shop.id)
    return {
      id: keyOf(owner.id, shop.id),
      number: gateway.address,
      email: owner.email,
      shop_id: shop.id,
      shop_name: shop.name,
      status: isLeft ? 'disconnected' : (gateway.state ?? 'active'),
      needs_off: (isLeft || Boolean(owner.access_blocked)) && gateway.state !== 'suspended',
    }
  })

function askedNumber(call: RouteCall) {
  const { store, owner, id } = openKey(call)
  return { store, owner, gateway: numberOf(store, id) ?? refuse(404, 'Номер не знайдено') }
}

export default [
  route('GET /api/viber-number/admin/numbers', OPERATOR, ({ common, storeOf }) => ({
    numbers: ownersOf(common).flatMap((owner) => numbersOf(storeOf(owner.id), owner)),
    master_ready: true,
  })),

  route('POST /api/viber-number/admin/numbers/:id/activate', OPERATOR, (call) => {
    const { store, owner, gateway } = askedNumber(call)
    if (!isConnected(store, gateway.shop_id)) refuse(409, 'Клієнт відʼєднав цей номер')
    store.gateway.put({ ...gateway, state: undefined })
    audit(call, `активував Viber +${gateway.address}`, owner.email)
    return owner.access_blocked ? { warning: 'Номер активовано, але акаунт заблоковано' } : {}
  }),

  route('POST /api/viber-number/admin/numbers/:id/off', OPERATOR, (call) => {
    const { store, owner, gateway } = askedNumber(call)
    store.gateway.put({ ...gateway, state: 'suspended' })
    audit(call, `вимкнув Viber +${gateway.address}`, owner.email)
  }),
]
