import { Printer } from 'lucide-react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { readMeestLabel } from '@/orders/carrierLabelData'
import { Button } from '@/ui_kit/Button'
import { showPdfs } from '@/ui_kit/pdfTabs'

/** The label of an order's Meest waybill. */
export default function MeestLabelButton({ orderId, compact = false }: { orderId: number; compact?: boolean }) {
  const { isBusy, write } = useWrite()
  async function print() {
    const job = { title: 'Наклейка Meest', name: `meest-${orderId}.pdf`, load: () => readMeestLabel(orderId) }
    await showPdfs([job], (_, problem) => {
      window.alert(`Наклейка Meest: ${errorText(problem, (status) => `HTTP ${status}`)}`)
    })
  }
  return (
    <Button
      icon={Printer}
      kind={compact ? 'ghost' : undefined}
      className={compact ? 'wb-small' : undefined}
      title="Наклейка Meest 100×100"
      isBusy={isBusy}
      busyLabel="…"
      onClick={() => write(print)}
    >
      Наклейка
    </Button>
  )
}
