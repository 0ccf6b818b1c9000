/*
 * Lays out the photos of a card as tiles that can be ticked, reordered, opened and, when unticked,
 * removed. The selection is a list of places in the photo list, not of photos, so movePhoto
 * rewrites both together when the order changes. The main photo isn't stored: it follows from the
 * selection. A drag stays in local state until the drop, while ticks and moves go to the builder
 * and return as new props.
 */
import { Check, ChevronLeft, ChevronRight, CircleAlert, Star, Trash2, ZoomIn } from 'lucide-react'
import { type ComponentProps, useState } from 'react'
import { toggled } from '@/core/collections'
import { NO_AUTO_KEYBOARD, useIsMobile } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { Note } from '@/ui_kit/Note'
import { Thumb } from '@/ui_kit/Thumb'
import type { BuilderProps } from '../builder/Builder'
import { referencePhoto } from '../builder/builderState'
import { type BuilderPhoto, MOST_DRAFT_PHOTOS } from '../productCard'
import { movePhoto } from './photoActions'

/**
 * `onView` gets a place counted from 0, though labels show it counted from 1.
 */
type Props = BuilderProps & { onView: (place: number) => void }

/**
 * The lowest ticked place is the main photo, in whatever order the ticks were made: [4, 1, 3]
 * gives 1. With nothing ticked it is the first photo; the guard is needed because Math.min without
 * arguments is Infinity.
 */
const mainPlace = (selected: number[]) => (selected.length > 0 ? Math.min(...selected) : 0)

export function PhotoGrid({ builder, state, onView }: Props) {
  const { images, selected } = state
  // A finger doesn't drag on a tablet either.
  const isMobile = useIsMobile() || NO_AUTO_KEYBOARD
  // `from` is where the drag began and `over` the tile under the pointer, both places in `images`.
  // Null means that no tile is being dragged.
  const [drag, setDrag] = useState<{ from: number; over: number } | null>(null)
  // Undefined while there are no photos, hence the optional chaining below.
  const main = images[mainPlace(selected)]
  const unselected = images.length - selected.length

  // Gives each list item its drag handlers. They share one `drag` state: the tile that is picked
  // up sets it, and the tile that is dropped on reads it. The dragged tile keeps its own look even
  // while the pointer is still over it.
  const draggingOf = (place: number): ComponentProps<'li'> => ({
    draggable: !isMobile,
    className: drag?.from === place ? 'is-dragged' : drag?.over === place ? 'is-target' : undefined,
    onDragStart: ({ dataTransfer }) => {
      dataTransfer.effectAllowed = 'move'
      // Some browsers start a drag only when it carries data. The drop handler takes the place
      // from `drag` and doesn't read this text.
      dataTransfer.setData('text/plain', String(place))
      setDrag({ from: place, over: place })
    },
    onDragOver: (event) => {
      // Something dragged in from outside the grid, such as a file, has no `drag` and is not
      // accepted here.
      if (!drag) return
      // An element accepts a drop only if dragover is cancelled; without this onDrop would not
      // fire.
      event.preventDefault()
      event.dataTransfer.dropEffect = 'move'
      // The event repeats while the pointer rests on a tile, so the state is set only when the
      // tile changes.
      if (drag.over !== place) setDrag({ ...drag, over: place })
    },
    onDrop: (event) => {
      // Keeps the browser from handling the drop in its own way, such as opening what was dropped.
      event.preventDefault()
      // The photo takes the place of the tile it lands on: dragging A onto C in [A, B, C] gives
      // [B, C, A]. A drop on its own tile changes nothing, as movePhoto returns early.
      if (drag) movePhoto(builder, drag.from, place)
      setDrag(null)
    },
    // This also fires when a drag is cancelled or released outside the grid, where no onDrop
    // clears the highlight.
    onDragEnd: () => setDrag(null),
  })

  // Removal is disabled with nothing ticked, since the filter would then drop every photo. The
  // limit note counts ticked photos, or all of them when none is ticked: 12 photos with no ticks
  // show it, 12 with 3 ticks don't.
  return (
    <>
      <div className="ai-line">
        <p className="ai-quiet ai-grow">
          Обрано {selected.length} з {images.length} · перше обране — головне
          {isMobile ? ' · лупа — велике' : ' · порядок міняється перетягуванням · лупа — велике фото й «Скачати»'}
        </p>
        <Button onClick={() => builder.set({ selected: [...images.keys()] })}>Обрати всі</Button>
        <Button onClick={() => builder.set({ selected: [] })}>Зняти всі</Button>
        <Button
          icon={Trash2}
          kind="danger"
          disabled={selected.length === 0 || unselected === 0}
          onClick={() => builder.set({ images: images.filter((_, place) => selected.includes(place)) })}
        >
          Видалити невибрані ({unselected})
        </Button>
      </div>
      {(selected.length || images.length) > MOST_DRAFT_PHOTOS && (
        <Note tone="warning" className="ai-alert">
          <CircleAlert size={15} aria-hidden />У картці зберігаються й публікуються лише перші {MOST_DRAFT_PHOTOS}{' '}
          обраних фото. Зніміть позначки із зайвих.
        </Note>
      )}
      {main?.kind === 'generated' && main.task !== 'main' && main.task !== 'model' && (
        <Note tone="warning" className="ai-alert">
          <CircleAlert size={15} aria-hidden />
          Головним зараз стоїть {main.style ? `«${main.style}»` : 'згенероване фото'}. Для Розетки перше фото має бути
          чистим: без упаковки, тексту й яскравого фону. Зробіть головним фото на білому.
        </Note>
      )}
      <ul className="ai-photos" aria-label="Фото картки">
        {[...images.entries()].map(([place, photo]) => (
          <li key={place} {...draggingOf(place)}>
            <PhotoTile
              builder={builder}
              state={state}
              photo={photo}
              place={place}
              isMobile={isMobile}
              onView={onView}
            />
          </li>
        ))}
      </ul>
    </>
  )
}

