import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import '../settingsContract'

export const EVERYBODY = 'all'

export const useActionLog = (actor: string) =>
  useRead(at('/api/action-log', actor === EVERYBODY ? {} : { actor_id: Number(actor) }), {
    refreshInterval: 30_000,
    keepPreviousData: true,
  })
