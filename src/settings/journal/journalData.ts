import { useRead } from '@/core/api/reads'
import type { ActionLog } from '../records'

export const EVERYBODY = 'all'

export const useActionLog = (actor: string) =>
  useRead<ActionLog>(actor === EVERYBODY ? '/api/action-log' : `/api/action-log?actor_id=${actor}`, {
    refreshInterval: 30_000,
    keepPreviousData: true,
  })
