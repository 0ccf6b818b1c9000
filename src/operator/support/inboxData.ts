import { at } from '@/core/api/contract'
import { rereadKeys } from '@/core/api/freshReads'
import { refreshKeys } from '@/core/api/reads'
import { readOnce, sendForm, sendJson } from '@/core/api/requests'
import { recordAt, recordIn } from '@/core/api/sharedRecord'
import { AUDIT_PATH, adminWrite, THREADS_PATH, useAdminRead } from '../consoleData'
import type { SupportDraft, SupportTemplate } from '../supportThread'

const TEMPLATES = '/api/admin/support/templates'
const messagesPath = (id: number) => at('/api/admin/support/threads/:id/messages', { id })

export const useThreadPage = (threadId: number) => useAdminRead(messagesPath(threadId), 5)
export const readOlderPage = (threadId: number, beforeId: number) =>
  readOnce(at('/api/admin/support/threads/:id/messages', { id: threadId, before_id: beforeId, limit: 100 }))
export const rereadThread = (threadId: number) => rereadKeys(messagesPath(threadId))

export async function sendReply(threadId: number, text: string, file?: File | null) {
  const form = new FormData()
  form.set('text', text)
  if (file) form.set('file', file)
  await sendForm(messagesPath(threadId), form)
  void refreshKeys(THREADS_PATH)
}

/** A colleague may have sent or dropped it since the last poll: the client must not get it twice. */
export async function sendDraft(threadId: number, { id, text }: SupportDraft) {
  const { draft } = await readOnce(messagesPath(threadId))
  if (draft?.id !== id) throw new Error('Цю чернетку вже хтось обробив.')
  await sendReply(threadId, text)
}

export const correctReply = (id: number, text: string) =>
  adminWrite(sendJson('PATCH', at('/api/admin/support/messages/:id', { id }), { text }), THREADS_PATH)
export const dismissDraft = (id: number) =>
  adminWrite(sendJson('POST', at('/api/admin/support/drafts/:id/dismiss', { id })), THREADS_PATH)
export const taggedUser = (id: number) => recordAt(messagesPath(id), ({ user }) => user, THREADS_PATH, AUDIT_PATH)
export const saveTags = (id: number, tags: string[]) =>
  sendJson('PUT', at('/api/admin/support/threads/:id/tags', { id }), { tags })
export const saveOwner = (id: number, email: string) =>
  adminWrite(sendJson('PUT', at('/api/admin/support/threads/:id/owner', { id }), { email }), THREADS_PATH)

export type TemplateForm = Omit<SupportTemplate, 'id'> & { id?: number }
export const useTemplates = () => useAdminRead(TEMPLATES)
export const rereadTemplates = () => rereadKeys(TEMPLATES)
export const templateIn = (id: number) =>
  recordIn(
    TEMPLATES,
    id,
    ({ items }) => items,
    (template) => template,
    AUDIT_PATH,
  )
export const saveTemplate = (id: number, { label, text }: TemplateForm) =>
  sendJson('PUT', at('/api/admin/support/templates/:id', { id }), { label, text })
export const addTemplate = (template: TemplateForm) => adminWrite(sendJson('POST', TEMPLATES, template), TEMPLATES)
export const deleteTemplate = (id: number) =>
  adminWrite(sendJson('DELETE', at('/api/admin/support/templates/:id', { id })), TEMPLATES)
