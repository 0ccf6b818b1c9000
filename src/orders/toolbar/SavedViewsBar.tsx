/*
 * Shows saved filter views as chips that can be applied or deleted, and lets the user name the
 * current filters as a new view. The add button and the name field take each other's place,
 * switched by one flag. The typed name lives in a kept value under a shared key, so a failed save
 * can reopen the field with the name still in it.
 */
import { Bookmark, Check, Plus, X } from 'lucide-react'
import { type FormEvent, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useWrite } from '@/core/api/useWrite'
import { writeKept } from '@/core/kept'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { useKept } from '@/core/useKept'
import { hasToolbarFilter, matchingView, type OrderFilters } from '../list/filters'
import type { OrdersSavedView, OrdersViewFilters } from '../order'
import { deleteView, saveView, useSavedViews } from '../orderListData'

/**
 * Both the field and the failure path of saving use this key; if they differed, the name would not
 * come back.
 */
const VIEW_NAME = 'orders-view'

interface Props {
  marketplace: string
  filters: OrderFilters
  /** What would be saved now. */
  currentView: () => OrdersViewFilters
  /**
   * Applying hands over the stored filters; turning them into the list's state is up to the
   * parent.
   */
  onApply: (view: OrdersViewFilters) => void
  isMobile?: boolean
}

export function SavedViewsBar({ marketplace, filters, currentView, onApply, isMobile = false }: Props) {
  const views = useSavedViews(marketplace)
  const [isNaming, setNaming] = useState(false)
  const { write } = useWrite({ notice: 'Вид не видалено' })
  const start = useRef<HTMLButtonElement>(null)
  const canSave = hasToolbarFilter(filters)
  // On a wide screen the bar vanishes when there is neither a view to show nor a filter to save.
  // On a phone it stays and shows a hint instead. Hooks stand above this return, as their order
  // must not change between renders.
  if (!isMobile && views.length === 0 && !isNaming && !canSave) return null
  // Chips are compared with this very object, so two views with equal filters do not both light
  // up.
  const matching = matchingView(views, filters)

  function stopNaming() {
    // The add button is not in the page while the name is typed. A synchronous render puts it back
    // and fills the ref, so the focus on the next line has a target.
    flushSync(() => setNaming(false))
    start.current?.focus()
  }
  // `filters` here are those of the deleted view and hide the prop of the same name. Undo saves
  // them again under the old name, without the old id.
  const remove = ({ id, name, filters }: OrdersSavedView) =>
    write(() => deleteView(marketplace, id), {
      key: id,
      undo: () => ({ done: `Вид «${name}» видалено`, back: () => saveView(marketplace, name, filters) }),
    })
  async function handleSave(name: string) {
    // The field closes before the request, not after it, so the user does not wait on the server.
    stopNaming()
    // A blank name, already trimmed by the form, simply ends the naming.
    if (!name) return
    try {
      await saveView(marketplace, name, currentView())
    } catch {
      // The list, read again, tells that there is no such view; its name is there to try once more.
      writeKept(VIEW_NAME, name)
      // The field mounts afresh and starts from the kept value written just above.
      setNaming(true)
    }
  }
  return (
    <div className="ord-views">
      {(isMobile || views.length > 0) && (
        <span className="ord-views-mark" title="Збережені види фільтрів">
          <Bookmark size={13} aria-hidden="true" />
          {isMobile && 'Види'}
        </span>
      )}
      {isMobile && views.length === 0 && !isNaming && (
        <span className="oc-muted">— постав фільтри та збережи їх як вид</span>
      )}
      {views.map((view) => (
        <ViewChip
          key={view.id}
          view={view}
          isOn={view === matching}
          onApply={() => onApply(view.filters)}
          onDelete={() => remove(view)}
        />
      ))}
      {isNaming ? (
        <ViewName onSave={handleSave} onCancel={stopNaming} />
      ) : (
        <button
          ref={start}
          type="button"
          className="kx-chip ord-view-add"
          disabled={!canSave}
          title={canSave ? 'Зберегти поточні фільтри як вид' : 'Спершу постав фільтри'}
          aria-label="Зберегти поточні фільтри як вид"
          onClick={() => setNaming(true)}
        >
          <Plus size={13} aria-hidden="true" />
          {isMobile && 'Зберегти вид'}
        </button>
      )}
    </div>
  )
}

interface ChipProps {
  view: OrdersSavedView
  isOn: boolean
  onApply: () => void
  onDelete: () => void
}
/**
 * Two sibling buttons in a span, since a button may not contain another one.
 */
function ViewChip({ view, isOn, onApply, onDelete }: ChipProps) {
  return (
    <span className={`kx-chip ord-view${isOn ? ' active' : ''}`}>
      <button type="button" aria-pressed={isOn} title={view.name} onClick={onApply}>
        {view.name}
      </button>
      <button type="button" title="Видалити вид" aria-label={`Видалити вид «${view.name}»`} onClick={onDelete}>
        <X size={11} />
      </button>
    </span>
  )
}

function ViewName({ onSave, onCancel }: { onSave: (name: string) => void; onCancel: () => void }) {
  const [name, setName, dropName] = useKept(VIEW_NAME, '')
  const handleSubmit = (event: FormEvent) => {
    event.preventDefault()
    // The draft is dropped before saving; should the save fail, handleSave puts the trimmed name
    // back.
    dropName()
    onSave(name.trim())
  }
  return (
    <form className="ord-view-name" onSubmit={handleSubmit}>
      <input
        className="lg-input"
        placeholder="Назва виду…"
        aria-label="Назва виду"
        data-kept
        // biome-ignore lint/a11y/noAutofocus: it appears where the user has just pressed, to be typed in
        autoFocus={!NO_AUTO_KEYBOARD}
        value={name}
        onChange={(event) => setName(event.target.value)}
        onKeyDown={(event) => {
          // Escape does the same as the cancel button: it forgets the draft and returns the focus
          // to the add button.
          if (event.key !== 'Escape') return
          event.stopPropagation() // the sheet around it stays
          dropName()
          onCancel()
        }}
      />
      <button type="submit" className="ord-icon" title="Зберегти" aria-label="Зберегти">
        <Check size={14} />
      </button>
      <button
        type="button"
        className="ord-icon"
        title="Скасувати"
        aria-label="Скасувати"
        onClick={() => {
          // Without this the abandoned name would be waiting at the next opening of the field.
          dropName()
          onCancel()
        }}
      >
        <X size={14} />
      </button>
    </form>
  )
}
