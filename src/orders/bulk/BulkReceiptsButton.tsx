import { useEffect, useState } from 'react'
import { NO_AUTO_KEYBOARD as IS_TOUCH } from '@/core/useIsMobile'
import { runReceipts } from '@/payments/receiptData'
import { forgetReceiptRun, useReceiptRun } from '@/payments/receiptRun'
import { GradientSpinner } from '@/ui_kit/spinners'
import './bulk.css'

/** Receipts for every delivered order that has none yet. */
export default function BulkReceiptsButton({ listUrl, count }: { listUrl: string; count: number }) {
  const run = useReceiptRun()
  const [isAsking, setAsking] = useState(false)
  useEffect(() => forgetReceiptRun, [])

  if (run && !run.isOver)
    return (
      <span className="ord-receipts" role="status" data-running>
        <GradientSpinner size="sm" /> Видаю чеки {run.done}/{run.total || count}…
      </span>
    )
  if (run) {
    const { issued, total, problems } = run
    const tone = problems.length > 0 ? 'warn' : 'good'
    return (
      <>
        <span className="ord-receipts" role="status" data-tone={tone} title={problems.join('\n')}>
          Видано {issued} з {total}
          {problems.length > 0 && ` · помилок ${problems.length}${IS_TOUCH ? '' : ' (наведіть, щоб побачити)'}`}
          <button type="button" className="kx-btn" onClick={forgetReceiptRun}>
            OK
          </button>
        </span>
        {IS_TOUCH && problems.length > 0 && <p className="ord-receipts-problems">{problems.join('\n')}</p>}
      </>
    )
  }
  if (isAsking)
    return (
      <span className="ord-receipts">
        Видати {count} фіскальних чеків?
        <button
          type="button"
          className="kx-btn primary"
          onClick={() => {
            setAsking(false)
            runReceipts(listUrl)
          }}
        >
          Так, видати
        </button>
        {/* biome-ignore lint/a11y/noAutofocus: the button that was pressed is gone, and a second Enter must issue nothing */}
        <button type="button" className="kx-btn" autoFocus onClick={() => setAsking(false)}>
          Ні
        </button>
      </span>
    )
  return (
    <button
      type="button"
      className="kx-chip"
      title="Видати фіскальний чек на всі доставлені замовлення без чека"
      onClick={() => setAsking(true)}
    >
      Видати всі · {count}
    </button>
  )
}
