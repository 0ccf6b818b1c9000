import { useRead } from '@/core/api/reads'

interface UserRow {
  id: number
  email: string
  shops_count?: number
}

export function useAllUsers() {
  const { data, error, mutate } = useRead<UserRow[] | { users?: UserRow[]; items?: UserRow[] }>('/api/admin/users')
  const users = Array.isArray(data) ? data : data && (data.users ?? data.items ?? [])
  return { users, error, reload: mutate }
}
