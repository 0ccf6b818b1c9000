import { hasRight } from '@/core/access'
import { CRM_STATUS_COLORS, type CrmStatusColor, type CrmStatusRecord, type OrderCardLayout } from '@/orders/order'
import type { PopularTag } from '@/ui_kit/tags'
import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import { field, fieldsOf } from '../core/fields'
import { refuse, route } from '../core/route'
import { editOrder } from './orderFacts'
import { askedOrder, orderIndex } from './orderIndex'

declare module '../core/facts' {
  interface Facts {
    crmStatus: CrmStatusRecord
    /** By the user's number, or "team". */
    cardLayout: { id: string; layout: OrderCardLayout }
  }
}

const STATUS_NAME = field
  .filled(1_000, 'Вкажіть назву статусу')
  .refine((name) => name.length <= 48, 'Назва задовга: до 48 символів')
const STATUS_COLOR = field.oneOf(Object.keys(CRM_STATUS_COLORS) as CrmStatusColor[], 'Невідомий колір')

function needFreeName(store: Store, { id, name }: CrmStatusRecord) {
  const isTaken = store.crmStatus.all().some((one) => one.id !== id && one.name.toLowerCase() === name.toLowerCase())
  if (isTaken) refuse(409, `Статус «${name}» вже є`)
}
function saveStatus(store: Store, status: CrmStatusRecord): CrmStatusRecord {
  needFreeName(store, status)
  return store.crmStatus.put(status)
}

const byId = (a: { id: number }, b: { id: number }) => a.id - b.id

/** Only the shape is checked: which blocks there are is the client's to know. */
const LAYOUT = field.object({
  v: field.whole(1, 1_000).default(1),
  ...fieldsOf(['order', 'hidden', 'collapsed'], field.list(field.text(60), 50)),
})

export default [
  route(
    'GET /api/order-crm-statuses',
    { right: ['orders', 'automations', 'settings'] },
    ({ store }): { items: CrmStatusRecord[] } => ({
      items: [...store.crmStatus.all()].sort(byId),
    }),
  ),
  route(
    'POST /api/order-crm-statuses',
    { right: 'orders', body: { name: STATUS_NAME, color: STATUS_COLOR } },
    ({ store, body }) => saveStatus(store, { id: store.crmStatus.nextId(), ...body }),
  ),
  route(
    'PATCH /api/order-crm-statuses/:id',
    { right: 'orders', body: { name: STATUS_NAME.optional(), color: STATUS_COLOR.optional() } },
    ({ store, params, body }) => {
      const status = store.crmStatus.get(Number(params.id)) ?? refuse(404, 'Статус не знайдено')
      return saveStatus(store, { ...status, ...body })
    },
  ),
  route('DELETE /api/order-crm-statuses/:id', { right: 'orders' }, ({ store, params, at }) => {
    const status = store.crmStatus.get(Number(params.id)) ?? refuse(404, 'Статус не знайдено')
    store.crmStatus.remove(status.id)
    const orders = store.order.where('crm_status_id', status.id)
    for (const order of orders) editOrder(store, order, { crm_status_id: null }, at)
    logAction(store, 'order', `Видалено внутрішній статус «${status.name}», замовлень із ним: ${orders.length}`, at)
  }),

  route('PATCH /api/orders/:id/crm-status', { right: 'orders', body: { status_id: field.id().nullable() } }, (call) => {
    const order = askedOrder(call)
    const { status_id } = call.body
    const status = status_id === null ? null : call.store.crmStatus.get(status_id)
    if (status === undefined) return refuse(404, 'Такого статусу вже немає')
    const crm_status_id = status?.id ?? null
    editOrder(call.store, order, { crm_status_id }, call.at)
    return { ok: true, crm_status_id }
  }),
  route(
    'PATCH /api/orders/:id/crm-note',
    { right: 'orders', body: { note: field.exact(100_000).default('') } },
    (call) => {
      const order = askedOrder(call)
      const { note } = call.body
      if (note.length > 1000) refuse(422, 'Коментар задовгий: до 1000 символів')
      const crm_note = note.trim() ? note : null
      editOrder(call.store, order, { crm_note }, call.at)
      return { ok: true, crm_note }
    },
  ),
  route('PATCH /api/orders/:id/tags', { right: 'orders', body: { tags: field.list(field.cut(32)) } }, (call) => {
    const order = askedOrder(call)
    const tags = new Map<string, string>()
    for (const tag of call.body.tags.slice(0, 50))
      if (tag && !tags.has(tag.toLowerCase())) tags.set(tag.toLowerCase(), tag)
    editOrder(call.store, order, { tags: [...tags.values()] }, call.at)
    return { ok: true, tags: [...tags.values()] }
  }),
  route(
    'GET /api/tags/popular',
    { right: ['orders', 'customers', 'chats'], query: { scope: field.text(40).default('') } },
    ({ store, query, need, isShopShown }): { items: PopularTag[] } => {
      const counts = new Map<string, number>()
      if (query.scope === 'chats') need('chats')
      else need('orders', 'customers')
      const tagged =
        query.scope === 'chats'
          ? store.chatThread.all().filter(({ shop_id }) => isShopShown(shop_id))
          : query.scope === 'customers'
            ? store.customer.all()
            : orderIndex(store).newestFirst.filter(({ shop_id }) => isShopShown(shop_id))
      for (const tag of tagged.flatMap(({ tags }) => tags)) counts.set(tag, (counts.get(tag) ?? 0) + 1)
      return {
        items: [...counts]
          .map(([tag, count]) => ({ tag, count }))
          .sort((a, b) => b.count - a.count)
          .slice(0, 50),
      }
    },
  ),

  route('GET /api/me/ui-prefs/order_card', { right: 'member' }, ({ store, user }) => ({
    mine: store.cardLayout.get(String(user.id))?.layout ?? null,
    team: store.cardLayout.get('team')?.layout ?? null,
    can_set_team: hasRight(user, 'settings'),
  })),
  route('PUT /api/me/ui-prefs/order_card', { right: 'member', body: { layout: LAYOUT } }, ({ store, user, body }) => {
    store.cardLayout.put({ id: String(user.id), layout: body.layout })
  }),
  route('DELETE /api/me/ui-prefs/order_card', { right: 'member' }, ({ store, user }) =>
    store.cardLayout.remove(String(user.id)),
  ),
  route('PUT /api/me/ui-prefs/order_card/team', { right: 'settings', body: { layout: LAYOUT } }, ({ store, body }) => {
    store.cardLayout.put({ id: 'team', layout: body.layout })
  }),
]
