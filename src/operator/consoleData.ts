/*
 * Holds what the console's tabs share for talking to the server: the addresses, the polled reads,
 * the wrapper for writes and the wording of failures. Reads go through `useAdminRead`, which fixes
 * the session rule and turns seconds into milliseconds; writes go through `adminWrite`, which
 * names the reads to renew and adds the audit log to them. It also starts a session as another
 * user.
 */
import type { SWRResponse } from 'swr'
import { beginActing } from '@/core/api/browserSession'
import { type Addressed, at } from '@/core/api/contract'
import { type ApiError, errorText } from '@/core/api/failures'
import { thenRefreshed } from '@/core/api/freshReads'
import { useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { leavePage } from '@/core/leavePage'
import { mayReload } from '@/core/unsaved'
import type { AdminUserRecord } from './adminUser'
import './operatorContract'

/**
 * These addresses serve both as read keys and as the prefixes given to `adminWrite`, so a read and
 * the writes that affect it must use the same constant.
 */
export const USERS_PATH = '/api/admin/users'
export const METRICS_PATH = '/api/admin/metrics'
export const THREADS_PATH = '/api/admin/support/threads'
export const AUDIT_PATH = '/api/admin/audit-log'

/** Every read of the console: a refusal makes it fail, and signs nobody out. */
export const useAdminRead = <A extends Addressed<'GET'>>(
  address: A | null,
  everySeconds = 0,
  revalidateOnFocus = true,
) => useRead(address, { keepsSession: true, refreshInterval: everySeconds * 1_000, revalidateOnFocus })
export type AdminRead<T> = SWRResponse<T, ApiError>

/** Ends once the reads that begin with `changed` show what was written. */
export const adminWrite = <T>(write: Promise<T>, ...changed: string[]) => thenRefreshed(write, changed, AUDIT_PATH)

export const useAdminMetrics = () => useAdminRead(METRICS_PATH, 30)
export const useAdminUsers = () => useAdminRead(USERS_PATH, 20)
/**
 * Renewed every ten minutes, and not when the window regains focus.
 */
export const useUsersProfit = () => useAdminRead('/api/admin/users-profit', 600, false)
/**
 * Polls every 5 seconds while the threads are on screen, and every 20 otherwise.
 */
export const useSupportThreads = (isShown: boolean) => useAdminRead(THREADS_PATH, isShown ? 5 : 20)

export const failureText = (problem: unknown) => `Помилка: ${errorText(problem, String)}`
export const alertFailure = (problem: unknown) => alert(failureText(problem))

/**
 * A declined confirmation ends it before any request is sent.
 */
export async function impersonateUser({ id, email }: Pick<AdminUserRecord, 'id' | 'email'>) {
  if (!confirm(`Зайти як ${email}?\n\nТокен діє 2 години. Ваш збережеться — зможете повернутись.`)) return
  try {
    const { token, user_email } = await sendJson('POST', at('/api/admin/users/:id/impersonate', { id }))
    // Asked after the token has arrived but before the session is switched: a refusal here drops
    // the token and leaves the admin's own session in place.
    if (!mayReload()) return
    // Must come before the page is left, so that "/" loads with the new session already set.
    beginActing(token, user_email)
    leavePage(() => location.assign('/'))
  } catch (problem) {
    alertFailure(problem)
  }
}
