import { useEffect, useEffectEvent, useState } from 'react'
import type { AssistantFollowup } from '../advice'
import { markFollowupsSeen, report, useFollowups } from '../widget/assistantData'
import type { Assistant } from '../widget/useAssistant'

/** Late answers and the operator's messages: some wait in a bubble, some go into the chat once the panel is open. */
export function useFollowupBubble({ panel, update, chat, state }: Assistant) {
  const [isDismissed, setDismissed] = useState(false)
  const [takenIds, setTakenIds] = useState<number[]>([])
  const waiting = useFollowups().filter(({ id }) => !takenIds.includes(id))
  // In quiet mode nothing pops up: all of it waits in the chat.
  const forChat = waiting.filter(({ kind }) => kind === 'admin_chat' || state.hidden)

  function take(followups: AssistantFollowup[]) {
    for (const { question, text, actions } of followups) {
      if (question) chat.add({ who: 'u', text: question })
      chat.add({ who: 'b', text, actions, mood: 'happy' })
    }
    const ids = followups.map(({ id }) => id)
    setTakenIds([...takenIds, ...ids])
    update({ mode: 'chat' })
    void markFollowupsSeen(ids)
  }

  // They wait while a form is open: switching to the chat would drop what is typed there.
  const isDue = panel.open && forChat.length > 0 && panel.mode !== 'reply' && panel.mode !== 'callback'
  const takeForChat = useEffectEvent(() => take(forChat))
  useEffect(() => {
    if (isDue) takeForChat()
  }, [isDue])

  // Also over the wizard: a newcomer who is stuck there is the one whom the operator writes to.
  const hasRoom = !panel.open && !panel.bubble && !panel.guideHint && !isDismissed && !state.hidden
  return {
    shown: hasRoom ? waiting.find(({ kind }) => kind !== 'admin_chat') : undefined,
    hasChatMessage: forChat.length > 0,
    dismiss: () => setDismissed(true),
    open(followup: AssistantFollowup) {
      take([followup])
      update({ open: true, openedOnRequest: true })
      report('alerts', 'followup_open')
    },
  }
}
export type Followups = ReturnType<typeof useFollowupBubble>
