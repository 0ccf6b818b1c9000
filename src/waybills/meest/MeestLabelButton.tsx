import { Printer } from 'lucide-react'
import { useState } from 'react'
import { errorText } from '@/core/api'
import { readMeestLabel } from '@/orders/carrierLabelData'
import { showPdfs } from '@/ui_kit/pdfTabs'

/** The label of an order's Meest waybill. */
export default function MeestLabelButton({ orderId, compact = false }: { orderId: number; compact?: boolean }) {
  const [isBusy, setBusy] = useState(false)
  async function handlePrint() {
    setBusy(true)
    const job = { title: 'Наклейка Meest', name: `meest-${orderId}.pdf`, load: () => readMeestLabel(orderId) }
    await showPdfs([job], (_, problem) => {
      window.alert(`Наклейка Meest: ${errorText(problem, (status) => `HTTP ${status}`)}`)
    })
    setBusy(false)
  }
  return (
    <button
      type="button"
      className={compact ? 'kx-btn ghost wb-small' : 'kx-btn'}
      title="Наклейка Meest 100×100"
      disabled={isBusy}
      onClick={handlePrint}
    >
      <Printer size={compact ? 13 : 15} aria-hidden="true" />
      {isBusy ? '…' : 'Наклейка'}
    </button>
  )
}
