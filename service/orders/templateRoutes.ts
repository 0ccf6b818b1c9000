import { mayUseShop } from '@/core/access'
import type { ViberTemplateRecord } from '@/orders/order'
import { field } from '../core/fields'
import { refuse, route } from '../core/route'
import { askedOrder, findOrder } from './orderIndex'
import { logOrder } from './orderLog'
import { textsFor } from './templateFacts'

export default [
  route('GET /api/orders/viber-texts', { right: 'orders', query: { ids: field.text(16_000).default('') } }, (call) => {
    const { store, query, user } = call
    const items: Record<string, ViberTemplateRecord[]> = {}
    for (const key of query.ids.split(',').slice(0, 200)) {
      const order = findOrder(store, key.slice(key.indexOf(':') + 1))
      if (order && mayUseShop(user, order.shop_id)) items[key] = textsFor(call, order).items
    }
    return { items }
  }),
  route('GET /api/orders/:id/viber-text', { right: 'orders' }, (call) => textsFor(call, askedOrder(call))),
  route('POST /api/orders/:id/viber-copied', { right: 'orders', body: { template_id: field.id() } }, (call) => {
    const { store, user, at } = call
    const order = askedOrder(call)
    const template = store.chatTemplate.get(call.body.template_id) ?? refuse(404, 'Шаблон не знайдено')
    store.copiedText.put({
      id: store.copiedText.nextId(),
      order: order.id,
      template: template.id,
      label: template.label,
      user: user.id,
      at,
    })
    logOrder({ store, order, at }, `скопійовано текст «${template.label}» для Viber`)
  }),
]
