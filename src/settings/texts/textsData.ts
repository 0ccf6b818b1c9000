/*
 * Reads and changes the chat templates and the knowledge base through the server's API. Writes
 * passed to thenRefreshed name the list addresses they make out of date, while saveTemplate and
 * saveTopic only send. Templates are found by id, but knowledge topics by title, because a topic
 * may have no entry yet; saveTopic then chooses the request from the id and the text.
 */
import { at } from '@/core/api/contract'
import { readNow, rereadKeys, thenRefreshed } from '@/core/api/freshReads'
import { refreshKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { recordIn } from '@/core/api/sharedRecord'
import { dropKept } from '@/core/kept'
import { formKey } from '@/ui_kit/useRecordForm'
import { type ChatTemplateDraft, spelledTemplate, type ViberFilters } from '../chatTemplate'
import { isUsedByAi, KB_TOPICS, type KnowledgeEntryRecord } from '../knowledge'
import '../settingsContract'

const TEMPLATES = '/api/chat-templates'
const KNOWLEDGE = '/api/knowledge-base'

/** The orders' ready texts are made of the templates, and kept for a while. */
const ORDER_TEXTS = '/api/orders/viber-texts'

/**
 * Picks just the editable fields, so a server record's id and the like stay out of what is sent.
 * Only null or undefined falls back to a default: an empty text or a false viber_on is kept.
 */
export const templateDraft = (template?: ChatTemplateDraft): ChatTemplateDraft => ({
  label: template?.label ?? '',
  text: template?.text ?? '',
  viber_on: template?.viber_on ?? false,
  viber_statuses: template?.viber_statuses ?? [],
  viber_payments: template?.viber_payments ?? [],
  viber_carriers: template?.viber_carriers ?? [],
})
export const templateIn = (id: number) =>
  recordIn(
    TEMPLATES,
    id,
    ({ items }) => items,
    (template) => templateDraft(template),
    ORDER_TEXTS,
  )
/** Where what is typed over a template waits. */
export const templateKey = (id: number | string) => formKey({ key: `${TEMPLATES}#${id}` })

/**
 * Takes a promise, so the request is already under way when this is called.
 */
const changeTemplates = (write: Promise<unknown>) => thenRefreshed(write, TEMPLATES, ORDER_TEXTS)

export const useTemplates = () => useRead(TEMPLATES)
export const rereadTemplates = () => rereadKeys(TEMPLATES)
export const addTemplate = (draft: ChatTemplateDraft) => changeTemplates(sendJson('POST', TEMPLATES, draft))
export const saveTemplate = (id: number, draft: ChatTemplateDraft) =>
  sendJson('PATCH', at('/api/chat-templates/:id', { id }), draft)
/**
 * The typed text is dropped only after the server has deleted the template; a failed request
 * leaves it waiting.
 */
export const deleteTemplate = (id: number) =>
  changeTemplates(sendJson('DELETE', at('/api/chat-templates/:id', { id })).then(() => dropKept(templateKey(id))))
export const addViberPresets = () => changeTemplates(sendJson('POST', '/api/chat-templates/viber-presets'))
export const previewTemplate = (asked: ViberFilters & { text: string }) =>
  sendJson('POST', '/api/chat-templates/viber-preview', { ...asked, text: spelledTemplate(asked.text) })

export const useKnowledge = () => useRead(KNOWLEDGE)
export const useKnowledgeFacts = () => useRead('/api/knowledge-base/facts').data

interface TopicFields {
  /** None: the topic has no entry. */
  id?: number
  /**
   * Empty stands for no entry: saving it deletes the entry that has an id and creates nothing
   * without one.
   */
  text: string
  isUsed: boolean
}
export const topicFields = (entry?: KnowledgeEntryRecord): TopicFields => ({
  id: entry?.id,
  text: entry?.content ?? '',
  isUsed: isUsedByAi(entry),
})
export const topicOf = (title: string) => ({
  key: `${KNOWLEDGE}#${title}`,
  // The first entry with this title counts. With none, the fields carry no id, and a later save
  // creates the entry.
  read: async () => topicFields((await readNow(KNOWLEDGE)).items.find((entry) => entry.title === title)),
  refresh: () => refreshKeys(KNOWLEDGE),
})
/** Where what is typed over a topic waits. */
export const topicKey = (title: string) => formKey(topicOf(title))

const entryAt = (id: number) => at('/api/knowledge-base/:id', { id })
/** The AI uses what a seller has saved. */
export async function saveTopic(title: string, { id, text: content }: TopicFields) {
  // With id 7, the text 'Рік' gives PATCH and an empty text gives DELETE, both at
  // /api/knowledge-base/7. PATCH also sets enabled, so saving an entry that was off turns it on
  // again.
  if (id !== undefined)
    return content ? sendJson('PATCH', entryAt(id), { content, enabled: true }) : sendJson('DELETE', entryAt(id))
  // A colleague has deleted it, and that was chosen.
  if (!content) return
  // A new entry takes its topic's position in KB_TOPICS, counted from 0; a title not listed there
  // gives -1.
  const sort_order = KB_TOPICS.findIndex((topic) => topic.title === title)
  return sendJson('POST', KNOWLEDGE, { title, content, sort_order })
}
export const turnOffEntry = (id: number) => thenRefreshed(sendJson('PATCH', entryAt(id), { enabled: false }), KNOWLEDGE)
export const deleteEntry = (id: number) => thenRefreshed(sendJson('DELETE', entryAt(id)), KNOWLEDGE)
/** What had been deleted by mistake. */
export async function restoreEntry(entry: KnowledgeEntryRecord) {
  // The old id is left behind on purpose of the call below: without an id saveTopic posts a new
  // entry, where PATCH would address the deleted one.
  const { title, content } = entry
  await thenRefreshed(saveTopic(title, { text: content, isUsed: true }), KNOWLEDGE)
  // The new entry has an id of its own, so it is looked up by title, and only after the write has
  // finished.
  const made = (await readNow(KNOWLEDGE)).items.find((one) => one.title === title)
  // saveTopic cannot create an entry that is off, so one that was not in use is switched off by a
  // second request.
  if (made && !isUsedByAi(entry)) await turnOffEntry(made.id)
}
export const askTestQuestion = (question: string) => sendJson('POST', '/api/knowledge-base/test', { question })
