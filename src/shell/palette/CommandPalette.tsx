/*
 * Shows the search dialog and runs the row that is picked in it. The query goes through `useRows`,
 * which needs a separately loaded module and feature table, so the field accepts typing before
 * there is a list. Until the module is there `found` is undefined, which differs from an empty
 * array, where nothing matched. An Enter pressed in that time is kept in `entered` and carried out
 * when the rows come. Picking closes the palette first and runs the row after that.
 */
import { ArrowRight, Search } from 'lucide-react'
import { type KeyboardEvent, useEffect, useEffectEvent, useId, useLayoutEffect, useMemo, useRef, useState } from 'react'
import type { ShellContext } from '@/core/shell'
import { useHasTelephony } from '@/core/shop'
import { useIsMobile } from '@/core/useIsMobile'
import { addLayer, closeLayers } from '@/ui_kit/layers'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { useModalHistory } from '@/ui_kit/useModalHistory'
import { FEATURES } from '../features'
import { openItem } from '../navigation/items'
import { mayOpen } from '../workspace/route'
import type { PaletteRow, PaletteSources } from './rows'
import './CommandPalette.css'

type FeatureTable = Pick<PaletteSources, 'features' | 'guideSectionOf'>
/**
 * Stands in until the table has loaded, and for good if loading fails: the rows then simply hold
 * no features.
 */
const NO_FEATURES: FeatureTable = { features: [], guideSectionOf: () => '' }

function useFeatures(): FeatureTable {
  const [table, setTable] = useState(NO_FEATURES)
  useEffect(() => {
    FEATURES.load().then(
      ({ FEATURE_ENTRIES, guideSectionOf }) => setTable({ features: FEATURE_ENTRIES, guideSectionOf }),
      () => {}, // pages and orders are found without it
    )
  }, [])
  return table
}

/** The field is there with the page, what it lists soon after: whoever is quicker finds it by what he has typed. */
let rowsOf: typeof import('./rows').paletteRows | undefined
/**
 * The function is kept in the module and not in the component, so the next opening has its rows in
 * the first render.
 */
export async function fetchRows() {
  rowsOf = (await import('./rows')).paletteRows
}
function useRows(query: string): PaletteRow[] | undefined {
  // The extra arrow, here and in `setFind`, is needed because React calls a function given to it
  // as state; without it the search itself would be called with no query.
  const [find, setFind] = useState(() => rowsOf)
  useEffect(() => {
    if (!rowsOf)
      fetchRows().then(
        () => setFind(() => rowsOf),
        () => {}, // tried again when the palette is opened again
      )
  }, [])
  const hasPhone = useHasTelephony()
  const features = useFeatures()
  // Moving the selection changes none of these dependencies, so the same rows are used again
  // without a new search.
  return useMemo(() => find?.(query, { mayOpen, hasPhone, ...features }), [find, query, hasPhone, features])
}
const NO_ROWS: PaletteRow[] = []

