import { field } from '../core/fields'
import { route } from '../core/route'
import { marketShop, promGroups, searchCategories } from './marketCategories'

const PUBLISHERS = ['suppliers', 'listing'] as const
const SEARCH = { q: field.cut(200) }

export default [
  route('GET /api/listing/prom-groups', { right: PUBLISHERS, query: { shop_id: field.maybe(field.id()) } }, (call) => ({
    groups: promGroups(marketShop(call, 'prom', call.query.shop_id).id),
  })),
  route('GET /api/listing/prom-categories', { right: PUBLISHERS, query: SEARCH }, ({ query }) => ({
    items: searchCategories('prom', query.q),
  })),
  route('GET /api/suppliers/rozetka-categories/search', { right: PUBLISHERS, query: SEARCH }, ({ query }) => ({
    items: searchCategories('rozetka', query.q),
  })),
]
