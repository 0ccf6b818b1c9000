/*
 * Reads the action log for one person or for everybody, again every 30 seconds.
 */
import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import '../settingsContract'

/**
 * Not an id: with it the request carries no `actor_id`.
 */
export const EVERYBODY = 'all'

/** The server sends no more. */
export const MOST_ENTRIES = 200

export const useActionLog = (actor: string) =>
  useRead(at('/api/action-log', actor === EVERYBODY ? {} : { actor_id: Number(actor) }), {
    refreshInterval: 30_000,
    keepPreviousData: true,
  })
