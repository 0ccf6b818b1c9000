import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useKordyxEvent } from '@/core/events'
import { useAsksToConnect } from '@/core/hints'
import { readSession, writeSession } from '@/core/storage'
import { refreshAdvice, report } from './assistantData'
import type { Assistant } from './useAssistant'
import { useIsPageInUse } from './useMakingRoom'

/** What the mascot wants the seller to look at: the step, else the tour that has not been answered. */
export const attentionKeyOf = ({ step, state }: Assistant) => step ?? (state.tour ? null : 'tour_offer')

/** The panel opens when another screen asks for it, and by itself once per step and browser tab. */
export function useOpening(assistant: Assistant) {
  const { state, panel, update, quiet, alerts, areAlertsAwaited } = assistant
  // Which view a call opens depends on the alerts, and it may come before them.
  const [isCalled, setCalled] = useState(false)
  useKordyxEvent('open-ai', () => setCalled(true))
  useEffect(() => {
    if (!isCalled || areAlertsAwaited) return
    setCalled(false)
    update({ mode: alerts.length > 0 ? 'step' : 'chat', openedOnRequest: true, open: true })
  }, [isCalled, areAlertsAwaited, alerts, update])
  useKordyxEvent('onb-callback', (detail) =>
    update({ mode: 'callback', callbackTopic: detail?.topic || 'other', openedOnRequest: true, open: true }),
  )

  // The last poll may be minutes old, and the seller has worked since.
  useEffect(() => {
    if (panel.open) void refreshAdvice()
  }, [panel.open])

  const makeRoom = useEffectEvent(() => {
    if (panel.open && panel.mode === 'step' && !panel.openedOnRequest) update({ open: false })
  })
  useEffect(() => {
    if (quiet) makeRoom()
  }, [quiet])

  const shownKeys = useRef(new Set<string>())
  const meet = useEffectEvent((key: string) => {
    if (panel.isLookingAround) return
    const wasSeen = readSession(`gb_seen_${key}`) === '1'
    writeSession(`gb_seen_${key}`, '1')
    if (shownKeys.current.has(key)) return
    shownKeys.current.add(key)
    report(key, 'shown')
    // An open form holds what the seller has typed.
    const isInForm = panel.open && (panel.mode === 'callback' || panel.mode === 'reply')
    if (!wasSeen && panel.mode !== 'tour' && !isInForm) update({ mode: 'step', open: true, openedByItself: true })
  })
  const wanted = state.eligible && !state.hidden && !quiet ? attentionKeyOf(assistant) : null
  // That button is a newcomer's next step, and the panel would lie over it.
  const isLed = useAsksToConnect(assistant.shell.page, wanted !== null)
  // A step that begins there waits until the seller is done.
  const isInUse = useIsPageInUse()
  const key = isLed || isInUse ? null : wanted
  useEffect(() => {
    if (key) meet(key)
  }, [key])
}
