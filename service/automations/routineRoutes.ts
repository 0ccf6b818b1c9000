import { acceptFields, isRoutineOn, SHOP_AUTOMATION_MAP, SHOP_REQUIREMENTS } from '@/automations/shopRoutines'
import { mayUseShop } from '@/core/access'
import { keysOf } from '@/core/collections'
import { isOtherMarket } from '@/core/vocab/channels'
import { orderStage } from '@/core/vocab/orderPhases'
import { field } from '../core/fields'
import { type RouteCall, refuse, route } from '../core/route'
import type { OrderFacts } from '../orders/orderFacts'
import { askedShop, inForce } from '../shops/shopFacts'
import { notePause } from './automations'
import { acceptPresent, followDelay } from './triggers'

const ENABLED = { enabled: field.flag() }
const SWITCH = { right: 'settings', body: ENABLED } as const

const isDelivered = (order: OrderFacts) => orderStage(order) === 'done'
const deliveredAt = (marketplace: string) => (order: OrderFacts) =>
  order.marketplace === marketplace && isDelivered(order)

/** With each routine, the orders that it comes too late for. */
const OF_DELIVERY = {
  prom: { key: 'delivered_prom', isPast: deliveredAt('prom') },
  rozetka: { key: 'delivered_roz', isPast: deliveredAt('rozetka') },
  other: {
    key: 'delivered_other',
    isPast: (order: OrderFacts) => isOtherMarket(order.marketplace) && isDelivered(order),
  },
  manual: { key: 'delivered_manual', isPast: deliveredAt('manual') },
  paid_ttn: { key: 'paid_ttn', isPast: (order: OrderFacts) => order.ttn !== '' && order.payment_status === 'paid' },
} as const
const DELIVERY = { ...ENABLED, marketplace: field.oneOf(['prom', 'rozetka', 'other', 'manual', 'paid_ttn']) }

const AUTO_ACCEPT = {
  ...ENABLED,
  minutes: field.whole(5, 60).optional(),
  prom_status: field.maybe(field.text(60)),
  crm_status_id: field.maybe(field.id()),
}

function switchRoutine(
  call: RouteCall<{ enabled: boolean }>,
  key: keyof typeof SHOP_AUTOMATION_MAP,
  needsRegister = false,
) {
  const shop = askedShop(call)
  const { enabled } = call.body
  if (enabled && needsRegister && !inForce(call.store, shop).fiscal_provider) refuse(400, SHOP_REQUIREMENTS.fiscal.text)
  const changed = call.store.shop.put({ ...shop, [SHOP_AUTOMATION_MAP[key].flag]: enabled })
  // Another may be a part of it.
  for (const one of keysOf(SHOP_AUTOMATION_MAP))
    notePause(call.store, `routine:${one}`, [isRoutineOn(shop, one), isRoutineOn(changed, one)], call.at, shop.id)
}

export default [
  route('PATCH /api/shops/:id/automation/delivery', { right: 'settings', body: DELIVERY }, (call) => {
    const shop = askedShop(call)
    const { key, isPast } = OF_DELIVERY[call.body.marketplace]
    switchRoutine(call, key, key !== 'delivered_prom')
    if (!call.body.enabled || isRoutineOn(shop, key)) return { ok: true }
    return { ok: true, seeded: call.store.order.where('shop_id', shop.id).filter(isPast).length }
  }),
  route('PATCH /api/shops/:id/automation/delivery-receipt', SWITCH, (call) =>
    switchRoutine(call, 'receipt_prom', true),
  ),
  route('PATCH /api/shops/:id/automation/ttn-status', SWITCH, (call) => switchRoutine(call, 'ttn_status')),
  route('PATCH /api/shops/:id/automation/defer-return', SWITCH, (call) => switchRoutine(call, 'defer_return')),
  route('PATCH /api/shops/:id/automation/auto-accept', { right: 'settings', body: AUTO_ACCEPT }, (call) => {
    const { store, body } = call
    const shop = askedShop(call)
    if (body.prom_status && !store.customStatus.get(body.prom_status)) refuse(400, 'Такого статусу в Prom немає')
    if (body.crm_status_id && !store.crmStatus.get(body.crm_status_id)) refuse(400, 'Такого статусу вже немає')
    const changed = store.shop.put({ ...shop, auto_accept_new_orders: body.enabled, ...acceptFields(body) })
    if (body.enabled && !shop.auto_accept_new_orders) acceptPresent(store, changed, call.at)
    followDelay(store, 'routine:auto_accept', call.at, changed)
  }),
  route('GET /api/automation/prom-custom-statuses', { right: ['automations', 'settings'] }, ({ store, user }) => {
    const statuses = store.customStatus.all().map(({ id, name }) => ({ code: id, name }))
    const atProm = store.shop.all().filter((shop) => shop.secrets.prom_api_token && mayUseShop(user, shop.id))
    return { shops: Object.fromEntries(atProm.map(({ id }) => [id, statuses])) }
  }),
]
