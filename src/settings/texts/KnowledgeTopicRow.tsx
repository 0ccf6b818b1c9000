/*
 * Shows one topic as a row with a state dot and, when it is open, an editor beneath. `lookOf`
 * derives the closed look from the entry alone. The editor has two ways of writing: the record
 * form saves the text, and a separate `useWrite` turns the entry off or deletes it. Both end in
 * `closeAfter`, so the row closes only after a write that succeeded.
 */
import { ChevronDown, Trash2 } from 'lucide-react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { canDo, NO_SETTINGS_TEXT } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { IconButton } from '@/ui_kit/IconButton'
import { Note } from '@/ui_kit/Note'
import { useRecordForm } from '@/ui_kit/useRecordForm'
import { isUsedByAi, type KnowledgeEntryRecord, type KnowledgeTopic } from '../knowledge'
import { CancelButton, SectionForm, UnsavedHint } from '../sectionParts'
import { deleteEntry, restoreEntry, saveTopic, topicFields, topicKey, topicOf, turnOffEntry } from './textsData'

interface EditorProps {
  topic: KnowledgeTopic
  /**
   * Undefined until the topic is first saved; the editor then starts from `topicFields(undefined)`
   * and offers neither turning off nor deleting.
   */
  entry: KnowledgeEntryRecord | undefined
  /** What the orders say of this topic. */
  facts: string[] | undefined
  onClose: () => void
}

/**
 * The order of the checks matters: a missing entry is settled first, so the later lines can read
 * its fields. An own topic has no question, and so no summary while it is empty.
 */
function lookOf({ topic, entry }: EditorProps) {
  if (!entry) return { state: 'empty', hint: 'Не заповнено', summary: topic.question }
  if (isUsedByAi(entry)) return { state: 'on', hint: 'ШІ використовує', summary: entry.content }
  // Two kinds of entry end up here: a stock text that waits to be looked over, and one that was
  // turned off.
  return {
    state: 'off',
    hint: 'ШІ не використовує',
    summary: entry.stock ? 'Стандартний текст, перевірте' : 'Вимкнено',
  }
}

export function KnowledgeTopicRow({
  isOpen,
  onOpen,
  ...editor
}: EditorProps & { isOpen: boolean; onOpen: () => void }) {
  // `editor` is all the props but the open state and goes to `TopicEditor` whole. That component
  // is mounted only while the row is open; a closed row shows the hint about unsaved text instead.
  const { state, hint, summary } = lookOf(editor)
  return (
    <li className="texts-topic" data-state={state}>
      <button type="button" className="settings-item" aria-expanded={isOpen} onClick={isOpen ? editor.onClose : onOpen}>
        <span className="settings-dot" title={hint} />
        <b>{editor.topic.title}</b>
        <span className="settings-quiet">{summary}</span>
        <ChevronDown size={16} />
      </button>
      {isOpen ? <TopicEditor {...editor} /> : <UnsavedHint name={topicKey(editor.topic.title)} />}
    </li>
  )
}

function TopicEditor({ topic, entry, facts = [], onClose }: EditorProps) {
  // The form is tied to the title and not to an entry id, so text can be typed and kept for a
  // topic that has no entry yet.
  const { form, change, save, giveUp, ...saving } = useRecordForm(topicOf(topic.title), topicFields(entry), {
    names: { text: topic.title },
    send: (whole) => saveTopic(topic.title, whole),
    otherwise: byStatus,
  })
  const { write, ...writing } = useWrite({ otherwise: byStatus })
  // Either write blocks all the buttons but cancel, so a save and a deletion of the same entry
  // cannot be started side by side.
  const isBusy = saving.isBusy || writing.isBusy
  // Without this right the text can still be read, but the field is read-only and a note takes the
  // place of the buttons.
  const mayChange = canDo('settings')
  async function closeAfter(written: Promise<boolean>) {
    // On false the editor stays open, with the error and the typed text in view.
    if (await written) onClose()
  }
  function handleSave() {
    const text = form.text.trim()
    // Saving also decides the use: ' Так ' is stored as 'Так' and turned on, even if the entry was
    // off or stock before, while spaces alone become '' and turn it off.
    return closeAfter(save({ text, isUsed: text !== '' }))
  }
  async function remove({ id }: KnowledgeEntryRecord) {
    await deleteEntry(id)
    // Runs only if the deletion went through. Text left kept would bring an own topic back as a
    // row, since the list is also built from kept names.
    giveUp()
  }
  return (
    <SectionForm data-kept onSubmit={handleSave}>
      {topic.question && <p>{topic.question}</p>}
      {entry?.stock && (
        <Note tone="warning">
          Цей текст підставили ми, а не ви, тому ШІ його не використовує. Виправте під свої умови й збережіть.
        </Note>
      )}
      {facts.length > 0 && <p className="settings-quiet">У ваших замовленнях за 90 днів: {facts.join(', ')}</p>}
      <textarea
        className="lg-input"
        aria-label={topic.title}
        placeholder={topic.example ? `Наприклад: ${topic.example}` : 'Напишіть, як відповів би менеджер'}
        rows={3}
        maxLength={8_000}
        readOnly={!mayChange}
        value={form.text}
        onChange={({ target }) => change({ text: target.value })}
      />
      <ErrorNote error={saving.error ?? writing.error} />
      {mayChange ? (
        <div className="settings-wrap">
          <Button type="submit" size="lg" kind="primary" disabled={isBusy}>
            Зберегти
          </Button>
          <CancelButton
            onClick={() => {
              // Given up before closing, or the closed row would go on hinting at unsaved text.
              giveUp()
              onClose()
            }}
          />
          {entry && isUsedByAi(entry) && (
            <Button
              size="lg"
              kind="ghost"
              disabled={isBusy}
              onClick={() => closeAfter(write(() => turnOffEntry(entry.id)))}
            >
              Вимкнути
            </Button>
          )}
          {entry && (
            <IconButton
              icon={Trash2}
              title="Видалити"
              isDanger
              disabled={isBusy}
              onClick={() =>
                closeAfter(
                  write(() => remove(entry), {
                    // `entry` is the record as it was rendered before the deletion, so its content
                    // is still at hand for restoring when the list no longer has it.
                    undo: () => ({ done: `«${topic.title}» видалено`, back: () => restoreEntry(entry) }),
                  }),
                )
              }
            />
          )}
        </div>
      ) : (
        <p className="settings-quiet">{NO_SETTINGS_TEXT}</p>
      )}
    </SectionForm>
  )
}