interface Props {
  shell: ShellContext
  onClose: () => void
}
export default function CommandPalette({ shell, onClose }: Props) {
  const [query, setQuery] = useState('')
  const [selected, setSelected] = useState(0)
  /** What stood in the field at an Enter that came before the rows: they are told by it then. */
  const [entered, setEntered] = useState<string>()
  // While an Enter is waiting, its text is searched and not what was typed since: "12345", Enter
  // and then "6" still looks for "12345".
  const found = useRows(entered ?? query)
  const rows = found ?? NO_ROWS
  const listId = useId()
  const panel = useRef<HTMLDivElement>(null)
  const list = useRef<HTMLDivElement>(null)
  // The layer below is added once and would keep the first `onClose`; through the ref it calls the
  // latest one.
  const latest = useRef(onClose)
  latest.current = onClose
  useModalHistory(useIsMobile(), onClose)

  useLayoutEffect(() => {
    const element = panel.current
    if (!element) return
    const removeLayer = addLayer({ element, onClose: () => latest.current(), isPopover: true, holdsFocus: true })
    // Focused before the first paint, so that keys pressed right after opening land in the field.
    element.querySelector('input')?.focus()
    return removeLayer
  }, [])
  useLayoutEffect(() => {
    // Follows the arrow keys; `nearest` leaves the list still while the row is in view.
    list.current?.querySelector(`[data-row="${selected}"]`)?.scrollIntoView({ block: 'nearest' })
  }, [selected])

  function run(row: PaletteRow | undefined) {
    if (!row) return
    onClose()
    // A row that leaves the page runs only if the other layers agree to close; on a refusal the
    // palette is gone but nothing else happens. Other rows skip that question and leave the open
    // layers alone. `openPage` goes through `openItem`, so the orders open as a table here too.
    if (!row.isWayOut || closeLayers()) row.run({ ...shell, openPage: (page) => openItem({ page }, shell.setPage) })
  }
  // An effect event sees the latest rows and shell without making the effect depend on them.
  // `entered` is cleared first, so one Enter runs one row. It is the first row, since there was no
  // list to move through; with nothing found the palette stays open.
  const runEntered = useEffectEvent(() => {
    setEntered(undefined)
    run(rows[0])
  })
  useEffect(() => {
    if (found && entered !== undefined) runEntered()
  }, [found, entered])
  function handleKey(event: KeyboardEvent) {
    // During composition Enter and the arrows belong to the input method, not to the list.
    if (event.nativeEvent.isComposing) return
    // With three rows and the last selected, `Math.min(3, 2)` stays at 2. With none, `Math.min(1,
    // -1)` gives -1, and the outer `Math.max` lifts it to 0.
    if (event.key === 'ArrowDown') setSelected(Math.max(0, Math.min(selected + 1, rows.length - 1)))
    else if (event.key === 'ArrowUp') setSelected(Math.max(selected - 1, 0))
    else if (event.key === 'Enter') found ? run(rows[selected]) : setEntered(query)
    else return
    // Reached only by the three keys above: the caret stays where it is, and other keys type as
    // usual.
    event.preventDefault()
  }

  return (
    <ThemedPortal>
      <div className="palette-backdrop kx-shade">
        <div ref={panel} className="palette" role="dialog" aria-modal aria-label="Пошук і дії" tabIndex={-1}>
          <label className="palette-search">
            <Search size={18} />
            <input
              value={query}
              placeholder="Розділ, функція чи номер замовлення…"
              role="combobox"
              aria-expanded
              aria-controls={listId}
              aria-activedescendant={rows.length > 0 ? `${listId}${selected}` : undefined}
              aria-label="Пошук і дії"
              autoComplete="off"
              spellCheck={false}
              onChange={(event) => {
                setQuery(event.target.value)
                // The old index could lie past the end of the new list.
                setSelected(0)
              }}
              onKeyDown={handleKey}
            />
            <kbd>esc</kbd>
          </label>
          <div ref={list} id={listId} className="palette-list" role="listbox" aria-label="Знайдене">
            {found?.length === 0 && <p>Нічого не знайдено</p>}
            {rows.map((row, index) => (
              <div key={`${row.label} ${row.hint ?? ''}`} role="presentation">
                {row.heading && <div className="lg-label">{row.heading}</div>}
                <button
                  id={`${listId}${index}`}
                  type="button"
                  role="option"
                  tabIndex={-1}
                  className="palette-row"
                  data-row={index}
                  aria-selected={index === selected}
                  onPointerMove={() => setSelected(index)}
                  onClick={() => run(row)}
                >
                  <ArrowRight size={14} />
                  <span>{row.label}</span>
                  {row.hint && <small>{row.hint}</small>}
                </button>
              </div>
            ))}
          </div>
          <footer>
            <Search size={12} />
            Пошук і дії: розділи, функції з Путівника, замовлення. Відкривається лупою біля логотипа або ⌘K / Ctrl+K
          </footer>
        </div>
      </div>
    </ThemedPortal>
  )
}
