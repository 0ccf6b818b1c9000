import type { AiCostRecord, AiUsageEvent, UserActivityEvent, UserMetricsReport, UserSessionRecord } from '../adminUser'
import { USERS_PATH, useAdminRead } from '../consoleData'

export const useUserActivity = (id: number) =>
  useAdminRead<{ user: { id: number; email: string }; events: UserActivityEvent[] }>(
    `${USERS_PATH}/${id}/activity?limit=80`,
  )
export const useAiCost = (id: number) => useAdminRead<AiCostRecord>(`${USERS_PATH}/${id}/ai-cost?days=30`)
export const useAiEvents = (id: number) =>
  useAdminRead<{ count: number; items: AiUsageEvent[] }>(`${USERS_PATH}/${id}/ai-events?days=7&limit=100`)
export const useUserMetrics = (id: number, days: number) =>
  useAdminRead<UserMetricsReport>(`${USERS_PATH}/${id}/billing-metrics?period_days=${days}`)
export const useUserSessions = (id: number) =>
  useAdminRead<{ sessions: UserSessionRecord[] }>(`${USERS_PATH}/${id}/sessions?limit=30`)
