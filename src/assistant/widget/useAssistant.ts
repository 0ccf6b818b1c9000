import { createContext, use, useMemo } from 'react'
import { useIsPageCovered } from '@/core/pageCover'
import { canSeePage } from '@/core/rights'
import type { ShellContext } from '@/core/shell'
import { useShops } from '@/core/shop'
import { useIsMobile } from '@/core/useIsMobile'
import { hasMarketplace } from '@/core/vocab/channels'
import { useChat } from '../chat/useChat'
import { currentStep, type OnboardingState } from '../onboarding'
import { FILM_SCENE, onboardingScene } from '../steps/scenes'
import { TOUR_STOPS } from '../tour/tourStops'
import { NARROW_PX, useAlerts, useTips } from './assistantData'
import { usePanelState } from './panelState'
import { runAssistantAction } from './runAssistantAction'

/** All that the dock, the bubbles and the panel's views share. */
export function useAssistantModel(shell: ShellContext, state: OnboardingState) {
  const [panel, update] = usePanelState()
  const isNarrow = useIsMobile(NARROW_PX)
  const quiet = useIsPageCovered()
  const { shops = [] } = useShops()
  const shopId = shops[0]?.id
  const step = currentStep(state)
  const chat = useChat(shell.page, step, update)
  const isConnected = shops.some(hasMarketplace)
  const setting = { shopId, isConnected, mobile: isNarrow, mobileContinue: panel.mobileContinue, quiet }
  const stops = useMemo(() => TOUR_STOPS.filter(({ nav }) => canSeePage(nav)), [])
  const scene = panel.introFilm ? FILM_SCENE : onboardingScene(state, setting)
  const leadsNowhere = [`page:${shell.page}`, ...(stops.length > 0 ? [] : ['tour:start'])]
  const context = { shell, state, step, shopId, panel, update, chat, isNarrow }
  return {
    ...context,
    quiet,
    ...useAlerts(),
    tips: useTips(),
    scene: { ...scene, actions: scene.actions?.filter(([, code]) => !leadsNowhere.includes(code)) },
    /** The tour leads only where this person may go. */
    stops,
    stop: panel.mode === 'tour' ? stops[panel.tourIndex] : undefined,
    run: (code: string) => runAssistantAction(code, context),
    /** Out of the call-back form or its confirmation. */
    leaveCallback: () => update({ mode: 'step', openedOnRequest: false, open: !panel.openedOnRequest }),
  }
}
export type Assistant = ReturnType<typeof useAssistantModel>

export const AssistantContext = createContext<Assistant | null>(null)

export function useAssistant(): Assistant {
  const assistant = use(AssistantContext)
  if (!assistant) throw new Error('A part of the assistant stands outside its widget')
  return assistant
}
