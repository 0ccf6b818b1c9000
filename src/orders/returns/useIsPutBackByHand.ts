import { useShops } from '@/core/shop'
import { fulfillingShop, type OrderRecord } from '../order'

/** The goods of parcels that come back to this ФОП wait until somebody has looked at them. */
export const useIsPutBackByHand = (order: Pick<OrderRecord, 'shop_id' | 'fulfill_shop_id'>) =>
  fulfillingShop(order, useShops().shops)?.defer_stock_return_until_delivered ?? false
