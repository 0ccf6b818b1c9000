/*
 * Reads the admin user list and hands callers a plain array, whichever of the accepted shapes the
 * answer has.
 */
import { useRead } from '@/core/api/reads'
import type { AdminUserRecord } from '@/operator/adminUser'

type Users = { users?: AdminUserRecord[]; items?: AdminUserRecord[] } | AdminUserRecord[]
/** The server may also answer with the bare list. */
const listed = (answer: Users) => (Array.isArray(answer) ? answer : (answer.users ?? answer.items ?? []))

export function useAllUsers() {
  const { data, error, mutate } = useRead('/api/admin/users')
  // Without an answer `users` stays undefined, which keeps "not loaded" apart from an empty list.
  return { users: data && listed(data), error, reload: mutate }
}
