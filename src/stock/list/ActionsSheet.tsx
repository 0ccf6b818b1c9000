import { DownloadCloud, FileSpreadsheet, Plane, ScanBarcode } from 'lucide-react'
import { dotted } from '@/core/format'
import { Button } from '@/ui_kit/Button'
import { Dialog } from '@/ui_kit/Dialog'
import type { MenuEntry } from '@/ui_kit/OverflowMenuButton'
import type { HeaderActions } from './StockHeader'
import { stockActions } from './stockActions'

/** On a phone it holds all that the header's buttons and menu do. */
export default function ActionsSheet({
  tools,
  incomingCount,
  onOpen,
  onSuppliers,
  onClose,
}: HeaderActions & { onClose: () => void }) {
  const { isEmpty, mayEdit, mayPull, pullIntoStock } = tools
  const entries: MenuEntry[] = [
    isEmpty && mayPull && { label: 'Підтягнути товари в склад', icon: DownloadCloud, onClick: pullIntoStock },
    mayEdit &&
      (isEmpty
        ? { label: 'Імпорт товарів з файлу', icon: FileSpreadsheet, onClick: () => onOpen({ kind: 'products-file' }) }
        : { label: 'Прийняти товар', icon: ScanBarcode, onClick: () => onOpen({ kind: 'intake' }) }),
    {
      label: dotted('В дорозі', incomingCount > 0 && String(incomingCount)),
      icon: Plane,
      onClick: () => onOpen({ kind: 'incoming' }),
    },
    ...stockActions(tools, onOpen, onSuppliers),
  ]
  const actions = entries.flatMap((entry) => (entry && !entry.divider ? [entry] : []))
  return (
    <Dialog title="Дії — Склад" maxWidth={460} onClose={onClose}>
      <div className="lg-body stock-sheet">
        {actions.map(({ label, icon: Icon, danger, onClick }) => (
          <Button
            key={label}
            size="lg"
            kind={danger ? 'danger' : undefined}
            onClick={() => {
              onClose()
              onClick()
            }}
          >
            {Icon && <Icon size={16} />} {label}
          </Button>
        ))}
      </div>
    </Dialog>
  )
}
