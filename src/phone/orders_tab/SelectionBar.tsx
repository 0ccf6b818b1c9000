/*
 * Shows how many orders are chosen on the phone's orders tab and acts on them together: choose all
 * that match the filter, mark as packed, pass to the pick list, or drop the choice. The selection
 * is held by useOrdersView; the bar reads it and changes it through setSelection. Both requests go
 * through run, so one useWrite gives the busy state, the error and, by onDone, the note in the
 * status line.
 */
import { ClipboardList, PackageCheck, X } from 'lucide-react'
import { useRef } from 'react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { useBriefState } from '@/core/useBriefState'
import { tellPacked, withoutCanceled } from '@/orders/bulkWrites'
import { GlassButton, RoundButton } from '../controls'
import { mobileOrderKey } from '../format'
import { usePhone } from '../main/phoneContext'
import { haptic } from '../native'
import { packOrders, readOrderRefs } from './ordersData'
import type { Selection } from './useOrdersView'

const MOST_AT_ONCE = 500
const NOTE_MS = 3500

export function SelectionBar({ selection }: { selection: Selection }) {
  const { orders, sheets } = usePhone()
  const { scope, asked, list, setSelection } = orders
  const [note, setNote] = useBriefState('', NOTE_MS)
  const { write, isRunning, isBusy, error } = useWrite()
  const bar = useRef<HTMLElement>(null)
  const chosen = [...selection.values()]
  // Caps what the button offers: 1200 matching orders read as 500, 80 as 80. It sets the label and
  // helps decide whether the button is drawn; how many are added depends on the items the server
  // gives.
  const reachable = Math.min(list.total, MOST_AT_ONCE)
  const rows = list.rows ?? []
  // Counts the chosen among the loaded rows only: with 7 chosen and 4 of them loaded, the caption
  // says 4.
  const shown = rows.filter((order) => selection.has(mobileOrderKey(order))).length

  function run(key: 'all' | 'pack', failed: string, work: () => Promise<string>) {
    haptic(key === 'pack')
    setNote('')
    // Puts the failed action's name before the problem, since both actions share one error line.
    const named = (problem: unknown) => {
      throw new Error(`${failed}: ${errorText(problem)}`)
    }
    void write(() => work().catch(named), { key, onDone: setNote })
  }
  async function selectAllByFilter() {
    const { items, total } = await readOrderRefs(scope, asked)
    // The bar has gone with its selection: these orders must not join the next one.
    if (!bar.current) return ''
    // Works on the selection as it is after the read, not as it was at the tap. A null one stays
    // null; an order chosen before keeps its place in the Map, so nothing doubles.
    setSelection((known) => known && new Map([...known, ...items.map((one) => [mobileOrderKey(one), one] as const)]))
    return total > items.length ? `Обрано перші ${items.length} з ${total}: більше за раз не можна` : ''
  }
  async function packSelected() {
    // Only loaded rows can tell that they are packed; a chosen order that is not loaded counts as
    // unpacked below.
    const packed = new Set(list.rows?.filter((order) => order.packed).map(mobileOrderKey))
    const open = await withoutCanceled(chosen)
    const unpacked = open.filter((order) => !packed.has(mobileOrderKey(order)))
    // With nothing left in open no request is sent and the count is 0; otherwise packOrders
    // writes, patches the lists and gives the number changed.
    tellPacked(open.length > 0 ? await packOrders(open) : 0, chosen, unpacked)
    return ''
  }
  function handlePickList() {
    haptic()
    sheets.open('pickList', chosen)
  }

  return (
    <section ref={bar} className="ph-selection" aria-label="Обрані замовлення">
      <div className="ph-toolbar">
        <span className="ph-grow">
          <b>Обрано {chosen.length}</b> {/* Those of an earlier search stay chosen. */}
          {shown < chosen.length && <small className="ph-caption">показано {shown}</small>}
        </span>
        {(shown < rows.length || chosen.length < reachable) && (
          <button
            type="button"
            className="ph-link"
            disabled={isBusy}
            onClick={() => run('all', 'Не вдалося обрати всі', selectAllByFilter)}
          >
            {isRunning('all') ? 'Обираю…' : `Усі за фільтром · ${reachable}`}
          </button>
        )}
        <RoundButton label="Скинути вибір" onPress={() => setSelection(null)}>
          <X size={18} aria-hidden />
        </RoundButton>
      </div>
      <p role="status">{error ?? note}</p>
      <div className="ph-toolbar">
        <GlassButton
          isAccent
          disabled={chosen.length === 0 || isBusy}
          onClick={() => run('pack', 'Не вдалося позначити', packSelected)}
        >
          <PackageCheck size={17} aria-hidden />
          {isRunning('pack') ? 'Позначаю…' : 'Запаковано'}
        </GlassButton>
        <GlassButton disabled={chosen.length === 0} onClick={handlePickList}>
          <ClipboardList size={17} aria-hidden />
          Комірнику
        </GlassButton>
      </div>
    </section>
  )
}
