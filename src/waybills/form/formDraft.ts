import { useEffect, useState } from 'react'

const drafts = new Map<number, object>()

/** What stands in an order's form. It outlives the form, as long as the order's card is open. */
export function useFormDraft<F extends object>(orderId: number, start: () => F) {
  const [form, setForm] = useState(() => (drafts.get(orderId) as F | undefined) ?? start())
  const change = (changed: Partial<F>) =>
    setForm((known) => {
      const next = { ...known, ...changed }
      drafts.set(orderId, next)
      return next
    })
  return [form, change] as const
}
/** For the part of the card that the form was opened from. */
export function useDropsDraft(orderId: number) {
  useEffect(() => () => void drafts.delete(orderId), [orderId])
}
