import { useSyncExternalStore } from 'react'
import { localToday } from './time'

function everyMinute(look: () => void) {
  const timer = setInterval(look, 60_000)
  // Timers rest while the computer sleeps, and whoever opens it in the morning looks at once.
  window.addEventListener('focus', look)
  document.addEventListener('visibilitychange', look)
  return () => {
    clearInterval(timer)
    window.removeEventListener('focus', look)
    document.removeEventListener('visibilitychange', look)
  }
}
/** The user's own day. Who reads it is drawn anew with the next one: a page that stays open overnight. */
export const useToday = () => useSyncExternalStore(everyMinute, localToday)
