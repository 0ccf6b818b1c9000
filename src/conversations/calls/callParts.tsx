/*
 * Holds the parts of a call that are shared between views: the look of its direction and the
 * button that orders an analysis.
 */
import { PhoneIncoming, PhoneMissed, PhoneOutgoing, Sparkles } from 'lucide-react'
import { ONLY_ONCE, useWrite, writeGuard } from '@/core/api/useWrite'
import { canSeePage } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { GradientSpinner } from '@/ui_kit/spinners'
import { type CallRecord, isAnswered } from '../call'
import { analyseCall } from '../callsData'
import './callParts.css'

/**
 * Outgoing calls are settled first, so "missed" is looked at for incoming ones alone, and an
 * unanswered outgoing call keeps its own label and colour.
 */
export function callDirectionStyle(call: CallRecord) {
  if (call.direction === 'out')
    return { Icon: PhoneOutgoing, label: isAnswered(call) ? 'Вихідний' : 'Вихідний · без відповіді', kind: 'out' }
  if (call.missed) return { Icon: PhoneMissed, label: 'Пропущений', kind: 'missed' }
  return { Icon: PhoneIncoming, label: 'Вхідний', kind: 'in' }
}

/** Each analysis is paid for, and the server may work on after its answer was given up or the page was left. */
const guard = writeGuard()

export function CallAiAnalyzeButton({ call, compact }: { call: CallRecord; compact?: boolean }) {
  // The guard lives outside the component, so it outlasts the button's unmounting; the call's id
  // is the key that tells one analysis from another.
  const { write, isBusy, error } = useWrite({ ...ONLY_ONCE, guard })
  // There is no button when the analysis exists, when its price is 0 or when the person may not
  // see calls.
  if (call.ai || !call.ai_price || !canSeePage('calls')) return null
  return (
    <span className="call-analyse" data-compact={compact || undefined}>
      <Button
        className="call-button"
        title="ШІ-розбір розмови: підсумок і дані замовлення"
        disabled={isBusy}
        onClick={() => write(() => analyseCall(call.id), { key: call.id })}
      >
        {isBusy ? <GradientSpinner size={12} /> : <Sparkles size={12} />}
        {isBusy ? 'Розбираю…' : compact ? 'Розбір' : 'Розібрати'}
      </Button>
      {error && <small role="alert">{error}</small>}
    </span>
  )
}
