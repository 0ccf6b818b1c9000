/*
 * Draws one draft as a list row: its summary and links, the offer fields, a status line for each
 * platform and, when opened, the Russian editor. The row keeps no state of its own: what is open
 * or selected comes in as props, and clicks call `context` handlers with the draft's id. Status
 * lines are worked out from the stored offer with the pending edit laid over it, so they change
 * while the seller types. A need reported by a status line leads back to the matching input in the
 * same row.
 */
import { Trash2 } from 'lucide-react'
import { memo, useRef } from 'react'
import { flushSync } from 'react-dom'
import { errorText } from '@/core/api/failures'
import { dropKept } from '@/core/kept'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import type { ShopRecord } from '@/core/shop'
import { useNow } from '@/core/useNow'
import { IconButton } from '@/ui_kit/IconButton'
import { KXCheck } from '@/ui_kit/KXCheck'
import { Thumb } from '@/ui_kit/Thumb'
import { tablesKey } from '../builder/builderState'
import { deleteDraft } from '../draftsData'
import type { ListingDraftRecord } from '../listingDraft'
import { DraftFields } from './DraftFields'
import { offerOf, type PendingEdit, type Platform, russianKey } from './draftRules'
import { StatusLine } from './StatusLine'
import { promPublicationLine, rozetkaPublicationLine } from './statusLines'
import type { DraftEditing } from './useDraftEdits'

/**
 * Loaded apart from the row, since the editor is rendered only where `isRussianOpen` is true.
 */
const russianEditor = loadable(() => import('./RussianEditor'))

/** What is the same for every row. */
export interface RowContext {
  /**
   * Gives the status lines and their order.
   */
  platforms: readonly Platform[]
  /**
   * Without a Prom shop the link to the Russian version is hidden.
   */
  promShops: ShopRecord[]
  editing: DraftEditing
  onOpen: (draft: ListingDraftRecord) => void
  onNotice: (text: string) => void
  /** For what has succeeded: it stays above the rows, where a failure follows down to its own. */
  onNews: (text: string) => void
  onPublish: (platform: Platform, ids: number[], toOtherShop?: boolean) => void
  /**
   * Toggles: a second call with the same id takes the draft out of the selection.
   */
  onSelect: (id: number) => void
  /** 0 closes them. */
  onFields: (id: number) => void
  onRussian: (id: number) => void
}

interface Props {
  draft: ListingDraftRecord
  edit: PendingEdit | undefined
  context: RowContext
  /**
   * True for the draft whose id the list got as `currentId`; deletion then spares its kept tables.
   */
  isCurrent: boolean
  /** Undefined outside selection mode. */
  isSelected: boolean | undefined
  /** Undefined where the fields are always shown. */
  areFieldsOpen: boolean | undefined
  isRussianOpen: boolean
  isLocked: boolean
}

/**
 * Props are compared shallowly, so a draft, edit or context changed in place would not show;
 * replace the object instead.
 */
export const DraftRow = memo(function DraftRow(props: Props) {
  // `areFieldsOpen` has three states: undefined shows the fields without a toggle link, true and
  // false show the link with the fields open or closed.
  const { draft, edit, context, isCurrent, isSelected, areFieldsOpen, isRussianOpen, isLocked } = props
  const { id } = draft
  const { onNotice } = context
  const row = useRef<HTMLLIElement>(null)
  const offer = offerOf(draft, edit)
  const title = draft.title || 'Без назви'
  // The line tells for how many minutes Prom has been at it.
  useNow(draft.status === 'publishing' ? 60_000 : null)

  function handleNeed(name: string) {
    // On the 'all' tab the fields may be closed. Without the synchronous render the input would
    // not exist yet and the query below would find nothing.
    flushSync(() => context.onFields(id))
    // Searches inside this row only, as other rows have inputs with the same names.
    const field = row.current?.querySelector<HTMLElement>(`input[name="${name}"]`)
    // A plain focus would jump to the field at once and spoil the smooth scroll that follows.
    field?.focus({ preventScroll: true })
    field?.scrollIntoView({ block: 'center', behavior: 'smooth' })
  }
  function handleDelete() {
    if (!confirm(`Видалити чернетку?\n${title}`)) return
    // Typed texts are dropped only after the deletion has succeeded, so a failed one loses
    // nothing. The failure handler is the second argument of `then`, so an error in the clean-up
    // is not reported as a failed deletion.
    deleteDraft(id).then(
      () => {
        context.editing.drop(id)
        dropKept(russianKey(id))
        // The card on the screen stays there, with all that is typed in it.
        if (!isCurrent) dropKept(tablesKey(id))
      },
      (problem) => onNotice(errorText(problem, (status) => `Не вдалося видалити (${status})`)),
    )
  }

  return (
    <li ref={row} className="ai-draft" aria-label={title} aria-current={isCurrent || undefined}>
      <div className="ai-draft-top">
        {isSelected !== undefined && (
          <KXCheck ariaLabel="Обрати" checked={isSelected} onChange={() => context.onSelect(id)} />
        )}
        <Thumb url={draft.photos[0]} size={48} />
        <div>
          <h3>{title}</h3>
          <div className="ai-line ai-quiet">
            {draft.photos.length} фото · {draft.keywords.length} ключових слів
            <button type="button" className="kx-op-link" onClick={() => context.onOpen(draft)}>
              Відкрити
            </button>
            {context.promShops.length > 0 && (
              <button
                type="button"
                className="kx-op-link"
                aria-expanded={isRussianOpen}
                onClick={() => context.onRussian(isRussianOpen ? 0 : id)}
              >
                Рос. версія для Prom{!draft.title_ru && ' (готується)'}
              </button>
            )}
            {areFieldsOpen !== undefined && (
              <button type="button" className="kx-op-link" onClick={() => context.onFields(areFieldsOpen ? 0 : id)}>
                {areFieldsOpen ? 'Сховати поля' : 'Змінити ціну'}
              </button>
            )}
          </div>
        </div>
        <IconButton icon={Trash2} isDanger title="Видалити" onClick={handleDelete} />
      </div>
      {areFieldsOpen !== false && (
        <DraftFields draft={draft} edit={edit} editing={context.editing} onNotice={onNotice} />
      )}
      {context.platforms.map((platform) => (
        <StatusLine
          key={platform}
          line={
            platform === 'prom'
              ? promPublicationLine(draft, offer, context.promShops)
              : rozetkaPublicationLine(draft, offer)
          }
          isLocked={isLocked}
          onPublish={(toOtherShop) => context.onPublish(platform, [id], toOtherShop)}
          onNeed={handleNeed}
        />
      ))}
      {isRussianOpen && (
        <LazyPart part={russianEditor} draft={draft} onNews={context.onNews} onClose={() => context.onRussian(0)} />
      )}
    </li>
  )
})
