import { useEffect, useState } from 'react'
import { GradientSpinner } from '@/ui_kit/spinners'
import { forgetReceiptRun, runReceipts, useReceiptRun } from './receiptRun'
import './bulk.css'

/** Receipts for every delivered order that has none yet. */
export default function BulkReceiptsButton({ listUrl, count }: { listUrl: string; count: number }) {
  const run = useReceiptRun()
  const [isAsking, setAsking] = useState(false)
  useEffect(() => forgetReceiptRun, [])

  if (run && !run.isOver)
    return (
      <span className="ord-receipts" role="status">
        <GradientSpinner size="sm" /> Видаю чеки {run.done}/{run.total || count}…
      </span>
    )
  if (run) {
    const { issued, total, problems } = run
    return (
      <span
        className="ord-receipts"
        role="status"
        data-tone={problems.length ? 'warn' : 'good'}
        title={problems.join('\n')}
      >
        Видано {issued} з {total}
        {problems.length > 0 && ` · помилок ${problems.length} (наведіть, щоб побачити)`}
        <button type="button" className="kx-btn" onClick={forgetReceiptRun}>
          OK
        </button>
      </span>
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
        <button type="button" className="kx-btn" onClick={() => setAsking(false)}>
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
