/*
 * Draws the mascot's speech bubbles over one common frame: one for alerts and the app offer, one
 * for late answers and messages from the operator. The alert bubble is held in the assistant's
 * shared state and closes by setting that to null. The follow-up bubble owns nothing and leaves
 * opening and dismissal to its caller.
 */
import { X } from 'lucide-react'
import type { ReactNode } from 'react'
import { writeText } from '@/core/storage'
import { Button } from '@/ui_kit/Button'
import type { AssistantAlert, AssistantFollowup } from '../advice'
import { addressed } from '../steps/scene'
import { markAlertHandled, report } from '../widget/assistantData'
import { useAssistant } from '../widget/useAssistant'
import { AlertActions } from './blocks'
import { APP_OFFER } from './useNudges'

interface SpeechProps {
  title?: string
  text: string
  onClose?: () => void
  /** Its buttons. */
  children: ReactNode
}
export const SpeechBubble = ({ title, text, onClose, children }: SpeechProps) => (
  <aside className="gb-bubble" aria-label="Блимаш каже" aria-live="polite">
    {onClose && (
      <button type="button" className="gb-icon" aria-label="Закрити" onClick={onClose}>
        <X size={14} />
      </button>
    )}
    {title && <h3>{title}</h3>}
    <p>{text}</p>
    <div className="gb-buttons">{children}</div>
  </aside>
)

export function AlertBubble({ alert }: { alert: AssistantAlert }) {
  const { update, run } = useAssistant()
  // The app offer is a constant shown in the same bubble as alerts, so it is told apart by its id.
  const isOffer = alert.id === APP_OFFER.id
  // Also serves the close button, which, unlike the link for later, reports nothing.
  const drop = () => update({ bubble: null })
  function handleRun(code: string) {
    report('alerts', `go_${alert.id}`)
    run(code)
    drop()
  }
  function handleLater() {
    report('alerts', `later_${alert.id}`)
    drop()
  }
  // An ordinary alert is marked handled by its id. The offer is refused through storage instead:
  // `isAppOfferDue` reads "done" as never again, where a time would only delay it by three days.
  function handleEnough() {
    drop()
    if (!isOffer) return markAlertHandled(alert.id)
    writeText('gb_app_offer', 'done')
    report('alerts', 'app_offer_never')
  }
  return (
    <SpeechBubble title={alert.title} text={alert.text} onClose={drop}>
      <AlertActions alert={alert} onRun={handleRun} />
      <footer>
        <button type="button" className="gb-link" onClick={handleLater}>
          Згодом
        </button>
        <button type="button" className="gb-link" onClick={handleEnough}>
          {isOffer ? 'Не показувати' : '✓ Перевірено'}
        </button>
      </footer>
    </SpeechBubble>
  )
}

/**
 * The limit counts the ellipsis. With a limit of 140, a text of 140 characters stays whole and one
 * of 141 becomes 138 characters plus the ellipsis.
 */
const cut = (text: string, longest: number) => (text.length > longest ? `${text.slice(0, longest - 2)}…` : text)

interface FollowupProps {
  followup: AssistantFollowup
  onOpen: (followup: AssistantFollowup) => void
  onDismiss: () => void
}
export function FollowupBubble({ followup, onOpen, onDismiss }: FollowupProps) {
  const name = useAssistant().state.context?.name
  // A message from the operator shows its own text. The other kinds quote the seller's question,
  // so that it is clear what the answer belongs to.
  const isMessage = followup.kind === 'admin_bubble'
  const news = followup.kind === 'update' ? 'є новина щодо вашого питання' : 'я розібрався з вашим питанням'
  return (
    <SpeechBubble
      title={addressed(name, isMessage ? 'у мене для вас повідомлення' : news)}
      text={isMessage ? cut(followup.text, 140) : `«${cut(followup.question ?? '', 90)}»`}
      onClose={onDismiss}
    >
      <Button size="lg" kind="primary" onClick={() => onOpen(followup)}>
        {isMessage ? 'Відкрити' : 'Показати відповідь'}
      </Button>
      <button type="button" className="gb-link" data-end onClick={onDismiss}>
        Згодом
      </button>
    </SpeechBubble>
  )
}
