/*
 * Draws the head of the orders screen, in one form for wide screens and another for phones. Both
 * take the same props, change the period through `update` and the view through `onView`, and keep
 * for themselves just which window is open. The wide one spreads its actions over buttons and an
 * overflow menu; the phone one moves most of them into a sheet and renders the windows that the
 * sheet asks for.
 */
import { Columns3, Download, Link2, ListChecks, Plus, Table2, Truck, Zap } from 'lucide-react'
import { memo, useState } from 'react'
import { sendEvent, useKordyxEvent } from '@/core/events'
import { formatNumber, periodLabel } from '@/core/format'
import { useHandoff } from '@/core/handoff'
import { LazyDialog, LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { canDo } from '@/core/rights'
import { channelLabel, isChannel } from '@/core/vocab/channels'
import { BankAccountsButton } from '@/shops/BankAccountsButton'
import { Button } from '@/ui_kit/Button'
import { downloadCsvExport } from '@/ui_kit/ExportCsvButton'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { OverflowMenuButton } from '@/ui_kit/OverflowMenuButton'
import { PeriodPicker } from '@/ui_kit/PeriodPicker'
import { ScreenHeader } from '@/ui_kit/Screen'
import { changed, type OrderFilters } from '../list/filters'
import type { UpdateFilters, ViewMode } from '../list/useOrdersState'
import { bankAccountsPopover, monoReconcile } from '../screenParts'

/**
 * Dynamic imports keep the dialog and the sheet out of this module's own bundle. They stand at
 * module level so that a new render does not make a new loadable.
 */
const newOrderDialog = loadable(() => import('@/conversations/NewOrderDialog'))
const actionsSheet = loadable(() => import('./ActionsSheet'))

/**
 * Shared by both headers and extended by the actions sheet, which gets them all by spreading; a
 * prop added here reaches the sheet too.
 */
export interface HeaderProps {
  marketplace: string
  filters: OrderFilters
  update: UpdateFilters
  view: ViewMode
  onView: (view: ViewMode) => void
  /** Orders done in the period, and all that fit the filters; none before the first answers. */
  completed?: number
  total?: number
  /** While the answer for another one is awaited, it is the one before. */
  countedPeriod: string
  hasMono: boolean
  hasBanks: boolean
  /** Incoming payments that wait to be matched. */
  bankCount: number
  /** The orders of an export, in words. */
  exported: string
  /**
   * Used by the overflow menu here and by the export button of the sheet, so both download the
   * same selection.
   */
  exportAddress: string
  hasAutomations: boolean
}

/**
 * Until the first answer the two counts show as an ellipsis, so that an unknown number is not
 * taken for zero. The subtitle names `countedPeriod`, not the period just picked, because the
 * numbers beside it may still belong to the earlier one.
 */
export function OrdersHeader(props: HeaderProps) {
  const { marketplace, filters, update, view, onView, completed, total } = props
  const [isReconciling, setReconciling] = useState(false)
  const [isMaking, setMaking] = useState(false)
  // A marketplace that is no known channel is labelled as 'prom', since channelLabel is called
  // with known channels.
  const name = marketplace === 'all' ? 'Усі майданчики' : channelLabel(isChannel(marketplace) ? marketplace : 'prom')
  // The board is offered for a single marketplace and not for 'all'. The `as const` keeps the keys
  // as literals, which `onView` needs to accept them as view modes.
  const views = [
    ['table', 'Таблиця', Table2],
    ...(marketplace !== 'all' ? [['kanban', 'Канбан', Columns3] as const] : []),
    ['dropship', 'Дропшипінг', Truck],
  ] as const
  return (
    <ScreenHeader
      title="Замовлення"
      subtitle={
        <>
          {name} · <b>{completed === undefined ? '…' : formatNumber(completed, 0)}</b> виконаних з{' '}
          {total === undefined ? '…' : formatNumber(total, 0)} за {periodLabel(props.countedPeriod)}
        </>
      }
    >
      {views.length > 1 && <GlassSeg size="sm" ariaLabel="Вигляд" options={views} value={view} onChange={onView} />}
      <Period value={filters.period} update={update} />
      <BankAccountsButton isMobile={false} hasBanks={props.hasBanks} count={props.bankCount} />
      {props.hasMono && (
        <Button data-gb="mono-reconcile" onClick={() => setReconciling(true)}>
          <ListChecks size={15} strokeWidth={1.9} aria-hidden="true" />
          Звірка Mono
        </Button>
      )}
      {isReconciling && <LazyPart part={monoReconcile} onClose={() => setReconciling(false)} />}
      {isMaking && <NewOrder onClose={() => setMaking(false)} />}
      <OverflowMenuButton
        compact
        items={[
          { label: 'Нове замовлення', icon: Plus, onClick: () => setMaking(true) },
          canDo('bulk_export') && {
            label: `Експорт замовлень (CSV): ${name}, ${props.exported}`,
            icon: Download,
            // The address is read at the click, from the props of the latest render.
            onClick: () => downloadCsvExport(props.exportAddress),
          },
          { label: 'Посилання для комірника', icon: Link2, onClick: () => sendEvent('open-pick-links') },
          props.hasAutomations && { label: 'Автоматизації', icon: Zap, onClick: () => sendEvent('open-automations') },
        ]}
      />
    </ScreenHeader>
  )
}

/**
 * Creating an order and cancelling end alike here: the dialog is unmounted by its parent.
 */
const NewOrder = ({ onClose }: { onClose: () => void }) => (
  <LazyPart part={newOrderDialog} onClose={onClose} onCreated={onClose} />
)

/**
 * Memoised so that new counts or an opened window do not render the picker again; this holds as
 * long as `update` keeps its identity between renders.
 */
const Period = memo(function Period({ value, update }: { value: string; update: UpdateFilters }) {
  // The change is worked out from the filters current at that moment, not from those of the last
  // render, so a quick earlier change is not lost.
  return <PeriodPicker value={value} onChange={(period) => update((now) => changed(now, { period }))} />
})

export function PhoneHeader(props: HeaderProps) {
  const [isOpen, setOpen] = useState(false)
  const [isMaking, setMaking] = useState(false)
  // One state for both bank windows, so opening one replaces the other and they are never shown
  // together.
  const [bankWindow, setBankWindow] = useState<'accounts' | 'reconcile' | null>(null)
  const closeBankWindow = () => setBankWindow(null)
  // The windows can also be asked for from elsewhere. A request for the accounts is ignored
  // without banks; the reconciliation handoff has no such condition.
  useKordyxEvent('open-accounts', () => props.hasBanks && setBankWindow('accounts'))
  useHandoff('mono-reconcile', () => setBankWindow('reconcile'))
  // The view switch appears on the phone in dropshipping alone, as a quick way back; other changes
  // of view go through the sheet.
  const { filters, update, view, onView } = props
  return (
    <header className="ord-phone-head">
      <div>
        <h1>Замовлення</h1>
        <Button size="lg" aria-haspopup="dialog" onClick={() => setOpen(true)}>
          Дії
        </Button>
      </div>
      {view === 'dropship' && (
        <GlassSeg
          size="sm"
          ariaLabel="Вигляд"
          options={[
            ['table', 'Замовлення'],
            ['dropship', 'Дропшипінг'],
          ]}
          value={view}
          onChange={onView}
        />
      )}
      <Period value={filters.period} update={update} />
      <LazyDialog
        part={actionsSheet}
        {...props}
        open={isOpen}
        onClose={() => setOpen(false)}
        onNewOrder={() => setMaking(true)}
        onOpenBanks={() => setBankWindow('accounts')}
        onReconcile={() => setBankWindow('reconcile')}
      />
      {isMaking && <NewOrder onClose={() => setMaking(false)} />}
      {bankWindow === 'accounts' && <LazyPart part={bankAccountsPopover} onClose={closeBankWindow} />}
      {bankWindow === 'reconcile' && <LazyPart part={monoReconcile} onClose={closeBankWindow} />}
    </header>
  )
}
