/*
 * Shows the error of the footer's write above the buttons that leave the editor or save it. The
 * save button's look, icon and text follow from whether the draft is changed, whether the write is
 * running and whether it is done. The write itself belongs to the caller; a press here only calls
 * onSave.
 */
import { Check } from 'lucide-react'
import type { ShopRecord } from '@/core/shop'
import { useMayLeave } from '@/core/unsaved'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { GradientSpinner } from '@/ui_kit/spinners'
import type { CardWrite } from '../cardWrite'
import { useDraftFact } from './draft'

interface Props {
  write: CardWrite
  shop: ShopRecord | null
  /** Saved, and about to close. */
  isFinished: boolean
  onClose: () => void
  onSave: () => void
}

export function EditorFooter({ write, shop, isFinished, onClose, onSave }: Props) {
  const mayLeave = useMayLeave()
  // With no shop yet this is true from the start, so the button asks to be pressed before anything
  // is typed.
  const isChanged = useDraftFact((draft) => draft.isChanged(shop))
  const isSaving = write.running !== null
  const isSaved = isFinished || write.done !== null
  const asksToSave = isChanged && !isSaving && !isSaved
  return (
    <footer className="shop-editor-foot kx-glass-scope">
      <ErrorNote error={write.error} />
      <div className="shop-editor-buttons">
        <Button size="lg" kind="ghost" onClick={() => mayLeave() && onClose()}>
          Скасувати
        </Button>
        <Button
          size="lg"
          kind={asksToSave ? undefined : 'ghost'}
          className={asksToSave ? 'kx-pos-pay shop-pulse' : undefined}
          data-look={isSaved ? 'done' : undefined}
          disabled={isSaving || isFinished}
          onClick={onSave}
        >
          {isSaving ? <GradientSpinner size={15} /> : <Check size={16} strokeWidth={2.2} />}
          {isSaving ? 'Зберігаю…' : isSaved ? 'Збережено' : 'Зберегти'}
        </Button>
      </div>
    </footer>
  )
}
