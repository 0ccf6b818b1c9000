import { DownloadCloud, FileSpreadsheet, Plane, ScanBarcode } from 'lucide-react'
import { useState } from 'react'
import { dotted } from '@/core/format'
import { Button } from '@/ui_kit/Button'
import { Dialog } from '@/ui_kit/Dialog'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { type MenuEntry, OverflowMenuButton } from '@/ui_kit/OverflowMenuButton'
import type { OpenDialog } from './StockDialogs'
import { stockActions } from './stockActions'
import type { StockTools } from './useStockTools'

interface Props {
  isMobile: boolean
  tools: StockTools
  incomingCount: number
  onOpen: (dialog: OpenDialog) => void
  /** Missing where the suppliers' page is closed to this person. */
  onSuppliers?: () => void
}
const SECTIONS = [
  ['stock', 'Залишки'],
  ['suppliers', 'Постачальники'],
] as const

export const CountBadge = ({ count }: { count: number }) => count > 0 && <b className="stock-badge">{count}</b>

export function StockHeader(props: Props) {
  const { isMobile, onSuppliers } = props
  return (
    <header className="kx-screen-head stock-head">
      <h1>Склад</h1>
      {onSuppliers && (
        <GlassSeg
          size="sm"
          ariaLabel="Розділ"
          options={SECTIONS}
          value="stock"
          onChange={(section) => section === 'suppliers' && onSuppliers()}
        />
      )}
      <span className="stock-head-tools">{isMobile ? <ActionsSheet {...props} /> : <Buttons {...props} />}</span>
    </header>
  )
}

const Buttons = ({ tools, incomingCount, onOpen, onSuppliers }: Props) => (
  <>
    <Button
      icon={Plane}
      title="Товар в дорозі — закупки в очікуванні, оприбуткування на склад"
      onClick={() => onOpen({ kind: 'incoming' })}
    >
      В дорозі <CountBadge count={incomingCount} />
    </Button>
    {tools.mayEdit && tools.isEmpty && (
      <Button
        icon={FileSpreadsheet}
        title="Завантажити свої товари з Excel/CSV (вигрузка з CRM чи обліку)"
        onClick={() => onOpen({ kind: 'products-file' })}
      >
        Імпорт з файлу
      </Button>
    )}
    {tools.mayEdit && !tools.isEmpty && (
      <Button
        icon={ScanBarcode}
        kind="primary"
        title="Прийняти товар на склад: сканер штрих-коду або пошук — +кількість"
        onClick={() => onOpen({ kind: 'intake' })}
      >
        Прийняти товар
      </Button>
    )}
    {tools.isEmpty && tools.mayPull && (
      <Button
        icon={DownloadCloud}
        kind="primary"
        isBusy={tools.isPulling}
        busyLabel="Підтягую…"
        title="Створити склад з усіх артикулів Prom і Розетки"
        onClick={tools.pullIntoStock}
      >
        Підтягнути товари в склад
      </Button>
    )}
    <OverflowMenuButton compact items={stockActions(tools, onOpen, onSuppliers)} />
  </>
)

function ActionsSheet({ tools, incomingCount, onOpen, onSuppliers }: Props) {
  const [isOpen, setOpen] = useState(false)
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
    <>
      <Button onClick={() => setOpen(true)}>
        Дії <CountBadge count={incomingCount} />
      </Button>
      {isOpen && (
        <Dialog title="Дії — Склад" maxWidth={460} onClose={() => setOpen(false)}>
          <div className="lg-body stock-sheet">
            {actions.map(({ label, icon: Icon, danger, onClick }) => (
              <Button
                key={label}
                size="lg"
                kind={danger ? 'danger' : undefined}
                onClick={() => {
                  setOpen(false)
                  onClick()
                }}
              >
                {Icon && <Icon size={16} />} {label}
              </Button>
            ))}
          </div>
        </Dialog>
      )}
    </>
  )
}
