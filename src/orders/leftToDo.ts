import { canceledParcelText } from './canceledParcel'
import { moneyBackText } from './moneyBack'
import { orderFacts } from './order'

/** What the seller has to do now with an order that isn't sold after all: of its box, and of its money. */
export const leftToDo = (order: Parameters<typeof moneyBackText>[0]): string[] =>
  [orderFacts(order).isCanceled && canceledParcelText(order), moneyBackText(order)].flatMap((text) => text || [])
