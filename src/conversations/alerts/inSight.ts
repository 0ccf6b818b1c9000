import { getActiveShopId } from '@/core/api/browserSession'

/** Windows with another ФОП have other news. */
const lockName = () => `kx-in-sight:${getActiveShopId()}`

/** Holds a lock, shared by all windows, for as long as this one can be seen. */
export function showInSight(): () => void {
  let hide = () => {}
  function follow() {
    hide()
    if (document.hidden) return
    const hidden = new Promise<void>((resolve) => (hide = resolve))
    void navigator.locks?.request(lockName(), { mode: 'shared' }, () => hidden).catch(() => {})
  }
  follow()
  document.addEventListener('visibilitychange', follow)
  return () => {
    document.removeEventListener('visibilitychange', follow)
    hide()
  }
}

/** Whether this window is hidden, and another one that tells the same is not. */
export async function isSeenElsewhere(): Promise<boolean> {
  if (!document.hidden) return false
  const locks = await navigator.locks?.query()
  return Boolean(locks?.held?.some(({ name }) => name === lockName()))
}
