/*
 * Edits the Russian title, description and search phrases of one draft. Typed texts are kept under
 * the draft's own key, apart from the values seen at opening, and laid over the stored ones for
 * display, so fields left alone pick up a translation that arrives later. Saving goes through
 * `saveForm` to `changeDraft`, then clears what was kept and closes. Cancelling discards the typed
 * texts, while hiding the editor from the row leaves them for the next opening.
 */
import { Check } from 'lucide-react'
import { useWrite } from '@/core/api/useWrite'
import { ownChanges } from '@/core/merged'
import { useIsMobile } from '@/core/useIsMobile'
import { useKept } from '@/core/useKept'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextAreaField, TextField } from '@/ui_kit/Field'
import { saveForm } from '@/ui_kit/saveForm'
import { BusyIcon } from '../builder/BusyIcon'
import { changeDraft, draftIn } from '../draftsData'
import type { ListingDraftRecord } from '../listingDraft'
import { russianKey } from './draftRules'
import { notSaved } from './useDraftEdits'

interface Props {
  draft: ListingDraftRecord
  onNews: (text: string) => void
  onClose: () => void
}

/**
 * Turns missing values into empty strings and the phrase list into one text: ['чайник', 'чашка']
 * becomes 'чайник, чашка'.
 */
const russianOf = ({ title_ru, description_ru, keywords_ru }: ListingDraftRecord) => ({
  title_ru: title_ru ?? '',
  description_ru: description_ru ?? '',
  phrases: keywords_ru?.join(', ') ?? '',
})
/**
 * The way back from the text to a list: 'чайник, , чашка,' gives ['чайник', 'чашка']. A phrase
 * therefore cannot contain a comma itself.
 */
const phrasesOf = (text: string) =>
  text
    .split(',')
    .map((phrase) => phrase.trim())
    .filter(Boolean)
interface Kept {
  /**
   * The base for telling the seller's changes from the stored text; it stays the same while
   * `typed` grows.
   */
  opened: ReturnType<typeof russianOf>
  typed: Partial<Kept['opened']>
}
const FIELD_NAMES = { title_ru: 'Назва', description_ru: 'Опис', phrases: 'Пошукові запити' }

export default function RussianEditor({ draft, onNews, onClose }: Props) {
  const stored = russianOf(draft)
  // `stored` is only the starting value: texts kept from an earlier opening come back with the
  // `opened` of that time.
  const [kept, setKept, drop] = useKept<Kept>(russianKey(draft.id), { opened: stored, typed: {} })
  const { opened, typed } = kept
  // The translation may come while one of the fields is being written.
  const { title_ru, description_ru, phrases } = { ...stored, ...typed }
  // Works from the whole form, with the new part laid over the earlier typing, so a change in one
  // field does not lose the others.
  const change = (part: typeof typed) =>
    setKept({ opened, typed: ownChanges(opened, { ...opened, ...typed, ...part }) })
  function close() {
    drop()
    onClose()
  }
  const { write, isBusy, error } = useWrite({ otherwise: notSaved })
  const isMobile = useIsMobile()

  async function saveRussianVersion() {
    const save = async () => {
      const record = draftIn(draft.id, russianOf)
      // A translation that came meanwhile gives way to the seller's own.
      const begun = opened.title_ru ? opened : ((await record.read()) ?? opened)
      // `typed` is filled up from `begun`, so the form has all three fields even if only one was
      // touched.
      const form = { opened: begun, typed: { ...begun, ...typed }, names: FIELD_NAMES }
      await saveForm(record, form, ({ phrases, ...texts }) =>
        changeDraft(draft.id, { ...texts, keywords_ru: phrasesOf(phrases) }),
      )
      // Passes the state that was saved, unlike `close`, which drops whatever is there; text typed
      // during the save is to survive.
      drop(kept)
    }
    // After a failure the editor stays open with its texts, and `ErrorNote` shows the reason.
    if (!(await write(save))) return
    onNews('Російську версію збережено')
    onClose() // what was typed meanwhile waits for the next opening
  }

  return (
    <div className="ai-studio">
      <p className="ai-quiet">
        Російська версія для Prom (назва, опис, пошукові запити). Перекладаємо автоматично — перевірте й за потреби
        виправте.
        {!draft.title_ru && ' Переклад ще готується — оновіть сторінку за хвилину або впишіть свій.'}
      </p>
      <TextField
        label="Назва російською"
        maxLength={110}
        value={title_ru}
        onChange={(title_ru) => change({ title_ru })}
      />
      <TextAreaField
        label="Опис російською"
        rows={isMobile ? 6 : 8}
        value={description_ru}
        onChange={(description_ru) => change({ description_ru })}
      />
      <TextAreaField
        label="Пошукові запити російською, через кому"
        rows={3}
        value={phrases}
        onChange={(phrases) => change({ phrases })}
      />
      <ErrorNote error={error} />
      <div className="ai-line">
        <Button onClick={close}>Скасувати</Button>
        <Button
          kind="primary"
          disabled={isBusy || !title_ru.trim() || !description_ru.trim()}
          onClick={saveRussianVersion}
        >
          <BusyIcon icon={Check} isBusy={isBusy} /> Зберегти
        </Button>
      </div>
    </div>
  )
}
