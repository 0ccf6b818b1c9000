import type { ShopRecord } from '@/core/shop'
import type { NextStep, OrderDetail } from '../order'
import type { OrderFacts } from './cardFacts'

/** What the parts of the card share about its order. */
export interface Card {
  order: OrderDetail
  facts: OrderFacts
  /** The ФОП that ships the order and issues its receipt. */
  shop: ShopRecord | undefined
  step: NextStep | null
  mobile: boolean
  /** Reads the order and the list again. */
  refresh: () => void
}
