import { useShops } from '@/core/shop'
import type { OrderRecord } from '../order'

/** The goods of parcels that come back to this ФОП wait until somebody has looked at them. */
export const useIsPutBackByHand = ({ shop_id }: Pick<OrderRecord, 'shop_id'>) =>
  useShops().shops?.find(({ id }) => id === shop_id)?.defer_stock_return_until_delivered ?? false
