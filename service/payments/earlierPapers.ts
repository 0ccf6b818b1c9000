import { fulfillingShopId } from '@/orders/order'
import type { Due } from '../core/due'
import { accountOf } from '../core/facts'
import { isWaybillSettled } from '../orders/waybillFacts'
import { issuerOf } from '../shops/shopFacts'

/** Papers of an earlier version have noted their ФОП only where he was another by then, also before they were settled. */
export const noteIssuers: Due = ({ store, common }) => {
  const account = common.account.get(accountOf(store))
  if (!account || account.has_issuers) return
  common.account.put({ ...account, has_issuers: true })
  for (const receipt of store.receipt.all())
    if (!receipt.issuer) store.receipt.put({ ...receipt, issuer: issuerOf(store, receipt.shop) })
  for (const invoice of store.invoice.all())
    if (invoice.content && !invoice.issuer) store.invoice.put({ ...invoice, issuer: issuerOf(store, invoice.shop_id) })
  for (const order of store.order.all()) {
    const issuer = order.waybill_issuer ?? issuerOf(store, fulfillingShopId(order))
    store.order.put({ ...order, waybill_issuer: isWaybillSettled(order) ? issuer : undefined })
  }
}
