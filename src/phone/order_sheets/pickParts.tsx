/*
 * Draws the body of the pick list: buttons that print waybill labels by group, and the goods by
 * item or by parcel. A label button loads the PDF of its group into state, which opens the viewer,
 * while a failed load goes to the flash given by the caller. The goods part keeps no state and
 * takes its parcels and notes from the same helpers as the text of the list.
 */
import { Printer } from 'lucide-react'
import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { groupJob } from '@/orders/carrierLabelData'
import { type LabelGroup, labelGroups, pickLabels } from '@/orders/labelGroups'
import { orderNotesFor, type PickLineRecord, type PickListRecord, type PickView, packingNotes } from '@/orders/pickList'
import { pickedParcels } from '@/orders/pickParcels'
import { ownSku } from '@/stock/stock'
import { Note } from '@/ui_kit/Note'
import { GlassButton, OrderPlaceholderIcon } from '../controls'
import { mobileFormatQty } from '../format'
import { type LabelPdf, LabelPdfViewer } from '../screen_kit/LabelPdfViewer'
import { Caption, Picture, tap } from '../screen_kit/pieces'
import type { Flasher } from '../screen_kit/useFlash'
import { waybillsOf } from './pickListText'

/** Each Ukrposhta parcel has a button: many of them would push the list itself out of sight. */
const FOLDED = 3

export function PickLabels({ list, note }: { list: PickListRecord; note: Flasher }) {
  const { printable, withoutTtn, elsewhere } = pickLabels(list)
  const groups = labelGroups(printable)
  const [isUnfolded, setUnfolded] = useState(false)
  // Folding starts when at least two groups would be hidden: 4 groups are all shown, 5 become
  // three buttons and a link for 2 more. Hiding a single one would only put the link in its place.
  const isLong = groups.length > FOLDED + 1
  // One load disables every label button, and the key passed to `write` tells which of them shows
  // the waiting text.
  const { write, isBusy, isRunning } = useWrite()
  const [pdf, setPdf] = useState<LabelPdf | null>(null)

  // Returns the promise so that the write lasts as long as the load. A failed load is handled here
  // and leaves the PDF state as it was.
  const print = (group: LabelGroup) =>
    groupJob(group)
      .load()
      .then(
        (blob) => setPdf({ blob, title: group.title }),
        (problem) => note.fail(`Не вдалося: ${errorText(problem)}`),
      )
  return (
    <>
      {groups.length > 0 && (
        <section className="ph-stack">
          <h3 className="ph-label">Надрукувати всі ТТН</h3>
          {(isLong && !isUnfolded ? groups.slice(0, FOLDED) : groups).map((group) => (
            <GlassButton
              key={group.key}
              disabled={isBusy}
              onClick={tap(() => write(() => print(group), { key: group.key }))}
            >
              <Printer size={16} /> {isRunning(group.key) ? 'Готую…' : group.title}
              {/* The buttons of parcels with a label each have the same name. */}
              <small data-ink="muted">{'ttn' in group && group.ttn}</small>
            </GlassButton>
          ))}
          {isLong && (
            <button
              type="button"
              className="ph-link"
              aria-expanded={isUnfolded}
              onClick={() => setUnfolded(!isUnfolded)}
            >
              {isUnfolded ? 'Згорнути' : `Ще ${groups.length - FOLDED}`}
            </button>
          )}
        </section>
      )}
      {withoutTtn + elsewhere > 0 && (
        <p className="ph-hint">
          {withoutTtn > 0 && `Без ТТН: ${withoutTtn}. `}
          {elsewhere > 0 && `Друкуються лише в кабінеті майданчика: ${elsewhere}.`}
        </p>
      )}
      {pdf && <LabelPdfViewer {...pdf} onClose={() => setPdf(null)} />}
    </>
  )
}

/**
 * Made of both fields, so goods that share a SKU or have none still differ by name.
 */
const keyOf = ({ sku, name }: PickLineRecord) => `${sku}|${name}`

export function PickLines({ list, view }: { list: PickListRecord; view: PickView }) {
  if (view === 'items')
    return list.items.map((item) => (
      <div key={keyOf(item)}>
        <PickLine line={item} more={waybillsOf(item)} />
        <Comments notes={orderNotesFor(item, list)} />
      </div>
    ))
  // `packingNotes` gets only the fields not named here, so naming one more would keep it from the
  // notes.
  return pickedParcels(list).map(({ key, id, joined_no, ttn, mkt_label, qty, items, ...notes }) => (
    <section key={key} className="ph-card ph-stack">
      <Caption title={ttn || 'ТТН ще немає'}>
        {joined_no ?? `№${id}`} · {mkt_label} · одиниць: {mobileFormatQty(qty)}
      </Caption>
      <Comments notes={packingNotes(notes)} />
      {items.map((line, position) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: orders of one parcel may hold the same goods
        <PickLine key={`${keyOf(line)}|${position}`} line={line} />
      ))}
    </section>
  ))
}

/**
 * No notes give `false`, which React draws as nothing, so callers pass an empty list without a
 * check.
 */
const Comments = ({ notes }: { notes: readonly string[] }) =>
  notes.length > 0 && <Note className="pw-note">{notes.join('\n')}</Note>

/**
 * `more` carries the waybill numbers in the view by items; in the view by parcels they stand in
 * the card's title.
 */
const PickLine = ({ line, more }: { line: PickLineRecord; more?: string }) => (
  <div className="pw-line pw-wrapping">
    <Picture src={line.image}>
      <OrderPlaceholderIcon />
    </Picture>
    <Caption title={line.name}>
      {ownSku(line.sku) || 'Без артикула'}
      {more}
    </Caption>
    <b className="pw-count">{mobileFormatQty(line.qty)}</b>
  </div>
)
