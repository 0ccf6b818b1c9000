import { ClipboardList, PackageCheck, X } from 'lucide-react'
import { useRef, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { useBriefState } from '@/core/useBriefState'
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
  const [bulk, setBulk] = useState<'all' | 'pack' | null>(null)
  const [note, setNote] = useBriefState('', NOTE_MS)
  const bar = useRef<HTMLElement>(null)
  const chosen = [...selection.values()]
  const reachable = Math.min(list.total, MOST_AT_ONCE)

  async function run(kind: 'all' | 'pack', failed: string, work: () => Promise<string>) {
    haptic(kind === 'pack')
    setBulk(kind)
    setNote('')
    setNote(await work().catch((problem) => `${failed}: ${errorText(problem)}`))
    setBulk(null)
  }
  async function selectAllByFilter() {
    const { items, total } = await readOrderRefs(scope, asked)
    // The bar has gone with its selection: these orders must not join the next one.
    if (!bar.current) return ''
    setSelection((known) => known && new Map([...known, ...items.map((one) => [mobileOrderKey(one), one] as const)]))
    return total > items.length ? `Обрано перші ${items.length} з ${total}: більше за раз не можна` : ''
  }
  const packSelected = async () => `Позначено «Запаковано»: ${await packOrders(chosen)} з ${chosen.length}`
  function handlePickList() {
    haptic()
    sheets.open('pickList', chosen)
  }

  return (
    <section ref={bar} className="ph-selection" aria-label="Обрані замовлення">
      <div className="ph-toolbar">
        <b className="ph-grow">Обрано {chosen.length}</b>
        {chosen.length < reachable && (
          <button
            type="button"
            className="ph-link"
            disabled={bulk !== null}
            onClick={() => run('all', 'Не вдалося обрати всі', selectAllByFilter)}
          >
            {bulk === 'all' ? 'Обираю…' : `Усі за фільтром · ${reachable}`}
          </button>
        )}
        <RoundButton label="Скинути вибір" onPress={() => setSelection(null)}>
          <X size={18} aria-hidden />
        </RoundButton>
      </div>
      <p role="status">{note}</p>
      <div className="ph-toolbar">
        <GlassButton
          isAccent
          disabled={chosen.length === 0 || bulk !== null}
          onClick={() => run('pack', 'Не вдалося позначити', packSelected)}
        >
          <PackageCheck size={17} aria-hidden />
          {bulk === 'pack' ? 'Позначаю…' : 'Запаковано'}
        </GlassButton>
        <GlassButton disabled={chosen.length === 0} onClick={handlePickList}>
          <ClipboardList size={17} aria-hidden />
          Комірнику
        </GlassButton>
      </div>
    </section>
  )
}
