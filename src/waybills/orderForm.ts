import { useEffect, useRef, useState } from 'react'
import { readKept, writeKept } from '@/core/kept'
import { isSameValue, merged } from '@/core/merged'
import { ChangedMeanwhile } from '@/core/seen'
import type { OrderDetail } from '@/orders/order'
import { rereadOrder } from '@/orders/orderData'
import type { MeantOrder } from '@/orders/readDoubts'
import { newPaidBeside } from '@/payments/orderMoneyData'
import { owedOnDelivery } from './cashOnDelivery'
import { joinParcel } from './manualTtnData'
import { dropForm, formKey, makeOneWaybill } from './oneWaybill'
import { noteAnswer, type SumReason, type TypedSum, UNTOLD } from './typedSum'

interface Filled<F> {
  carrier: string
  /** The order that the user has seen in the form. */
  order: OrderDetail
  /** What stood in the form before anything was touched. */
  start: F
  form: F
}

/** The form for the order as it is now: a field that somebody has touched stays. */
const followed = <F extends object>({ carrier, start, form }: Filled<F>, order: OrderDetail, next: F): Filled<F> => ({
  carrier,
  order,
  start: next,
  form: merged(start, form, next).value,
})

/**
 * What stands in an order's form. Later answers about the order change nothing in it, until the order is asked for and
 * turns out to be another than the user has seen. What is typed outlives the form, until the waybill is made.
 */
export function useOrderForm<F extends TypedSum & { phone?: string }>(
  carrier: 'np' | 'np-phone' | 'meest' | 'rozetka',
  latest: OrderDetail,
  startOf: (order: OrderDetail) => F,
) {
  const key = formKey(latest.id)
  const [state, setState] = useState<Filled<F>>(() => {
    const start = startOf(latest)
    const draft = readKept<Filled<F>>(key)
    return draft?.carrier === carrier ? followed(draft, latest, start) : { carrier, order: latest, start, form: start }
  })
  const isTouched = !isSameValue(state.form, state.start)
  useEffect(() => writeKept(key, isTouched ? state : undefined), [key, state, isTouched])
  const paidBeside = useRef(newPaidBeside())
  const follow = (now: OrderDetail, reason: SumReason = {}) =>
    setState((known) => {
      const next = followed(known, now, startOf(now))
      return { ...next, form: { ...next.form, ...reason } }
    })
  const setForm = (update: (known: F) => F) => setState((known) => ({ ...known, form: update(known.form) }))
  /** Runs what asks for the order's waybill. */
  async function following<T>(ask: () => Promise<T>): Promise<T> {
    try {
      return await ask()
    } catch (problem) {
      if (problem instanceof ChangedMeanwhile) {
        const now = problem.now as OrderDetail
        // What was said of the sum was said of another one.
        follow(now, owedOnDelivery(now) === owedOnDelivery(state.order) ? {} : UNTOLD)
      }
      throw problem
    }
  }
  return {
    ...state,
    setForm,
    change: (changed: Partial<F>) => setForm((known) => ({ ...known, ...changed })),
    /** A request for a parcel that collects money. What the seller has said of the sum is noted before it. */
    collecting:
      <T>(request: (meant: MeantOrder) => Promise<T>) =>
      async (meant: MeantOrder) => {
        const left = await noteAnswer(state.order, state.form, paidBeside.current)
        if (left) {
          paidBeside.current = newPaidBeside()
          follow(await rereadOrder(latest.id), left)
        }
        return request(meant)
      },
    following,
    async makeWaybill<T>(request: (meant: MeantOrder) => Promise<T>) {
      const { order, form } = state
      const made = await following(() => makeOneWaybill(order, request, { form }))
      if (form.joined) await joinParcel(order.id, form.joined, carrier === 'meest' ? 'meest' : 'nova_poshta')
      return made
    },
  }
}
export type OrderForm<F extends TypedSum & { phone?: string }> = ReturnType<typeof useOrderForm<F>>

/** For a form that asks before it is closed. */
export function useDropsDraft(orderId: number) {
  useEffect(() => () => dropForm(orderId), [orderId])
}
