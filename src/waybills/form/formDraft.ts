import { useState } from 'react'
import { keep, useKept } from '@/core/unsaved'

const keyOf = (orderId: number) => `waybill-form:${orderId}`

/** What stands in an order's form. What was changed in it outlives the form, until the waybill is made. */
export function useFormDraft<F extends object>(orderId: number, start: () => F) {
  const [first] = useState(start)
  const [changes, setChanges] = useKept<Partial<F>>(keyOf(orderId), {})
  const change = (changed: Partial<F>) => setChanges((known) => ({ ...known, ...changed }))
  return [{ ...first, ...changes }, change] as const
}
export const dropFormDraft = (orderId: number) => keep(keyOf(orderId), undefined)
