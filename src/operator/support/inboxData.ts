import { refreshKeys, rereadKeys } from '@/core/api/reads'
import { readOnce, sendForm } from '@/core/api/requests'
import { adminRequest, THREADS_PATH, useAdminRead } from '../consoleData'
import type { SupportPage, SupportTemplate } from '../supportThread'

const SUPPORT_TEMPLATES_PATH = '/api/admin/support/templates'
const messagesPath = (threadId: number) => `${THREADS_PATH}/${threadId}/messages`

export const useThreadPage = (threadId: number) => useAdminRead<SupportPage>(messagesPath(threadId), 5)
export const readOlderPage = (threadId: number, beforeId: number) =>
  readOnce<Pick<SupportPage, 'messages' | 'has_more'>>(`${messagesPath(threadId)}?before_id=${beforeId}&limit=100`)
export const rereadThread = (threadId: number) => rereadKeys(messagesPath(threadId))

export async function sendReply(threadId: number, text: string, file?: File | null) {
  const form = new FormData()
  form.set('text', text)
  if (file) form.set('file', file)
  await sendForm(messagesPath(threadId), form)
  void refreshKeys(THREADS_PATH)
}

export const correctReply = (id: number, text: string) =>
  adminRequest<{ edited_tg?: boolean }>(`/api/admin/support/messages/${id}`, 'PATCH', { text }, THREADS_PATH)
export const dismissDraft = (id: number) =>
  adminRequest(`/api/admin/support/drafts/${id}/dismiss`, 'POST', undefined, THREADS_PATH)
export const saveTags = (threadId: number, tags: string[]) =>
  adminRequest(`${THREADS_PATH}/${threadId}/tags`, 'PUT', { tags }, THREADS_PATH)
export const saveOwner = (threadId: number, email: string) =>
  adminRequest(`${THREADS_PATH}/${threadId}/owner`, 'PUT', { email }, THREADS_PATH)

export type TemplateForm = Omit<SupportTemplate, 'id'> & { id?: number }
export const useTemplates = () => useAdminRead<{ items: SupportTemplate[] }>(SUPPORT_TEMPLATES_PATH)
export const saveTemplate = ({ id, ...template }: TemplateForm) =>
  adminRequest(
    id ? `${SUPPORT_TEMPLATES_PATH}/${id}` : SUPPORT_TEMPLATES_PATH,
    id ? 'PUT' : 'POST',
    template,
    SUPPORT_TEMPLATES_PATH,
  )
export const deleteTemplate = (id: number) =>
  adminRequest(`${SUPPORT_TEMPLATES_PATH}/${id}`, 'DELETE', undefined, SUPPORT_TEMPLATES_PATH)
