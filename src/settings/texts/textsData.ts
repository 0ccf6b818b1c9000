import { at } from '@/core/api/contract'
import { rereadKeys, thenRefreshed } from '@/core/api/freshReads'
import { useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { keep } from '@/core/unsaved'
import { type ChatTemplateDraft, spelledTemplate, type ViberFilters } from '../chatTemplate'
import type { KnowledgeEntryRecord } from '../knowledge'
import '../settingsContract'

const TEMPLATES = '/api/chat-templates'
const KNOWLEDGE = '/api/knowledge-base'

/** Where what is typed over a template waits. */
export const templateKey = (id: number | string) => `template:${id}`

/** The orders' ready texts are made of them, and kept for a while. */
const changeTemplates = (write: Promise<unknown>) => thenRefreshed(write, TEMPLATES, '/api/orders/viber-texts')

export const useTemplates = () => useRead(TEMPLATES)
export const rereadTemplates = () => rereadKeys(TEMPLATES)
export const saveTemplate = (id: number | undefined, draft: ChatTemplateDraft) =>
  changeTemplates(
    id === undefined
      ? sendJson('POST', TEMPLATES, draft)
      : sendJson('PATCH', at('/api/chat-templates/:id', { id }), draft),
  )
export const readTemplate = async (id: number) =>
  (await readOnce(TEMPLATES)).items.find((template) => template.id === id)
export const deleteTemplate = (id: number) =>
  changeTemplates(
    sendJson('DELETE', at('/api/chat-templates/:id', { id })).then(() => keep(templateKey(id), undefined)),
  )
export const addViberPresets = () => changeTemplates(sendJson('POST', '/api/chat-templates/viber-presets'))
export const previewTemplate = (asked: ViberFilters & { text: string }) =>
  sendJson('POST', '/api/chat-templates/viber-preview', { ...asked, text: spelledTemplate(asked.text) })

const changeKnowledge = (write: Promise<unknown>) => thenRefreshed(write, KNOWLEDGE)

export const useKnowledge = () => useRead(KNOWLEDGE)
export const useKnowledgeFacts = () => useRead('/api/knowledge-base/facts').data
export const addEntry = (entry: Pick<KnowledgeEntryRecord, 'title' | 'content' | 'sort_order'>) =>
  changeKnowledge(sendJson('POST', KNOWLEDGE, entry))
export const changeEntry = (id: number, change: { content?: string; enabled: boolean }) =>
  changeKnowledge(sendJson('PATCH', at('/api/knowledge-base/:id', { id }), change))
export const readEntry = async (title: string) =>
  (await readOnce(KNOWLEDGE)).items.find((entry) => entry.title === title)
export const deleteEntry = (id: number) => changeKnowledge(sendJson('DELETE', at('/api/knowledge-base/:id', { id })))
export const askTestQuestion = (question: string) => sendJson('POST', '/api/knowledge-base/test', { question })
