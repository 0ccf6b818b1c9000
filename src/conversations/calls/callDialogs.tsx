/*
 * Keeps which customer's card and which new order are open, and returns the openers together with
 * the dialogs to render. A caller must place "dialogs" in its own tree, or the openers will change
 * state with nothing to see. Each dialog is mounted only while its state is set.
 */
import { useState } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { canSeePage } from '@/core/rights'
import { type CallRecord, orderPrefillFromCall } from '../call'
import { customerCardDialog, newOrderDialog } from '../lazyParts'

/** The two dialogs that a call leads to. An opener is missing where this person could not use its dialog. */
export function useCallDialogs() {
  const [customerId, setCustomerId] = useState<number | null>(null)
  // The whole call is kept, as the shop and the prefilled fields are worked out from it when the
  // dialog renders.
  const [ordering, setOrdering] = useState<CallRecord | null>(null)
  const closeOrder = () => setOrdering(null)
  // The openers are the state setters themselves; either of two rights is enough for the
  // customer's card.
  return {
    openCustomer: canSeePage('customers') || canSeePage('calls') ? setCustomerId : undefined,
    openOrder: canSeePage('orders') ? setOrdering : undefined,
    dialogs: (
      <>
        {customerId !== null && (
          <LazyPart part={customerCardDialog} customerId={customerId} onClose={() => setCustomerId(null)} />
        )}
        {ordering && (
          <LazyPart
            part={newOrderDialog}
            prefill={{ shop_id: ordering.shop_id, ...orderPrefillFromCall(ordering) }}
            onClose={closeOrder}
            onCreated={closeOrder}
          />
        )}
      </>
    ),
  }
}
export type CallDialogs = ReturnType<typeof useCallDialogs>
