import { byOrder } from '@/orders/byOrder'

/** Numbers that Meest gave, until the orders have them. */
export const meestNumbers = byOrder<string>()
