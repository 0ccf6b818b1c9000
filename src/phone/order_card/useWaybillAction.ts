import { useEffect, useEffectEvent, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { useIsGone } from '@/core/useIsGone'
import { fulfillingShopId } from '@/orders/order'
import { rereadOrder } from '@/orders/orderData'
import type { MeantOrder } from '@/orders/readDoubts'
import { npSenderPoints } from '@/waybills/npSender'
import { makeOneWaybill, useIsMakingWaybill } from '@/waybills/oneWaybill'
import { tellNotPushed } from '@/waybills/quickWaybill'
import { makeRzdWaybill, useRzdProgress } from '@/waybills/rzdData'
import { isPending, type RzdProgress, showProgressOf } from '@/waybills/rzdProgress'
import { requestQuickNpWaybill, useNpSettings } from '@/waybills/waybillData'
import { haptic } from '../native'
import { createUkrposhta, goesByRozetka } from './cardData'
import { type AutoWaybillResult, type CardOrder, hasLeft, shippingOf } from './cardRules'

type OnMade = (ttn: string, status?: string | number) => void

/** The card's waybill in one press, with the carrier that fits the order. */
export function useWaybillAction(order: CardOrder, onMade: OnMade) {
  const { id } = order
  const { isRozetka, isUkrposhta, isPromByRozetka, isEpicentrOwn, isByNovaPoshta } = shippingOf(order)
  // A list's row need not tell which ФОП ships: another one's address would go along.
  const isWhole = order.items !== undefined
  const hasChoice = isWhole && isByNovaPoshta && !(hasLeft(order) || isRozetka || isPromByRozetka || isEpicentrOwn)
  const points = npSenderPoints(useNpSettings(hasChoice ? fulfillingShopId(order) : null).data)
  const [chosen, choosePoint] = useState('')
  const point = points.length > 1 ? (points.find(({ value }) => value === chosen) ?? points[0]) : undefined

  const [answer, setAnswer] = useState<AutoWaybillResult | null>(null)
  const [removed, forget] = useState('')
  const { write, isBusy, error } = useWrite()
  const isMaking = useIsMakingWaybill(id)
  const isGone = useIsGone()
  const progress = useRzdProgress(id)
  useEffect(() => showProgressOf(id), [id])

  const lateNumber = progress?.phase === 'done' ? progress.ttn : null
  const tellLateNumber = useEffectEvent(onMade)
  useEffect(() => {
    if (lateNumber) tellLateNumber(lateNumber)
  }, [lateNumber])

  /** A Rozetka order is accepted as well, and goes with the carrier that the buyer chose. */
  const send = (meant: MeantOrder) =>
    requestQuickNpWaybill(meant, isRozetka ? {} : { sender_warehouse_ref: point?.warehouseRef })
  async function make(isByUkrposhta = isUkrposhta) {
    setAnswer(null)
    if (await goesByRozetka(order)) return makeRzdWaybill(order, send)
    const made = await makeOneWaybill<AutoWaybillResult>(order, isByUkrposhta ? createUkrposhta : send)
    setAnswer(made)
    // The card would say it, had it not been closed.
    if (isGone.current) tellNotPushed(made)
    const now = await rereadOrder(id).catch(() => null)
    const ttn = made?.ttn || now?.ttn
    if (ttn) onMade(ttn, now?.status)
  }

  const result = answer ?? resultOf(progress)
  return {
    runWaybillAction(isByUkrposhta?: boolean) {
      haptic(true)
      void write(() => make(isByUkrposhta))
    },
    // A carrier that has taken the order without a number yet must not be asked a second time.
    isBusy: isBusy || isMaking || isPending(progress) || Boolean(answer && !answer.ttn),
    /** Not of a waybill that was taken out again. */
    result: result?.ttn && result.ttn === removed ? null : result,
    forget,
    error: error ?? (progress?.phase === 'failed' ? progress.problem : null),
    points,
    point,
    choosePoint,
  }
}

function resultOf(progress: RzdProgress | undefined): AutoWaybillResult | null {
  if (progress?.phase === 'done') return { rozetka_delivery: true, ttn: progress.ttn, note: progress.note }
  return progress?.phase === 'waiting' || progress?.phase === 'accepted' ? { rozetka_delivery: true } : null
}
