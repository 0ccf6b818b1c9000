/*
 * Asks the server how a template draft would read and captions the answer by whether an order fits
 * its filters. The request function changes with the text or filters, useLateAnswer gets it with
 * the pause, and its answer feeds both caption and text.
 */
import { useCallback } from 'react'
import { useLateAnswer } from '@/core/api/useLateAnswer'
import type { ChatTemplateDraft, ViberPreviewAnswer } from '../chatTemplate'
import { previewTemplate } from './textsData'

const PAUSE_MS = 400

function captionOf({ order_id, matches, reasons, shown_matches, shown_order_id }: ViberPreviewAnswer): string {
  if (order_id === null) return 'Замовлень ще немає, перегляд зʼявиться після першого.'
  if (matches) return `Підходить до замовлення №${order_id}`
  const shown = shown_matches ? ` Показано на №${shown_order_id}, яке підходить.` : ''
  return `До останнього замовлення №${order_id} не підходить: ${reasons.join('; ')}.${shown}`
}

/** The text as a buyer would get it. After a failed request the last preview stays. */
export function ViberPreview({ draft }: { draft: ChatTemplateDraft }) {
  const { text, viber_statuses, viber_payments, viber_carriers } = draft
  // Depends on the four fields sent, not on draft, so a change of label or viber_on alone keeps
  // the same function.
  const ask = useCallback(
    () => previewTemplate({ text, viber_statuses, viber_payments, viber_carriers }),
    [text, viber_statuses, viber_payments, viber_carriers],
  )
  const { answer: preview } = useLateAnswer(ask, PAUSE_MS)
  if (!preview) return null
  // React would write false as data-fits="false", which a bare [data-fits] selector still matches;
  // undefined leaves the attribute out.
  return (
    <figure className="texts-answer" data-fits={preview.matches || undefined}>
      <figcaption className="settings-quiet">{captionOf(preview)}</figcaption>
      {preview.text && <p className="settings-lines">{preview.text}</p>}
    </figure>
  )
}
