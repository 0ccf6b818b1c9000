import { channelOf } from '@/core/vocab/channels'
import { spacedPhone } from '../conversations/callViews'
import { type Buyer, customerRecord, seenBuyers } from '../crm/customerViews'
import { isStockShared } from '../stock/places'
import { type KeyCall, keyRoute } from './keyRoute'
import { changeTime } from './orderView'
import { PAGE, pageOf, shownTime, shownTimeOrNull, sinceField } from './pages'
import { ACCOUNT, CUSTOMER, dataRecord, pageRecord, SHOP } from './records'
import { activeShops, channelsOf } from './shops'

const SCOPES = ['read' as const, 'write' as const]

interface Customer extends Buyer {
  changed_at: string
}
const customersOf = ({ store, owner, now }: KeyCall): Customer[] =>
  seenBuyers({ store, user: owner, now }).map((buyer) => {
    const times = [store.customer.writtenAt(buyer.customer.id), ...buyer.orders.map(changeTime)]
    return { ...buyer, changed_at: times.sort().at(-1) ?? '' }
  })

function customerView({ customer, orders, changed_at }: Customer, now: Date) {
  const {
    id,
    name,
    phone,
    email,
    total_orders,
    total_spent_uah = 0,
    tags,
    ...shown
  } = customerRecord({ customer, orders }, now, true)
  return {
    id,
    name,
    phones: [phone],
    phone_display: spacedPhone(phone),
    emails: email ? [email] : [],
    orders_count: total_orders,
    total_spent: total_spent_uah,
    first_order_at: shownTimeOrNull(orders.at(-1)?.date_created),
    last_order_at: shownTimeOrNull(shown.last_order_at),
    marketplaces: [...new Set(shown.marketplace_sources.map(channelOf))],
    tags: [...tags],
    updated_at: shownTime(changed_at),
  }
}

export default [
  keyRoute('GET /api/v1/me', { summary: 'Акаунт і права ключа', answers: ACCOUNT }, ({ store, owner, key }) => ({
    account: { id: owner.id, email: owner.email, name: owner.full_name ?? '' },
    key: { id: key.id, name: key.name, scopes: key.scopes === 'write' ? SCOPES : SCOPES.slice(0, 1) },
    shared_stock: isStockShared(store),
    shops_count: activeShops(store).length,
  })),

  keyRoute('GET /api/v1/shops', { summary: 'Активні ФОПи', answers: dataRecord(SHOP.array()) }, ({ store }) => ({
    data: activeShops(store).map((shop) => {
      return { id: shop.id, name: shop.name, legal_name: shop.legal_name, marketplaces: channelsOf(shop) }
    }),
  })),

  keyRoute(
    'GET /api/v1/customers',
    {
      summary: 'Покупці: одна картка на номер телефону',
      query: { updated_since: sinceField(), ...PAGE },
      answers: pageRecord(CUSTOMER),
    },
    (call) => {
      const { updated_since = '' } = call.query
      const customers = customersOf(call).filter(({ changed_at }) => changed_at >= updated_since)
      const pages = {
        like: ['', 'customers', 0],
        positionOf: ({ customer, changed_at }: Customer) => [changed_at, 'customers', customer.id],
      }
      const { items, next_cursor } = pageOf(customers, call.query, pages)
      return { data: items.map((customer) => customerView(customer, call.now)), next_cursor }
    },
  ),
]
