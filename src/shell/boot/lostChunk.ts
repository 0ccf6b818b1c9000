import { readSession, writeSession } from '@/core/storage'

const GAP = 30_000
let isLeaving = false

/** True while the page is on its way out for the missing file: no error is worth showing any more. */
export const isLeavingForLostChunk = () => isLeaving

/** A bundle that a newer build has replaced comes back by a reload; one that keeps failing must not reload for ever. */
export function reloadForLostChunk(): boolean {
  if (isLeaving) return true
  // Without a connection a reload would take the whole page away.
  if (navigator.onLine === false) return false
  const last = Number(readSession('kx_chunk_reload')) || 0
  if (Date.now() - last < GAP) return false
  writeSession('kx_chunk_reload', String(Date.now()))
  if (readSession('kx_chunk_reload') === null) return false
  isLeaving = true
  location.reload()
  return true
}

export function guardChunkLoads() {
  window.addEventListener('vite:preloadError', (event) => {
    if (reloadForLostChunk()) event.preventDefault()
  })
}

const LOST_CHUNK = /_result|dynamically imported module|Importing a module script failed|Loading chunk|Failed to fetch/i
export const namesLostChunk = (message: string) => LOST_CHUNK.test(message)
