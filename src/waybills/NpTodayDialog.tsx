import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import type { EventDialogProps } from '@/core/shell'
import { carrierWords, groupJob, npLabelJob } from '@/orders/carrierLabelData'
import { labelGroups, type PrintedOrder } from '@/orders/labelGroups'
import { AnimatedCheck } from '@/ui_kit/AnimatedCheck'
import { Button } from '@/ui_kit/Button'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { showPdfs } from '@/ui_kit/pdfTabs'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { NpLogo } from './form/NpLogo'
import { NpDraftRow, TodayWaybillRow } from './today/rows'
import { useTodaySelection } from './today/useTodaySelection'
import { useNpDrafts, useTodayWaybills } from './waybillData'
import type { TodayWaybill } from './waybillsContract'
import './waybills.css'
import './today/NpTodayDialog.css'

const isEvery = (numbers: readonly string[], selected: ReadonlySet<string>) =>
  numbers.length > 0 && numbers.every((number) => selected.has(number))

/** Nova Poshta prints its own alone. */
const isByOther = (waybill: TodayWaybill): waybill is TodayWaybill & PrintedOrder =>
  Boolean(waybill.print) && waybill.print !== 'np'

/** The day's waybills, and drafts of the Nova Poshta cabinets, to be printed in one go. */
export default function NpTodayDialog({ onClose }: Pick<EventDialogProps<'open-ttn-today'>, 'onClose'>) {
  const today = useTodayWaybills()
  return (
    <Dialog
      icon={NpLogo}
      accent="none"
      title="ТТН за сьогодні"
      subtitle={today.data && `${today.data.items?.length ?? 0} накладних · виберіть для друку`}
      maxWidth={680}
      onClose={onClose}
    >
      {(close) => <Waybills today={today} onClose={close} />}
    </Dialog>
  )
}

function Waybills({ today, onClose }: { today: ReturnType<typeof useTodayWaybills>; onClose: () => void }) {
  const waybills = today.data?.items ?? []
  const numbers = waybills.map(({ ttn }) => ttn)
  const printed = waybills.filter(({ ttn_printed }) => ttn_printed)
  const fresh = waybills.filter((waybill) => !printed.includes(waybill))
  // Whoever prints them all would pay for the way there and back of a parcel that nobody wants.
  const freshNumbers = fresh.filter(({ asks_to_cancel }) => !asks_to_cancel).map(({ ttn }) => ttn)
  const cabinet = useNpDrafts()
  const drafts = (cabinet.data?.items ?? []).filter((draft) => draft.is_draft)
  const draftNumbers = drafts.map(({ number }) => number)
  const { selected: ticked, toggle, select } = useTodaySelection(freshNumbers)
  // A deleted draft has no row left to untick, and would make the whole print fail.
  const selected = new Set([...numbers, ...draftNumbers].filter((number) => ticked.has(number)))
  const [isPrinting, setPrinting] = useState(false)
  const isAll = isEvery(freshNumbers, selected)
  const areDrafts = isEvery(draftNumbers, selected)

  const listOf = (rows: typeof waybills) => (
    <ul className="today-list">
      {rows.map((waybill) => (
        <TodayWaybillRow key={waybill.ttn} waybill={waybill} isSelected={selected.has(waybill.ttn)} onToggle={toggle} />
      ))}
    </ul>
  )

  async function printSelectedNpWaybills() {
    if (selected.size === 0 || isPrinting) return
    setPrinting(true)
    const others = waybills.filter(isByOther).filter(({ ttn }) => selected.has(ttn))
    const ofNp = [...selected].filter((number) => !others.some(({ ttn }) => ttn === number))
    const jobs = [...(ofNp.length > 0 ? [npLabelJob(ofNp)] : []), ...labelGroups(others).map(groupJob)]
    await showPdfs(jobs, (_job, problem) => window.alert(`Помилка: ${carrierWords(problem)}`))
    setPrinting(false)
  }
  const toggleDrafts = () =>
    select(
      areDrafts
        ? [...selected].filter((number) => !draftNumbers.includes(number))
        : [...new Set([...selected, ...draftNumbers])],
    )

  return (
    <>
      <div className="today-body">
        {!today.data && !today.error && <p className="today-state">Завантаження…</p>}
        {!today.data && today.error && (
          <ReadProblem className="today-state" onRetry={today.mutate}>
            {errorText(today.error)}
          </ReadProblem>
        )}
        {today.data && numbers.length === 0 && <p className="today-state">Сьогодні ТТН ще не виписували</p>}
        {fresh.length > 0 && (
          <>
            {/* biome-ignore lint/a11y/useKeyWithClickEvents: the tick inside is a button, and its press comes up to here */}
            {/* biome-ignore lint/a11y/noStaticElementInteractions: the same */}
            <div className="today-all" onClick={() => select(isAll ? [] : freshNumbers)}>
              <AnimatedCheck checked={isAll} title={isAll ? 'Зняти виділення' : 'Виділити всі'} />
              Виділити всі ({freshNumbers.length})
            </div>
            {listOf(fresh)}
          </>
        )}
        {printed.length > 0 && (
          <>
            <div className="today-caption">
              <h3>Вже надруковані · {printed.length}</h3>
            </div>
            {listOf(printed)}
          </>
        )}
        {cabinet.error && !cabinet.data && (
          <ReadProblem className="today-state" onRetry={cabinet.mutate}>
            Чернетки не завантажились. {errorText(cabinet.error)}
          </ReadProblem>
        )}
        {drafts.length > 0 && (
          <>
            <div className="today-caption">
              <h3>Чернетки з НП кабінету · {drafts.length}</h3>
              <button type="button" className="wb-link" onClick={toggleDrafts}>
                {areDrafts ? 'Зняти всі' : 'Виділити всі'}
              </button>
            </div>
            <ul className="today-list">
              {drafts.map((draft) => (
                <NpDraftRow key={draft.ref} draft={draft} isSelected={selected.has(draft.number)} onToggle={toggle} />
              ))}
            </ul>
          </>
        )}
      </div>
      <DialogFooter>
        <span>Обрано: {selected.size}</span>
        <Button size="lg" onClick={onClose}>
          Скасувати
        </Button>
        <Button size="lg" kind="primary" disabled={selected.size === 0 || isPrinting} onClick={printSelectedNpWaybills}>
          Друк PDF ({selected.size})
        </Button>
      </DialogFooter>
    </>
  )
}
