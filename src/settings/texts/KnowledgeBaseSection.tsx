/*
 * Shows the shop's terms as a list of topics and lets the user try a question on the AI. Entries
 * are matched to topics by title, which also serves as the row key and as the open key. `Topics`
 * joins the built-in topics with the user's own; `TestQuestion` stands apart and shares no state
 * with it.
 */
import { Plus } from 'lucide-react'
import { useState } from 'react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { canDo } from '@/core/rights'
import { useKept, useKeptNames } from '@/core/useKept'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Loaded } from '@/ui_kit/Loaded'
import { isUsedByAi, KB_TOPICS, type KnowledgeEntryRecord, type KnowledgeTopic } from '../knowledge'
import { LineInput, SectionForm } from '../sectionParts'
import { useOpenRow } from '../useOpenRow'
import { KnowledgeTopicRow } from './KnowledgeTopicRow'
import { askTestQuestion, topicKey, useKnowledge, useKnowledgeFacts } from './textsData'
import './texts.css'

export default function KnowledgeBaseSection() {
  return (
    <div className="settings-stack">
      <p className="settings-quiet">
        Умови вашого магазину для кнопки «AI-відповідь» у чатах. Чого тут немає, те ШІ не вигадає, а напише, що
        уточнить. Наявність, статус замовлення й ТТН він бере із CRM сам, а чернетку надсилаєте ви.
      </p>
      <Loaded read={useKnowledge()}>{({ items }) => <Topics entries={items} />}</Loaded>
      <TestQuestion />
    </div>
  )
}

function Topics({ entries }: { entries: KnowledgeEntryRecord[] }) {
  const facts = useKnowledgeFacts()
  const { openKey, open, close } = useOpenRow<string>()
  const [ownTitle, setOwnTitle] = useState('')
  // Undefined means that nothing is stored for the topic; its row is shown all the same, as not
  // filled.
  const entryOf = (title: string) => entries.find((entry) => entry.title === title)
  // An own topic that is open or has typed text has a row before it has an entry.
  const begun = useKeptNames(topicKey(''))
  // The set lets a title in once, in the order of entries, begun, open. If «Пакування» is stored,
  // has typed text and is open, it still gives one row.
  const titles = new Set([...entries.map(({ title }) => title), ...begun, ...(openKey ? [openKey] : [])])
  // Built-in titles are taken out because those topics are put first below; left in, they would
  // appear twice with the same key.
  for (const { title } of KB_TOPICS) titles.delete(title)
  // An own topic is a bare title, so its row has no question, example or facts.
  const topics: KnowledgeTopic[] = [...KB_TOPICS, ...Array.from(titles, (title) => ({ title }))]
  // Counts built-in topics alone, to match the total beside it. An entry that is stored but not
  // used by the AI does not count as filled.
  const filled = KB_TOPICS.filter(({ title }) => isUsedByAi(entryOf(title))).length

  // Nothing is written yet: opening the title is what makes its row appear, and the entry comes
  // with the first save there. A title equal to that of an existing topic just opens that one.
  function handleAdd() {
    open(ownTitle.trim())
    setOwnTitle('')
  }
  return (
    <>
      <h3>
        Умови магазину
        <span className="settings-quiet">
          Заповнено {filled} з {KB_TOPICS.length}. Вгорі те, про що питають найчастіше
        </span>
      </h3>
      <ul className="settings-items settings-box">
        {topics.map((topic) => (
          <KnowledgeTopicRow
            key={topic.title}
            topic={topic}
            entry={entryOf(topic.title)}
            facts={topic.facts && facts?.[topic.facts]}
            isOpen={openKey === topic.title}
            onOpen={() => open(topic.title)}
            onClose={() => close(topic.title)}
          />
        ))}
      </ul>
      {canDo('settings') && (
        <SectionForm className="settings-wrap" onSubmit={handleAdd}>
          <LineInput
            label="Своя тема, наприклад: Подарункове пакування"
            maxLength={160}
            value={ownTitle}
            onChange={setOwnTitle}
          />
          <Button type="submit" icon={Plus} size="lg" disabled={!ownTitle.trim()}>
            Додати
          </Button>
        </SectionForm>
      )}
    </>
  )
}

function TestQuestion() {
  /** It stays in its field, but no reload asks about it any more. */
  const [asked, setAsked] = useState('')
  // `asked` is what the field falls back to when nothing is kept. That is why a question can be
  // dropped after it was answered and still be read in the field.
  const [question, setQuestion, dropQuestion] = useKept('kb-question', asked)
  const [answer, setAnswer] = useState('')
  const { write, isBusy, error } = useWrite({ otherwise: byStatus })
  async function ask() {
    // The old answer goes first, so that it is never shown beside a new question or an error.
    setAnswer('')
    setAnswer((await askTestQuestion(question.trim())).answer)
    // Comes after the answer: if the request throws, neither this nor the drop is run, and the
    // question stays kept. Setting `asked` to the same text is what leaves the field unchanged by
    // the drop.
    setAsked(question)
    dropQuestion(question)
  }
  function handleType(text: string) {
    if (text) return setQuestion(text)
    // Without this a cleared field would fill up again with the last question: after asking «Коли
    // відправите?», dropping the empty text falls back to `asked`.
    setAsked('')
    dropQuestion()
  }
  return (
    <SectionForm className="settings-stack settings-box" data-kept onSubmit={() => write(ask)}>
      <div>
        <h3>Перевірте, як відповість ШІ</h3>
        <p className="settings-quiet">Напишіть питання як покупець. Покупцю нічого не надсилається.</p>
      </div>
      <div className="settings-wrap">
        <LineInput
          label="Питання покупця"
          placeholder="Коли відправите, якщо замовлю сьогодні?"
          maxLength={500}
          value={question}
          onChange={handleType}
        />
        <Button
          type="submit"
          size="lg"
          kind="primary"
          isBusy={isBusy}
          busyLabel="Думаю…"
          disabled={question.trim().length < 2}
        >
          Перевірити
        </Button>
      </div>
      <ErrorNote error={error} />
      {answer && (
        <p className="texts-answer settings-lines" role="status">
          {answer}
        </p>
      )}
    </SectionForm>
  )
}
