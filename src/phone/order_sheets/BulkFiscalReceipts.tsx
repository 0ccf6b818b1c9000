/*
 * Offers to issue the fiscal receipts due in one list of orders and shows how the run goes. With
 * no run it draws nothing at a zero count, otherwise a button, then a question whose answer starts
 * the run. A run takes the place of both, first as progress and then as a result that stays until
 * it is dismissed.
 */
import { ReceiptText } from 'lucide-react'
import { useState } from 'react'
import type { OrdersAddress } from '@/orders/ordersContract'
import { useDueReceipts } from '@/payments/dueReceipts'
import { forgetReceiptRun, runReceiptsOf, useReceiptRun } from '@/payments/receiptRun'
import { GlassButton, PrimaryButton } from '../controls'
import { haptic } from '../native'
import { tap } from '../screen_kit/pieces'
import { PHONE_ORDERS } from '../screen_kit/workData'

interface Props {
  /** The run goes by this list alone, and so does the count that it asks about. */
  listUrl: OrdersAddress
  shopId?: number | null
  onDone?: () => void
}

export function BulkFiscalReceipts({ listUrl, shopId, onDone }: Props) {
  const { count, told, pageUrl } = useDueReceipts(listUrl, shopId ?? undefined)
  const run = useReceiptRun()
  /** Another ФОП or filter has other receipts: that question is a new one. */
  const [askedOf, setAskedOf] = useState<string | null>(null)
  // The question is kept as the subject it was asked about, so another shop or list no longer
  // equals `askedOf` and the plain button is back without an effect to reset it.
  const subject = `${shopId} ${listUrl}`

  async function start() {
    haptic(true)
    // Cleared before the run, so that the question does not stand open again once the run is
    // forgotten.
    setAskedOf(null)
    await runReceiptsOf(PHONE_ORDERS, pageUrl, { shopId: shopId ?? undefined, numberSign: '№' })
    onDone?.()
  }

  if (run) {
    const { isOver, done, total, issued, problems } = run
    if (!isOver)
      return (
        <p className="ph-notice pw-receipts" data-tone="green" role="status">
          Видаю чеки… {done} з {total}
        </p>
      )
    // At most five problems are written out: with 7 of them the count says 7 and five lines
    // follow.
    return (
      <div className="ph-notice ph-stack pw-receipts" data-tone={problems.length > 0 ? 'amber' : 'green'} role="status">
        Видано {issued} з {total}
        {problems.length > 0 && `, помилок: ${problems.length}`}
        {problems.slice(0, 5).map((problem) => (
          <small key={problem} data-ink="red">
            {problem}
          </small>
        ))}
        <GlassButton onClick={forgetReceiptRun}>Гаразд</GlassButton>
      </div>
    )
  }
  if (count === 0) return null
  if (askedOf !== subject)
    return (
      <PrimaryButton onClick={tap(() => setAskedOf(subject))}>
        <ReceiptText size={18} /> Видати всі чеки ({count})
      </PrimaryButton>
    )
  return (
    <div className="ph-notice ph-stack pw-receipts" data-tone="green">
      Видати фіскальні чеки на {count} замовл.? Чеки йдуть у податкову — скасувати їх не можна, лише видати повернення.
      <small>{told}</small>
      <div className="ph-two">
        <GlassButton isAccent onClick={start}>
          Видати
        </GlassButton>
        <GlassButton onClick={tap(() => setAskedOf(null))}>Скасувати</GlassButton>
      </div>
    </div>
  )
}
