import { ChevronDown, Trash2 } from 'lucide-react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { canDo, NO_SETTINGS_TEXT } from '@/core/rights'
import { useKeptChanges } from '@/core/useKeptChanges'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { IconButton } from '@/ui_kit/IconButton'
import { Note } from '@/ui_kit/Note'
import { overLatest } from '@/ui_kit/ownChanges'
import { isUsedByAi, KB_TOPICS, type KnowledgeEntryRecord, type KnowledgeTopic } from '../knowledge'
import { CancelButton, SectionForm, UnsavedHint } from '../sectionParts'
import { addEntry, changeEntry, deleteEntry, readEntry } from './textsData'

interface EditorProps {
  topic: KnowledgeTopic
  entry: KnowledgeEntryRecord | undefined
  /** What the orders say of this topic. */
  facts: string[] | undefined
  onClose: () => void
}

/** Where a topic's typed text waits. */
export const topicKey = (title: string) => `kb:${title}`

function lookOf({ topic, entry }: EditorProps) {
  if (!entry) return { state: 'empty', hint: 'Не заповнено', summary: topic.question }
  if (isUsedByAi(entry)) return { state: 'on', hint: 'ШІ використовує', summary: entry.content }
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
  const { form, opened, change, drop, giveUp } = useKeptChanges(topicKey(topic.title), { text: entry?.content ?? '' })
  const { text } = form
  const setText = (typed: string) => change({ text: typed })
  const { write, isBusy, error } = useWrite({ otherwise: byStatus })
  const mayChange = canDo('settings')
  async function closeAfter(work: () => unknown) {
    if (await write(work)) onClose()
  }
  async function save() {
    if (entry || text.trim()) await saveText()
    drop()
  }
  async function saveText() {
    // A colleague may have filled in or deleted the topic meanwhile.
    const now = await readEntry(topic.title)
    const read = async () => ({ text: now?.content ?? opened.text })
    const { whole } = await overLatest({ opened, typed: form, read, names: { text: topic.title } })
    const content = whole.text.trim()
    if (!content) return now && deleteEntry(now.id)
    if (now) return changeEntry(now.id, { content, enabled: true })
    return addEntry({ title: topic.title, content, sort_order: KB_TOPICS.indexOf(topic) })
  }
  async function remove({ id }: KnowledgeEntryRecord) {
    await deleteEntry(id)
    giveUp()
  }
  return (
    <SectionForm data-kept onSubmit={() => closeAfter(save)}>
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
        value={text}
        onChange={({ target }) => setText(target.value)}
      />
      <ErrorNote error={error} />
      {mayChange ? (
        <div className="settings-wrap">
          <Button type="submit" size="lg" kind="primary" disabled={isBusy}>
            Зберегти
          </Button>
          <CancelButton
            onClick={() => {
              giveUp()
              onClose()
            }}
          />
          {entry && isUsedByAi(entry) && (
            <Button
              size="lg"
              kind="ghost"
              disabled={isBusy}
              onClick={() => closeAfter(() => changeEntry(entry.id, { enabled: false }))}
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
              onClick={() => closeAfter(() => remove(entry))}
            />
          )}
        </div>
      ) : (
        <p className="settings-quiet">{NO_SETTINGS_TEXT}</p>
      )}
    </SectionForm>
  )
}
