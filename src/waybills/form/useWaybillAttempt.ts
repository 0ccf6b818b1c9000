import { useState } from 'react'
import { Declined } from '@/core/askFirst'
import { showToast } from '@/core/events'
import { useIsGone } from '@/core/useIsGone'
import type { OrderRecord } from '@/orders/order'
import { isMakingWaybill, useIsMakingWaybill } from '../oneWaybill'
import { sendingProblem } from './sendingProblem'

/**
 * Asks a carrier from a panel or a form, which shows why it failed. Carriers can be slow: whoever has left by then is
 * told by a notice.
 */
export function useWaybillAttempt({ id, order_id }: Pick<OrderRecord, 'id' | 'order_id'>, textOf = sendingProblem) {
  const [problem, setProblem] = useState('')
  const isGone = useIsGone()

  async function attempt(ask: () => Promise<void>) {
    if (isMakingWaybill(id)) return
    setProblem('')
    try {
      await ask()
    } catch (failure) {
      if (failure instanceof Declined) return
      const text = textOf(failure)
      if (isGone.current) showToast({ ok: false, title: `ТТН для #${order_id} не створено`, text, ms: 12_000 })
      else setProblem(text)
    }
  }
  return { isMaking: useIsMakingWaybill(id), problem, forgetProblem: () => setProblem(''), isGone, attempt }
}
