/*
 * Holds the drawers' reads of one account: each hook fills a path with the id and its limits and
 * passes it to useAdminRead.
 */
import { at } from '@/core/api/contract'
import { useAdminRead } from '../consoleData'

export const useUserActivity = (id: number) => useAdminRead(at('/api/admin/users/:id/activity', { id, limit: 80 }))
export const useAiCost = (id: number) => useAdminRead(at('/api/admin/users/:id/ai-cost', { id, days: 30 }))
export const useAiEvents = (id: number) =>
  useAdminRead(at('/api/admin/users/:id/ai-events', { id, days: 7, limit: 100 }))
/**
 * The one hook here whose period the caller picks.
 */
export const useUserMetrics = (id: number, days: number) =>
  useAdminRead(at('/api/admin/users/:id/billing-metrics', { id, period_days: days }))
export const useUserSessions = (id: number) => useAdminRead(at('/api/admin/users/:id/sessions', { id, limit: 30 }))
