/*
 * Shows whether the current card is saved as a draft and lets the user save, copy or download it.
 * The status follows from the builder's state, and saving is left to saveToDrafts. Copying and
 * downloading work on the text now on screen, saved or not.
 */
import { Check, CircleAlert, CircleCheck, CircleDashed, Copy, Download } from 'lucide-react'
import { saveBlob } from '@/core/files'
import { Button } from '@/ui_kit/Button'
import { useCopied } from '@/ui_kit/useCopied'
import { type GeneratedListing, specLines } from '../productCard'
import type { BuilderProps } from './Builder'
import { BusyIcon } from './BusyIcon'
import { chosenTitle } from './builderState'
import { saveToDrafts } from './saveToDrafts'

export function SaveBar({ builder, state, listing }: BuilderProps & { listing: GeneratedListing }) {
  const { isCopied, copy } = useCopied(1_500)
  const { description, specs, keywords } = listing
  const title = chosenTitle(state)
  const hasDraft = state.draftId !== null
  // A draft alone isn't enough: an edit after the save makes the text unsaved again.
  const isSaved = hasDraft && !state.isTextUnsaved
  // A failed save comes first, even if an earlier draft exists. Builder.editText clears that flag,
  // so the next edit of the text brings back the unsaved sign.
  const [kind, icon] = state.hasSaveFailed
    ? ['fail', CircleAlert]
    : isSaved
      ? ['done', CircleCheck]
      : ['none', CircleDashed]

  function handleDownload() {
    // Pictures are given by their source alone. Keywords are included here but not in the copied
    // text.
    const card = { title, description, specs, keywords, images: state.images.map(({ source }) => source) }
    saveBlob(new Blob([JSON.stringify(card, null, 2)], { type: 'application/json' }), `listing-${Date.now()}.json`)
  }

  return (
    <div className="kx-card ai-save">
      <p role="status">
        <span data-kind={kind}>
          <BusyIcon icon={icon} isBusy={state.busy.save} />
        </span>
        {state.saveMessage || (isSaved ? 'Збережено в чернетки' : 'Ще не збережено')}
        {hasDraft && ' · ціна й публікація нижче'}
      </p>
      <Button kind="primary" disabled={state.busy.save || builder.isDemo} onClick={() => saveToDrafts(builder)}>
        {hasDraft ? 'Оновити' : 'Зберегти'}
      </Button>
      <Button onClick={() => copy(`${title}\n\n${description}\n\nХарактеристики:\n${specLines(specs, '• ')}`)}>
        {isCopied ? <Check size={15} /> : <Copy size={15} />} Текст
      </Button>
      <Button icon={Download} title="Скачати дані картки у форматі JSON" onClick={handleDownload}>
        JSON
      </Button>
    </div>
  )
}
