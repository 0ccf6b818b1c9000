/*
 * Lists the calls with one phone number, each with its recording and AI summary. The state from
 * `useRecordings` is shared by all rows, and through it the button in a row's header works with
 * the player below.
 */
import { Phone } from 'lucide-react'
import { useHasTelephony } from '@/core/shop'
import { callTitle, formatCallDuration } from '@/core/vocab/calls'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { CallAiSummary } from './CallAiSummary'
import { formatCallTime, isAnswered } from './call'
import { CallAiAnalyzeButton } from './calls/callParts'
import { usePhoneCalls } from './callsData'
import { RecordingButton, RecordingPlayer, useRecordings } from './recordings'

/**
 * Limits the rows, not the heading: of 14 calls received the heading says 14 and ten are drawn.
 */
const SHOWN = 10

/** The latest calls with one number; nothing where there were none. */
export default function PhoneCallsList({ phone }: { phone: string }) {
  const { data: calls, error, mutate } = usePhoneCalls(phone)
  const hasTelephony = useHasTelephony()
  const recordings = useRecordings()
  // A failure is shown only while no calls have been read. After a good answer the old list stays,
  // and a shop without telephony sees nothing.
  if (!calls && error && hasTelephony)
    return (
      <ReadProblem className="kx-hint" onRetry={mutate}>
        Не вдалося завантажити дзвінки.
      </ReadProblem>
    )
  // Covers the first loading too, when `calls` is still undefined.
  if (!calls?.connected || calls.items.length === 0) return null
  // Only an incoming call that nobody answered is marked as missed, and a length of 0 seconds is
  // left out.
  return (
    <section className="phone-calls" aria-label="Дзвінки покупця">
      <h4>Дзвінки · Binotel ({calls.items.length})</h4>
      {calls.items.slice(0, SHOWN).map((call) => (
        <article key={call.id}>
          <header>
            <b data-missed={(call.direction === 'in' && !isAnswered(call)) || undefined}>
              <Phone size={13} />
              {callTitle(call)}
            </b>
            <time>{formatCallTime(call.started_at)}</time>
            {call.billsec > 0 && <span>{formatCallDuration(call.billsec)}</span>}
            {call.employee && <span>· {call.employee}</span>}
            <div>
              <CallAiAnalyzeButton call={call} />
              <RecordingButton call={call} recordings={recordings} />
            </div>
          </header>
          <RecordingPlayer call={call} recordings={recordings} />
          <CallAiSummary ai={call.ai} />
        </article>
      ))}
    </section>
  )
}
