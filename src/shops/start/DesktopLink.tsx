/*
 * Offers to mail the seller a link for carrying on at a computer, and tells in the same line how
 * that went. A single state value moves from ready to sending and then to either the address or
 * the problem; after a problem the button can be pressed again.
 */
import { Mail, MailCheck } from 'lucide-react'
import { useState } from 'react'
import { errorText, isOffline } from '@/core/api/failures'
import { Button } from '@/ui_kit/Button'
import { GradientSpinner } from '@/ui_kit/spinners'
import { sendDesktopLink } from './startData'

/**
 * One value instead of several flags, so an old problem cannot stand beside a new attempt.
 */
type State = 'ready' | 'sending' | { sentTo: string } | { problem: string }

/** Tokens are copied from a cabinet: that goes better at a computer. */
export function DesktopLink() {
  const [state, setState] = useState<State>('ready')
  const send = async () => {
    setState('sending')
    try {
      const { email } = await sendDesktopLink()
      setState({ sentTo: email })
    } catch (problem) {
      setState({ problem: isOffline(problem) ? 'Немає звʼязку' : errorText(problem, 'Не вдалось надіслати') })
    }
  }
  // Gives false unless the mail was sent, else the address. It is compared with false below, not
  // tested for truth, so even an empty address would count as sent.
  const sentTo = typeof state === 'object' && 'sentTo' in state && state.sentTo
  const problem = typeof state === 'object' && 'problem' in state && state.problem
  const Icon = sentTo === false ? Mail : MailCheck
  return (
    <div className="start-desktop" role="status">
      <Icon size={17} strokeWidth={1.8} />
      <span data-problem={Boolean(problem)}>
        {sentTo !== false
          ? `Надіслали на ${sentTo} — відкрийте лист на компʼютері`
          : problem || 'Токен зручніше взяти з компʼютера'}
      </span>
      {sentTo === false && (
        <Button disabled={state === 'sending'} onClick={send}>
          {state === 'sending' && <GradientSpinner size={13} />}
          Посилання на пошту
        </Button>
      )}
    </div>
  )
}
