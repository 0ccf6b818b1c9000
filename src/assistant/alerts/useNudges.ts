import { useEffect, useEffectEvent, useRef, useSyncExternalStore } from 'react'
import { MINUTE } from '@/core/durations'
import { isNativeShell } from '@/core/nativeShell'
import { APP_STORE_PAGE, IS_APP_IN_STORE } from '@/core/ownPages'
import type { PageKey } from '@/core/shell'
import { readSession, readText, writeSession, writeText } from '@/core/storage'
import type { AssistantAlert } from '../advice'
import { playChime } from '../mascot/chime'
import { markAlertsSeen, refreshAlerts, report } from '../widget/assistantData'
import type { Assistant } from '../widget/useAssistant'
import { useIsPageInUse } from '../widget/useMakingRoom'

const BUBBLE_MS = 20_000

/** Pages that need their corner: the mascot tucks itself away there, and keeps silent. */
export const isPeekPage = (page: PageKey) => ['overview', 'stock', 'chats', 'settings'].includes(page)

export const APP_OFFER: AssistantAlert = {
  id: 'app_offer',
  title: 'Kordyx є в App Store',
  text: 'У застосунку нові замовлення приходять сповіщенням одразу, а склад, ТТН і чати — під рукою. Ваш акаунт той самий.',
  label: 'Завантажити в App Store',
  go: `app:${APP_STORE_PAGE}`,
}

const isRested = () => Date.now() - Number(readSession('gb_nudge_at')) > 30 * MINUTE

function isAppOfferDue({ isNarrow, state: { context } }: Assistant) {
  const isIphone = isNarrow && !isNativeShell() && /iPhone|iPad|iPod/.test(navigator.userAgent)
  if (!IS_APP_IN_STORE || !isIphone || !context?.products || context.has_app_ios) return false
  const last = readText('gb_app_offer')
  return last !== 'done' && Date.now() - Number(last) >= 3 * 24 * 60 * MINUTE
}

/** In a hidden window it would speak to nobody, and in each of several at its own time. */
const isUnheard = () => document.hidden || document.body.classList.contains('kx-support-open')
function onUnheard(look: () => void) {
  const changes = new MutationObserver(look)
  changes.observe(document.body, { attributeFilter: ['class'] })
  document.addEventListener('visibilitychange', look)
  return () => {
    changes.disconnect()
    document.removeEventListener('visibilitychange', look)
  }
}

/** The mascot speaks up at once about what is new, and otherwise at most twice an hour. */
export function useNudges(assistant: Assistant, isShown: boolean) {
  const { alerts, panel, update, state, quiet, shell } = assistant
  const isPeeking = isPeekPage(shell.page)
  const isBusy = !isShown || panel.open || panel.mode === 'tour' || Boolean(panel.guideHint) || quiet || isPeeking
  const isInUse = useIsPageInUse()
  const isSilent = useSyncExternalStore(onUnheard, isUnheard) || isInUse || isBusy || Boolean(state.hidden)
  /** Whoever has ticked rows is about to press something there. */
  const maySpeak = () => !isSilent && !document.querySelector('.kx-floating-bar, .ord-bulk')
  /** Among the steps the open panel says it all: no bubble repeats it once the panel folds. */
  const isListed = panel.open && panel.mode === 'step'
  const told = useRef<AssistantAlert | null>(null)

  function noteTold() {
    writeSession('gb_nudge_at', String(Date.now()))
    void markAlertsSeen()
  }
  function speak(kind: 'say' | 'nudge', alert: AssistantAlert) {
    update({ bubble: alert })
    playChime()
    noteTold()
    report('alerts', `${kind}_${alert.id}`)
  }
  const remind = useEffectEvent(() => {
    if (alerts[0] && maySpeak() && isRested()) speak('nudge', alerts[0])
  })
  /** The last poll may be minutes old, and the seller has worked since. */
  const nudge = useEffectEvent(() => {
    if (alerts.length > 0 && maySpeak() && isRested()) void refreshAlerts().then(() => remind())
  })
  const tellNews = useEffectEvent(() => {
    const fresh = alerts.find((alert) => alert.new)
    if (!fresh || told.current === fresh || !(isListed || maySpeak())) return
    told.current = fresh
    if (isListed) noteTold()
    else speak('say', fresh)
  })

  useEffect(() => {
    if (isListed || alerts.length > 0) tellNews()
  }, [alerts, isListed])
  // What has come while the mascot had to be silent is told as soon as it may speak, if it is still so.
  const tellMissedNews = useEffectEvent(() => {
    if (alerts.some((alert) => alert.new)) void refreshAlerts().then(() => tellNews())
  })
  useEffect(() => {
    if (!isSilent) tellMissedNews()
  }, [isSilent])
  useEffect(() => {
    if (alerts.some((alert) => alert.new)) return
    const timer = setTimeout(() => nudge(), 6_000)
    return () => clearTimeout(timer)
  }, [alerts])
  useEffect(() => {
    const timer = setInterval(() => nudge(), MINUTE)
    return () => clearInterval(timer)
  }, [])

  useEffect(() => {
    if (!panel.bubble) return
    const timer = setTimeout(() => update({ bubble: null }), isPeeking || quiet ? 0 : BUBBLE_MS)
    return () => clearTimeout(timer)
  }, [panel.bubble, isPeeking, quiet, update])

  const offerApp = useEffectEvent(() => {
    if (!maySpeak()) return
    writeText('gb_app_offer', String(Date.now()))
    update({ bubble: APP_OFFER })
    report('alerts', 'app_offer_shown')
  })
  const mayOffer = !panel.bubble && maySpeak() && isAppOfferDue(assistant)
  useEffect(() => {
    if (!mayOffer) return
    const timer = setTimeout(() => offerApp(), 20_000)
    return () => clearTimeout(timer)
  }, [mayOffer])
}
