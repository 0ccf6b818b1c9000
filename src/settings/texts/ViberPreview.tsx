import { useEffect, useState } from 'react'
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
  const [preview, setPreview] = useState<ViberPreviewAnswer>()
  useEffect(() => {
    let isLatest = true
    const timer = setTimeout(async () => {
      const answer = await previewTemplate({ text, viber_statuses, viber_payments, viber_carriers }).catch(() => null)
      if (answer && isLatest) setPreview(answer)
    }, PAUSE_MS)
    return () => {
      isLatest = false
      clearTimeout(timer)
    }
  }, [text, viber_statuses, viber_payments, viber_carriers])
  if (!preview) return null
  return (
    <figure className="texts-answer" data-fits={preview.matches || undefined}>
      <figcaption className="settings-quiet">{captionOf(preview)}</figcaption>
      {preview.text && <p className="settings-lines">{preview.text}</p>}
    </figure>
  )
}