/**
 * The mode is checked first, so a generated photo made from a template gets the template label. An
 * empty style falls back to "studio", like a missing one.
 */
function sourceBadge({ mode, kind, style }: BuilderPhoto) {
  if (mode === 'template') return 'таблиця'
  if (kind === 'generated') return `AI · ${style || 'studio'}`
  return kind === 'web' ? 'інтернет' : 'оригінал'
}

/**
 * A double click also sends two single clicks, which tick and untick the tile, so opening the
 * viewer leaves it ticked or not as before. The arrows stand in for dragging on touch devices and
 * are left out at the ends of the list. The star moves the photo to the front and ticks it as
 * well.
 */
function PhotoTile({
  builder,
  state,
  photo,
  place,
  isMobile,
  onView,
}: Props & { photo: BuilderPhoto; place: number; isMobile: boolean }) {
  const isSelected = state.selected.includes(place)
  // The REF badge compares photo objects, not addresses, so it relies on referencePhoto returning
  // the very object held in `images`. The main label can stand on an unticked photo: place 0 has
  // it when nothing is ticked.
  return (
    <div className="ai-tile">
      <button
        type="button"
        className="ai-tile-face"
        aria-label={`Фото ${place + 1}`}
        aria-pressed={isSelected}
        onClick={() => builder.set({ selected: toggled(state.selected, place) })}
        onDoubleClick={() => onView(place)}
      >
        <Thumb url={photo.source} size="100%" />
        {isSelected && (
          <span className="ai-tick">
            <Check size={13} />
          </span>
        )}
      </button>
      <div className="ai-badges">
        <span>{sourceBadge(photo)}</span>
        {state.useReference && photo === referencePhoto(state) && <span data-tone="accent">REF</span>}
      </div>
      <div className="ai-tools">
        {place === mainPlace(state.selected) ? (
          <span>
            <Star size={13} fill="currentColor" aria-hidden /> Головне
          </span>
        ) : (
          <button
            type="button"
            title="Зробити головним"
            aria-label="Зробити головним"
            onClick={() => movePhoto(builder, place, 0, true)}
          >
            <Star size={13} /> {!isMobile && 'Головне'}
          </button>
        )}
        {isMobile && place > 0 && (
          <button type="button" aria-label="Посунути ліворуч" onClick={() => movePhoto(builder, place, place - 1)}>
            <ChevronLeft size={14} />
          </button>
        )}
        {isMobile && place < state.images.length - 1 && (
          <button type="button" aria-label="Посунути праворуч" onClick={() => movePhoto(builder, place, place + 1)}>
            <ChevronRight size={14} />
          </button>
        )}
        <button type="button" title="Збільшити й скачати" aria-label="Збільшити" onClick={() => onView(place)}>
          <ZoomIn size={14} />
        </button>
      </div>
    </div>
  )
}
