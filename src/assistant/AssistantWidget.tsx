import { useEffect, useState } from 'react'
import { sendEvent, useKordyxEvent } from '@/core/events'
import type { PageKey, ShellContext } from '@/core/shell'
import { useFollowupBubble } from './alerts/useFollowupBubble'
import { useNudges } from './alerts/useNudges'
import type { OnboardingState } from './onboarding'
import { useOnboarding } from './onboardingData'
import { useTourPages } from './tour/useFlight'
import { Dock } from './widget/Dock'
import { AssistantContext, useAssistantModel } from './widget/useAssistant'
import { useOpening } from './widget/useOpening'

const PAGES_WITHOUT: PageKey[] = ['admin', 'adshub', 'adexport']

/** Блимаш, at the bottom right of the workspace. */
export default function AssistantWidget(shell: ShellContext) {
  const state = useOnboarding(30_000).data
  // A call for the panel that comes before the state is repeated once somebody listens.
  const [early, setEarly] = useState<() => void>()
  useKordyxEvent('open-ai', () => state || setEarly(() => () => sendEvent('open-ai')))
  useKordyxEvent('onb-callback', (detail) => state || setEarly(() => () => sendEvent('onb-callback', detail)))
  return state ? <Widget shell={shell} state={state} early={early} /> : null
}

function Widget({ shell, state, early }: { shell: ShellContext; state: OnboardingState; early?: () => void }) {
  const assistant = useAssistantModel(shell, state)
  const isShown = !PAGES_WITHOUT.includes(shell.page)
  // First what marks the known alerts as told: that would drop the answer that an opening panel asks for.
  useNudges(assistant, isShown)
  useOpening(assistant)
  useTourPages(assistant)
  useEffect(() => early?.(), [early])
  const followups = useFollowupBubble(assistant)
  return <AssistantContext value={assistant}>{isShown && <Dock followups={followups} />}</AssistantContext>
}
