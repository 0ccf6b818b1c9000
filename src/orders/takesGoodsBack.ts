import type { MemberAction } from '@/core/access'

/** Either lets somebody put goods on the shelf that come back: who keeps the stock opens these parcels. */
export const TAKES_GOODS_BACK = ['order_cancel', 'stock_edit'] as const satisfies MemberAction[]
