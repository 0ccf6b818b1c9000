import { CRM_STATUS_COLORS, type CrmStatusColor, type CrmStatusRecord, type OrderCardLayout } from '@/orders/order'
import { textOf } from './body'
import type { Store } from './facts'
import { editOrder } from './orderFacts'
import { askedOrder, orderIndex } from './orderIndex'
import { hasRight } from './rights'
import { refuse, route } from './route'

declare module './facts' {
  interface Facts {
    crmStatus: CrmStatusRecord
    /** By the user's number, or "team". */
    cardLayout: { id: string; layout: OrderCardLayout }
  }
}

function nameOf(body: Record<string, unknown>, store: Store, own?: number): string {
  const name = textOf(body.name)
  if (!name) refuse(422, 'Вкажіть назву статусу')
  if (name.length > 48) refuse(422, 'Назва задовга: до 48 символів')
  const isTaken = store.crmStatus.all().some((one) => one.id !== own && one.name.toLowerCase() === name.toLowerCase())
  return isTaken ? refuse(409, `Статус «${name}» вже є`) : name
}
const colorOf = ({ color }: Record<string, unknown>): CrmStatusColor =>
  typeof color === 'string' && Object.hasOwn(CRM_STATUS_COLORS, color)
    ? (color as CrmStatusColor)
    : refuse(422, 'Невідомий колір')

const byId = (a: { id: number }, b: { id: number }) => a.id - b.id
const LAYOUT_LISTS = ['order', 'hidden', 'collapsed'] as const

/** Only the shape is checked: which blocks there are is the client's to know. */
function layoutOf({ layout }: Record<string, unknown>): OrderCardLayout {
  if (!layout || typeof layout !== 'object' || Array.isArray(layout)) return refuse(422, 'Немає вигляду картки')
  const known = layout as Record<string, unknown>
  const [order = [], hidden = [], collapsed = []] = LAYOUT_LISTS.map((name) => {
    const list = known[name]
    if (!Array.isArray(list) || list.length > 50) return refuse(422, 'Вигляд картки пошкоджено')
    return list.map(String)
  })
  return { v: Number(known.v) || 1, order, hidden, collapsed }
}

export default [
  route('GET /api/order-crm-statuses', ({ store }) => ({ items: [...store.crmStatus.all()].sort(byId) }), {
    right: ['orders', 'automations', 'settings'],
  }),
  route(
    'POST /api/order-crm-statuses',
    ({ store, body }) =>
      store.crmStatus.put({ id: store.crmStatus.nextId(), name: nameOf(body, store), color: colorOf(body) }),
    { right: 'orders' },
  ),
  route(
    'PATCH /api/order-crm-statuses/:id',
    ({ store, params, body }) => {
      const status = store.crmStatus.get(Number(params.id)) ?? refuse(404, 'Статус не знайдено')
      return store.crmStatus.put({
        ...status,
        ...('name' in body ? { name: nameOf(body, store, status.id) } : {}),
        ...('color' in body ? { color: colorOf(body) } : {}),
      })
    },
    { right: 'orders' },
  ),
  route(
    'DELETE /api/order-crm-statuses/:id',
    ({ store, params, now }) => {
      const status = store.crmStatus.get(Number(params.id)) ?? refuse(404, 'Статус не знайдено')
      store.crmStatus.remove(status.id)
      for (const order of store.order.all().filter((one) => one.crm_status_id === status.id))
        editOrder(store, order, { crm_status_id: null }, now.toISOString())
    },
    { right: 'orders' },
  ),

  route<{ status_id?: unknown }>(
    'PATCH /api/orders/:id/crm-status',
    (call) => {
      const order = askedOrder(call)
      const { status_id } = call.body
      const status = status_id === null ? null : call.store.crmStatus.get(Number(status_id))
      if (status === undefined) return refuse(404, 'Такого статусу вже немає')
      const crm_status_id = status?.id ?? null
      editOrder(call.store, order, { crm_status_id }, call.now.toISOString())
      return { ok: true, crm_status_id }
    },
    { right: 'orders' },
  ),
  route<{ note?: unknown }>(
    'PATCH /api/orders/:id/crm-note',
    (call) => {
      const order = askedOrder(call)
      const note = typeof call.body.note === 'string' ? call.body.note : ''
      if (note.length > 1000) refuse(422, 'Коментар задовгий: до 1000 символів')
      const crm_note = note.trim() ? note : null
      editOrder(call.store, order, { crm_note }, call.now.toISOString())
      return { ok: true, crm_note }
    },
    { right: 'orders' },
  ),
  route<{ tags?: unknown }>(
    'PATCH /api/orders/:id/tags',
    (call) => {
      const order = askedOrder(call)
      if (!Array.isArray(call.body.tags)) return refuse(422, 'Немає списку тегів')
      const tags = new Map<string, string>()
      for (const one of call.body.tags.slice(0, 50)) {
        const tag = String(one).trim().slice(0, 32)
        if (tag && !tags.has(tag.toLowerCase())) tags.set(tag.toLowerCase(), tag)
      }
      editOrder(call.store, order, { tags: [...tags.values()] }, call.now.toISOString())
      return { ok: true, tags: [...tags.values()] }
    },
    { right: 'orders' },
  ),
  route(
    'GET /api/tags/popular',
    ({ store, query }) => {
      const counts = new Map<string, number>()
      const lists =
        query.scope === 'customers'
          ? store.customer.all().map(({ tags }) => tags)
          : orderIndex(store).newestFirst.map(({ tags }) => tags)
      for (const tag of lists.flat()) counts.set(tag, (counts.get(tag) ?? 0) + 1)
      return {
        items: [...counts]
          .map(([tag, count]) => ({ tag, count }))
          .sort((a, b) => b.count - a.count)
          .slice(0, 50),
      }
    },
    { right: ['orders', 'customers'] },
  ),

  route('GET /api/me/ui-prefs/order_card', ({ store, user }) => ({
    mine: store.cardLayout.get(String(user.id))?.layout ?? null,
    team: store.cardLayout.get('team')?.layout ?? null,
    can_set_team: hasRight(user, 'settings'),
  })),
  route('PUT /api/me/ui-prefs/order_card', ({ store, user, body }) => {
    store.cardLayout.put({ id: String(user.id), layout: layoutOf(body) })
  }),
  route('DELETE /api/me/ui-prefs/order_card', ({ store, user }) => store.cardLayout.remove(String(user.id))),
  route(
    'PUT /api/me/ui-prefs/order_card/team',
    ({ store, body }) => {
      store.cardLayout.put({ id: 'team', layout: layoutOf(body) })
    },
    { right: 'settings' },
  ),
]
