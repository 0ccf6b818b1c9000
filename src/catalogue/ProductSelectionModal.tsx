/*
 * Lets the user tick which marketplace products are kept, and saves only the difference from what
 * is stored. Rows arrive in pages that follow the filters, while the ticks gather in `changes` by
 * product key, so they survive a change of search or filter. A row's state, the counter and the
 * difference to save are all worked out from the stored selection with `changes` laid over it.
 * Nothing reaches the server until the form is submitted.
 */
import { ListChecks } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { formatNumber } from '@/core/format'
import { useDebounced } from '@/core/useDebounced'
import { Button } from '@/ui_kit/Button'
import { FormDialog } from '@/ui_kit/FormDialog'
import { Note } from '@/ui_kit/Note'
import { SearchBox } from '@/ui_kit/SearchBox'
import { SelectionFilterRow } from './selection/SelectionFilterRow'
import { SelectionList } from './selection/SelectionList'
import { readSelectionKeys, saveSelection } from './selection/selectionData'
import { useSelectionPages } from './selection/useSelectionPages'
import { useStoredSelection } from './selection/useStoredSelection'
import { type SelectionChanges, selectionCounts, selectionDifference, type TrackedProductItem } from './trackedProducts'
import './selection/selection.css'

interface Props {
  /**
   * Only the starting value of the shop filter: the user can change it, and a later change of this
   * prop has no effect.
   */
  initialShopId?: number
  zIndex?: number
  onSaved?: () => void
  onClose: () => void
}

/** Which of the marketplaces' products the stock keeps. Mount it while it is open. */
export default function ProductSelectionModal({ initialShopId, zIndex = 1600, onSaved, onClose }: Props) {
  const [text, setText] = useState('')
  const [place, setPlace] = useState({ shop_id: String(initialShopId ?? ''), marketplace: '' })
  // The text waits 300 ms after the last keystroke, while the shop and marketplace apply at once.
  const filters = { ...place, q: useDebounced(text.trim(), 300) }
  // Empty strings are falsy, so the list counts as unfiltered only when the shop, marketplace and
  // text are all blank.
  const isFiltered = Object.values(filters).some(Boolean)
  const pages = useSelectionPages(filters)
  const stored = useStoredSelection()
  // Holds only the products touched in this dialog, with the state wanted for each.
  const [changes, setChanges] = useState<SelectionChanges>(new Map())
  const { write, isBusy, error } = useWrite({ otherwise: 'Помилка' })

  // The user's tick comes first, then the stored state, then the value that came with the row.
  // `??` is essential: false is a real answer, and with `||` a product just unticked would fall
  // back to its stored true.
  const isOn = ({ key, included }: TrackedProductItem) => changes.get(key) ?? stored.states.get(key) ?? included
  // Later entries win in a Map, so a key that was true and is changed to false ends as false. A
  // new Map is built because React wouldn't notice a change made inside the old one.
  const change = (keys: readonly string[], to: boolean) =>
    setChanges((before) => new Map([...before, ...keys.map((key) => [key, to] as const)]))
  // Ticks or unticks everything the filters find, including rows not yet loaded, by reading all
  // their keys first. `write` is used here for its busy state and error only; the result goes into
  // `changes` and isn't saved. If the read fails, no tick changes.
  function changeAllFound(to: boolean) {
    const readKeys = async () => (await readSelectionKeys(filters)).map(([key]) => key)
    void write(async () => change(await readKeys(), to), { key: 'all' })
  }

  // What is found must be what is seen: a search that has just been typed would else switch all that the last one found.
  const isSettled = filters.q === text.trim() && !isBusy

  // Without the stored keys there is nothing to count, and the line shows "…" instead of a wrong
  // number.
  const counts = stored.keys && selectionCounts(stored.keys, changes)
  // Until the stored keys are read, the difference is taken against an empty list and can't be
  // relied on, which is why `canSubmit` also asks for `stored.keys !== null`.
  const difference = selectionDifference(stored.keys ?? [], changes)
  const hasDifference = difference.include.length + difference.exclude.length > 0
  return (
    <FormDialog
      icon={ListChecks}
      title="Які товари показувати в Kordyx?"
      subtitle="Приховані Kordyx не веде: не списує й не синхронізує залишок між майданчиками, не показує на складі й в аналітиці товарів. Замовлення й виручка по них — видно"
      maxWidth={720}
      zIndex={zIndex}
      isDirty={hasDifference}
      canSubmit={hasDifference && stored.keys !== null && !isBusy}
      error={error ?? stored.error ?? pages.error}
      onSubmit={() => write(() => saveSelection(difference).then(onSaved))}
      onClose={onClose}
    >
      <p className="kx-hint">
        Залишки прихованих товарів Kordyx не змінює — керуйте ними на маркетплейсі. Коли повернете товар, залишок
        візьмемо з маркетплейсу (найменший, якщо товар на кількох).
      </p>
      <SearchBox
        className="sel-search"
        placeholder="Пошук за назвою або артикулом"
        value={text}
        onChange={setText}
        onKeyDown={(event) => event.key === 'Enter' && event.preventDefault()}
      />
      <SelectionFilterRow shops={pages.shops} marketplaces={pages.marketplaces} place={place} onChange={setPlace} />
      <div className="sel-bulk">
        <span>{counts ? `Показано ${formatNumber(counts.on, 0)} з ${formatNumber(counts.all, 0)}` : '…'}</span>
        <Button disabled={!pages.total || !isSettled} onClick={() => changeAllFound(true)}>
          Обрати всі{isFiltered && ` (${pages.total})`}
        </Button>
        <Button disabled={!pages.total || !isSettled} onClick={() => changeAllFound(false)}>
          Зняти всі
        </Button>
      </div>
      <SelectionList
        pages={pages}
        isFiltered={isFiltered}
        isOn={isOn}
        onToggle={(row) => change([row.key], !isOn(row))}
      />
      {difference.include.length > 0 && (
        <Note>Залишок повернених товарів візьмемо з маркетплейсу (найменший, якщо товар на кількох).</Note>
      )}
    </FormDialog>
  )
}
