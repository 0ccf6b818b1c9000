/*
 * Shows the phone's order actions as large buttons in a modal sheet. The sheet holds no state:
 * buttons call back to the parent, switch the view or send an event, and a click handler around
 * them all closes the sheet afterwards. Which buttons appear depends on the connected banks, on
 * Mono and on the current view.
 */
import { Landmark, Link2, ListChecks, Plus, Table2, Truck } from 'lucide-react'
import { sendEvent } from '@/core/events'
import { canDo } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { ExportCsvButton } from '@/ui_kit/ExportCsvButton'
import { LGHeader } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import type { HeaderProps } from './OrdersHeader'

/**
 * The header's own props are passed through whole; the callbacks added here open windows that the
 * parent renders, so they outlive the sheet that closes on the same press.
 */
interface Props extends HeaderProps {
  open: boolean
  onClose: () => void
  onNewOrder: () => void
  onOpenBanks: () => void
  onReconcile: () => void
}

export default function ActionsSheet(props: Props) {
  // From the table the sheet offers dropshipping; from the board, both the table and dropshipping;
  // from dropshipping, just the way back to the table.
  const { open, onClose, onOpenBanks, view, onView, hasBanks, bankCount, exportAddress } = props
  return (
    <LiquidGlassModal open={open} onClose={onClose} maxWidth={460}>
      <LGHeader title="Дії — Замовлення" onClose={onClose} />
      {/* biome-ignore lint/a11y/noStaticElementInteractions: whatever is pressed inside also closes the sheet */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: a button pressed by key clicks as well */}
      <div
        className="lg-body lg-sheet-actions"
        onClick={(event) => {
          // A click bubbles here after the button's own handler has run, so the action comes first
          // and closing second. A press on the bare gap between the buttons has this box itself as
          // its target and leaves the sheet open.
          if (event.target !== event.currentTarget) onClose()
        }}
      >
        <Button icon={Plus} size="lg" onClick={props.onNewOrder}>
          Нове замовлення
        </Button>
        {hasBanks && (
          <Button icon={Landmark} size="lg" onClick={onOpenBanks}>
            Рахунки
            {bankCount > 0 && <b className="ord-count">{bankCount}</b>}
          </Button>
        )}
        {props.hasMono && (
          <Button icon={ListChecks} size="lg" onClick={props.onReconcile}>
            Звірка Mono
          </Button>
        )}
        <ExportCsvButton url={exportAddress} size="sm" title={`Експортувати замовлення за ${props.exported}`} />
        {canDo('bulk_export') && <p className="kx-hint">Експорт візьме замовлення за {props.exported}.</p>}
        <Button icon={Link2} size="lg" onClick={() => sendEvent('open-pick-links')}>
          Посилання для комірника
        </Button>
        {/* A saved view can bring the board, and a phone has no switch between the views. */}
        {view === 'kanban' && (
          <Button icon={Table2} size="lg" onClick={() => onView('table')}>
            Таблиця
          </Button>
        )}
        {view === 'dropship' ? (
          <Button icon={Table2} size="lg" onClick={() => onView('table')}>
            Назад до замовлень
          </Button>
        ) : (
          <Button icon={Truck} size="lg" onClick={() => onView('dropship')}>
            Дропшипінг
          </Button>
        )}
      </div>
    </LiquidGlassModal>
  )
}
