/*
 * Shows what the analysis of a call gave: intent and summary, the order that was heard, the next
 * step, and the transcript behind a button. Apart from the summary, a part appears only when its
 * field is filled, and without an analysis nothing is rendered.
 */
import { ChevronDown, Sparkles } from 'lucide-react'
import { type MouseEvent, useState } from 'react'
import { type CallAiAnalysis, heardOrderText, MANAGER_ROLE } from './call'
import './CallAiSummary.css'

export function CallAiSummary({ ai }: { ai: CallAiAnalysis | null | undefined }) {
  const [isOpen, setOpen] = useState(false)
  // Must stay below useState: a hook after this return would be skipped until an analysis arrives,
  // and React needs the same hooks in every render.
  if (!ai) return null
  const { intent, summary, order, next_action, transcript } = ai

  function handleToggle(event: MouseEvent) {
    // React handlers on the elements around this one don't get the click, so unfolding the
    // transcript sets off nothing else.
    event.stopPropagation()
    setOpen(!isOpen)
  }
  // The length is compared with 0 because a bare 0 would be drawn as text; a missing transcript
  // fails the comparison too, so the list can't be opened without one.
  return (
    <div className="call-ai">
      <Sparkles size={14} aria-hidden />
      <div>
        <p>
          {intent && <b>{`${intent.charAt(0).toUpperCase()}${intent.slice(1)}. `}</b>}
          {summary}
        </p>
        {order && <p>{heardOrderText(order)}</p>}
        {next_action && <p className="call-ai-next">Далі: {next_action}</p>}
        {transcript?.length > 0 && (
          <button type="button" aria-expanded={isOpen} onClick={handleToggle}>
            Розмова
            <ChevronDown size={13} />
          </button>
        )}
        {isOpen && (
          <ol className="kx-scroll-thin">
            {transcript.map(({ role, text }, turn) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a transcript never changes
              <li key={turn}>
                <b data-own={role === MANAGER_ROLE || undefined}>{role || 'Учасник'}</b>: {text}
              </li>
            ))}
          </ol>
        )}
      </div>
    </div>
  )
}
