import { carryKept } from '@/core/kept'
import { leavePage } from '@/core/leavePage'
import { waitBeforeFailing } from '@/core/loading/loadable'
import { reloading } from '@/core/reloading'
import { readSession, writeSession } from '@/core/storage'
import { isReplaced, loadedBuild } from './newBuild'

const GAP = 30_000
let isLeaving = false

/** True while the page is on its way out for the missing file: no error is worth showing any more. */
export const isLeavingForLostChunk = () => isLeaving

/** A bundle that a newer build has replaced comes back by a reload; one that keeps failing must not reload for ever. */
export function reloadForLostChunk(): boolean {
  if (isLeaving) return true
  // Without a connection a reload would take the whole page away.
  if (navigator.onLine === false) return false
  if ((window.__kxBusy ?? 0) > 0) return false
  const last = Number(readSession('kx_chunk_reload')) || 0
  if (Date.now() - last < GAP || !carryKept()) return false
  writeSession('kx_chunk_reload', String(Date.now()))
  if (readSession('kx_chunk_reload') === null) return false
  isLeaving = true
  leavePage()
  return true
}

/** On a weak network a bundle fails too, and then a reload would only lose more. */
export function guardChunkLoads() {
  const loaded = loadedBuild()
  let asking: Promise<void> | undefined
  async function ask() {
    const isLost = await isReplaced(loaded)
    asking = undefined
    if (!isLost) return
    // What waits for the bundle goes on waiting until the page is gone.
    if (reloadForLostChunk()) return new Promise<void>(() => {})
    throw new Error(reloading.newVersion)
  }
  window.addEventListener('vite:preloadError', () => {
    asking ??= ask()
    asking.catch(() => {})
    waitBeforeFailing(asking)
  })
}
