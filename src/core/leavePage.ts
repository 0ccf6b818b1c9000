import { carryKept } from './kept'
import { reloading } from './reloading'
import { hasUnsaved } from './unsaved'

/** Longer than any start page takes: each attempt calls off the one before. */
const AGAIN_MS = 15_000
let isLeaving = false
/** The next page is on its way: a step back in the history would call it off. */
export const isLeavingPage = () => isLeaving

/**
 * The way out of the page wherever it ends or replaces what is on screen: a session, a ФОП, a version. The browser calls a
 * new page off when somebody presses Back or Escape, so it is asked for until the old one is gone, which shows nothing
 * of the account and takes no press meanwhile.
 */
export function leavePage(go = () => location.reload()) {
  if (isLeaving) return
  // Else the browser asks, and whoever stays needs the page.
  if (!hasUnsaved()) {
    isLeaving = true
    document.body.hidden = true
    for (const back of ['popstate', 'pageshow']) window.addEventListener(back, go)
    setInterval(go, AGAIN_MS)
  }
  go()
}

/** After the session was taken out of the browser, here or in another tab. */
export function leaveEndedSession() {
  if (!carryKept()) reloading.tellSessionOver?.()
  leavePage()
}
