import { DownloadCloud, FileSpreadsheet, Plane, ScanBarcode } from 'lucide-react'
import { useState } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { Button } from '@/ui_kit/Button'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { OverflowMenuButton } from '@/ui_kit/OverflowMenuButton'
import { SharedStockBar } from '../SharedStockBar'
import { actionsSheet } from '../screenParts'
import { refreshStock } from '../stockData'
import type { OpenDialog } from './StockDialogs'
import { stockActions } from './stockActions'
import type { StockTools } from './useStockTools'

export interface HeaderActions {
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

export function StockHeader({ isMobile, ...actions }: HeaderActions & { isMobile: boolean }) {
  const { onSuppliers } = actions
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
      <SharedStockBar onChanged={refreshStock} />
      <span className="stock-head-tools">{isMobile ? <ActionsButton {...actions} /> : <Buttons {...actions} />}</span>
    </header>
  )
}

const Buttons = ({ tools, incomingCount, onOpen, onSuppliers }: HeaderActions) => (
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

function ActionsButton(actions: HeaderActions) {
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <Button onClick={() => setOpen(true)}>
        Дії <CountBadge count={actions.incomingCount} />
      </Button>
      {isOpen && <LazyPart part={actionsSheet} {...actions} onClose={() => setOpen(false)} />}
    </>
  )
}
