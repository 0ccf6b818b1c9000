import { useSyncExternalStore } from 'react'
import { localToday } from './time'

function everyMinute(look: () => void) {
  const timer = setInterval(look, 60_000)
  return () => clearInterval(timer)
}
/** The user's own day. Who reads it is drawn anew with the next one: a page that stays open overnight. */
export const useToday = () => useSyncExternalStore(everyMinute, localToday)
