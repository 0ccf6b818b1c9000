import { Printer } from 'lucide-react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { groupJob } from '@/orders/carrierLabelData'
import { ownLabel } from '@/orders/labelGroups'
import type { OrderDetail } from '@/orders/order'
import { Button } from '@/ui_kit/Button'
import { showPdfs } from '@/ui_kit/pdfTabs'

interface Props {
  order: Pick<OrderDetail, 'id' | 'ttn' | 'raw'>
  compact?: boolean
}
/** The label of a carrier that gives them one by one; nothing where it gives none. */
export default function CarrierLabelButton({ order, compact = false }: Props) {
  const { isBusy, write } = useWrite()
  const label = ownLabel(order)
  if (!label) return null
  const print = () =>
    showPdfs([groupJob(label)], (_, problem) => {
      window.alert(`${label.title}: ${errorText(problem, (status) => `HTTP ${status}`)}`)
    })
  return (
    <Button
      icon={Printer}
      kind={compact ? 'ghost' : undefined}
      className={compact ? 'wb-small' : undefined}
      title={label.title}
      isBusy={isBusy}
      busyLabel="…"
      onClick={() => write(print)}
    >
      Наклейка
    </Button>
  )
}
