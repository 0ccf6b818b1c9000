/*
 * Binds the assistant's admin endpoints to the console's read and write helpers. The list of
 * talks, its reread and the write that sends words all use the same `CHATS` path, so a change to
 * that path has to reach all three together.
 */
import { at } from '@/core/api/contract'
import { rereadKeys } from '@/core/api/freshReads'
import { sendJson } from '@/core/api/requests'
import { adminWrite, useAdminRead } from '../consoleData'

const CHATS = '/api/onboarding/admin/chats'

export const useAssistantChats = (days: number, status: string, search: string) =>
  useAdminRead(at(CHATS, { days, status, q: search }), 30)
export const useAssistantAccounts = (days: number) => useAdminRead(at('/api/onboarding/admin/accounts', { days }), 60)
/**
 * While the funnel is closed no path is built, and the read hook gets `null` in its place.
 */
export const useAssistantFunnel = (days: number, isOpen: boolean) =>
  useAdminRead(isOpen ? at('/api/onboarding/admin/funnel', { days }) : null, 120)
export const useAssistantUser = (id: number) => useAdminRead(at('/api/onboarding/admin/user/:id', { id }))

/** The talks show whether words whose answer was lost have arrived. */
export const rereadTalks = () => rereadKeys(CHATS)
export const sayAsMascot = (user_id: number, text: string, mode: 'bubble' | 'chat') =>
  adminWrite(sendJson('POST', '/api/onboarding/admin/say', { user_id, text, mode }), CHATS)
