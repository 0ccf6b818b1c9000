import { field } from '../core/fields'
import { route } from '../core/route'
import { takeUnsent } from '../orders/orderFacts'
import { chooseStockMode } from './stockMode'

export default [
  route(
    'POST /api/master-stock/sync-confirm',
    { right: 'owner', body: { enable: field.flag() } },
    ({ store, at, body }) => {
      chooseStockMode(store, body.enable, at)
      takeUnsent(store, at)
    },
  ),
]
