import { refreshKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson, type WriteMethod } from '@/core/api/requests'
import type { ChatTemplateDraft, ViberFilters, ViberPreviewAnswer } from '../chatTemplate'
import type { KnowledgeEntryRecord } from '../knowledge'
import '../settingsContract'

const TEMPLATES = '/api/chat-templates'
const KNOWLEDGE = '/api/knowledge-base'

const changeTemplates = (method: WriteMethod, path: string, body?: unknown) =>
  sendJson(method, TEMPLATES + path, body).finally(() => refreshKeys(TEMPLATES))

export const useTemplates = () => useRead(TEMPLATES)
export const saveTemplate = (id: number | undefined, draft: ChatTemplateDraft) =>
  id === undefined ? changeTemplates('POST', '', draft) : changeTemplates('PATCH', `/${id}`, draft)
export const readTemplate = async (id: number) =>
  (await readOnce(TEMPLATES)).items.find((template) => template.id === id)
export const deleteTemplate = (id: number) => changeTemplates('DELETE', `/${id}`)
export const addViberPresets = () => changeTemplates('POST', '/viber-presets')
export const previewTemplate = (asked: ViberFilters & { text: string }) =>
  sendJson<ViberPreviewAnswer>('POST', `${TEMPLATES}/viber-preview`, asked)

async function changeKnowledge(method: WriteMethod, path: string, body?: unknown) {
  await sendJson(method, KNOWLEDGE + path, body)
  await refreshKeys(KNOWLEDGE)
}

export const useKnowledge = () => useRead(KNOWLEDGE)
export const useKnowledgeFacts = () => useRead('/api/knowledge-base/facts').data
export const addEntry = (entry: Pick<KnowledgeEntryRecord, 'title' | 'content' | 'sort_order'>) =>
  changeKnowledge('POST', '', entry)
export const changeEntry = (id: number, change: { content?: string; enabled: boolean }) =>
  changeKnowledge('PATCH', `/${id}`, change)
export const readEntry = async (id: number) => (await readOnce(KNOWLEDGE)).items.find((entry) => entry.id === id)
export const deleteEntry = (id: number) => changeKnowledge('DELETE', `/${id}`)
export const askTestQuestion = (question: string) =>
  sendJson<{ answer: string }>('POST', `${KNOWLEDGE}/test`, { question })
