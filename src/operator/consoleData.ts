import { beginActing } from '@/core/api/browserSession'
import { errorText } from '@/core/api/failures'
import { refreshKeys, useRead } from '@/core/api/reads'
import { sendJson, type WriteMethod } from '@/core/api/requests'
import type { AdminMetricsRecord, AdminUserRecord, ProfitByUser } from './adminUser'
import type { SupportThreads } from './supportThread'

export const USERS_PATH = '/api/admin/users'
export const METRICS_PATH = '/api/admin/metrics'
export const THREADS_PATH = '/api/admin/support/threads'
export const AUDIT_PATH = '/api/admin/audit-log'

/** Every read of the console: a refusal makes it fail, and signs nobody out. */
export const useAdminRead = <T>(path: string | null, everySeconds = 0, revalidateOnFocus = true) =>
  useRead<T>(path, { keepsSession: true, refreshInterval: everySeconds * 1_000, revalidateOnFocus })
export type AdminRead<T> = ReturnType<typeof useAdminRead<T>>

/** A write; it ends once the reads that begin with `changed` show it. */
export async function adminRequest<T = unknown>(
  path: string,
  method: WriteMethod,
  body?: unknown,
  ...changed: string[]
) {
  const answer = await sendJson<T>(method, path, body)
  await refreshKeys(AUDIT_PATH, ...changed)
  return answer
}

export const useAdminMetrics = () => useAdminRead<AdminMetricsRecord>(METRICS_PATH, 30)
export const useAdminUsers = () => useAdminRead<{ users: AdminUserRecord[] }>(USERS_PATH, 20)
export const useUsersProfit = () => useAdminRead<{ profit: ProfitByUser }>('/api/admin/users-profit', 600, false)
export const useSupportThreads = (isShown: boolean) => useAdminRead<SupportThreads>(THREADS_PATH, isShown ? 5 : 20)

export const failureText = (problem: unknown) => `Помилка: ${errorText(problem, String)}`
export const alertFailure = (problem: unknown) => alert(failureText(problem))

export async function impersonateUser({ id, email }: Pick<AdminUserRecord, 'id' | 'email'>) {
  if (!confirm(`Зайти як ${email}?\n\nТокен діє 2 години. Ваш збережеться — зможете повернутись.`)) return
  try {
    const { token, user_email } = await sendJson<{ token: string; user_email: string }>(
      'POST',
      `${USERS_PATH}/${id}/impersonate`,
    )
    beginActing(token, user_email)
    location.assign('/')
  } catch (problem) {
    alertFailure(problem)
  }
}
