import { useEffect, useState } from 'react'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { useDueReceipts } from '@/payments/dueReceipts'
import { runReceipts } from '@/payments/receiptData'
import { forgetReceiptRun, useReceiptRun } from '@/payments/receiptRun'
import { Button } from '@/ui_kit/Button'
import { GradientSpinner } from '@/ui_kit/spinners'
import type { OrdersAddress } from '../ordersContract'
import './bulk.css'

interface Props {
  listUrl: OrdersAddress
}

/** Receipts for every delivered order that has none yet. */
export default function BulkReceiptsButton({ listUrl }: Props) {
  const due = useDueReceipts(listUrl)
  if (due.count === 0) return null
  return (
    <div data-gb="orders-bulk-receipts">
      <ReceiptRun listUrl={listUrl} {...due} />
    </div>
  )
}

function ReceiptRun({ listUrl, pageUrl, count, told, hasFurtherPages }: Props & ReturnType<typeof useDueReceipts>) {
  const run = useReceiptRun()
  /** Other filters have other receipts: that question is a new one. */
  const [askedOf, setAskedOf] = useState<OrdersAddress | null>(null)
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
          {problems.length > 0 && ` · помилок ${problems.length}${NO_AUTO_KEYBOARD ? '' : ' (наведіть, щоб побачити)'}`}
          <Button onClick={forgetReceiptRun}>OK</Button>
        </span>
        {NO_AUTO_KEYBOARD && problems.length > 0 && <p className="ord-receipts-problems">{problems.join('\n')}</p>}
      </>
    )
  }
  if (askedOf === listUrl)
    return (
      <span className="ord-receipts">
        Видати {hasFurtherPages && 'перші '}
        {count} фіскальних чеків? {told}
        <Button
          kind="primary"
          onClick={() => {
            setAskedOf(null)
            runReceipts(pageUrl)
          }}
        >
          Так, видати
        </Button>
        {/* The button that was pressed is gone, and a second Enter must issue nothing. */}
        <Button autoFocus onClick={() => setAskedOf(null)}>
          Ні
        </Button>
      </span>
    )
  return (
    <button
      type="button"
      className="kx-chip"
      title="Видати фіскальний чек на всі доставлені замовлення без чека"
      onClick={() => setAskedOf(listUrl)}
    >
      Видати всі · {count}
    </button>
  )
}
