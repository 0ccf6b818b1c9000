import { useSyncExternalStore } from 'react'
import { kyivDay, localDay } from './time'

const daysAt = (time: number) => `${localDay(new Date(time))} ${kyivDay(time)}`
let seenAt = Date.now()
let turns = 0

function everyMinute(onTurn: () => void) {
  function look() {
    const now = Date.now()
    if (daysAt(now) !== daysAt(seenAt)) turns++
    seenAt = now
    onTurn()
  }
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
/**
 * How often a day has begun since the start, the user's own or Kyiv's. Who reads it is drawn anew then: a page that stays open
 * overnight.
 */
export const useDayTurns = () => useSyncExternalStore(everyMinute, () => turns)
