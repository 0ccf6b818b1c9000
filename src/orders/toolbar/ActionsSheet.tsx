import { Landmark, Link2, ListChecks, Table2, Truck } from 'lucide-react'
import { sendEvent } from '@/core/events'
import { periodLabel } from '@/core/format'
import { ExportCsvButton } from '@/ui_kit/ExportCsvButton'
import { LGHeader } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import type { HeaderProps } from './OrdersHeader'

interface Props extends HeaderProps {
  open: boolean
  onClose: () => void
  onOpenBanks: () => void
  onReconcile: () => void
}

export default function ActionsSheet(props: Props) {
  const { open, onClose, onOpenBanks, view, onView, filters, hasBanks, bankCount, exportAddress } = props
  return (
    <LiquidGlassModal open={open} onClose={onClose} maxWidth={460}>
      <LGHeader title="Дії — Замовлення" onClose={onClose} />
      {/* biome-ignore lint/a11y/noStaticElementInteractions: whatever is pressed inside also closes the sheet */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: a button pressed by key clicks as well */}
      <div
        className="lg-body lg-sheet-actions"
        onClick={(event) => {
          if (event.target !== event.currentTarget) onClose()
        }}
      >
        {hasBanks && (
          <button type="button" className="lg-btn" onClick={onOpenBanks}>
            <Landmark size={16} aria-hidden="true" />
            Рахунки
            {bankCount > 0 && <b className="ord-count">{bankCount}</b>}
          </button>
        )}
        {props.hasMono && (
          <button type="button" className="lg-btn" onClick={props.onReconcile}>
            <ListChecks size={16} aria-hidden="true" />
            Звірка Mono
          </button>
        )}
        <ExportCsvButton
          url={exportAddress}
          size="sm"
          title={`Експортувати замовлення за ${periodLabel(filters.period)}`}
        />
        <button type="button" className="lg-btn" onClick={() => sendEvent('open-pick-links')}>
          <Link2 size={16} aria-hidden="true" />
          Посилання для комірника
        </button>
        {/* A saved view can bring the board, and a phone has no switch between the views. */}
        {view === 'kanban' && (
          <button type="button" className="lg-btn" onClick={() => onView('table')}>
            <Table2 size={16} aria-hidden="true" />
            Таблиця
          </button>
        )}
        {view === 'dropship' ? (
          <button type="button" className="lg-btn" onClick={() => onView('table')}>
            <Table2 size={16} aria-hidden="true" />
            Назад до замовлень
          </button>
        ) : (
          <button type="button" className="lg-btn" onClick={() => onView('dropship')}>
            <Truck size={16} aria-hidden="true" />
            Дропшипінг
          </button>
        )}
      </div>
    </LiquidGlassModal>
  )
}
