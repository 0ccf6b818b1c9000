import { useEffect, useEffectEvent } from 'react'
import { disownSession } from './api/browserSession'
import { storedUser } from './session'

/**
 * All tabs share one session: when another one signs out, or in as somebody else, this one speaks for nobody, and
 * `leave` ends it. `own` is whose screens are shown.
 */
export function useSharedSession(own: number | undefined, leave: () => void) {
  const handleEnd = useEffectEvent(leave)
  useEffect(() => {
    if (own === undefined) return
    let known: number | undefined = own
    const hear = () => {
      const now = storedUser()?.id
      // Whoever stays for a text is asked once, not with every change that the other tab stores.
      if (now === known) return
      known = now
      disownSession(now !== own)
      if (now !== own) handleEnd()
    }
    // Nobody tells a page that waits in the browser's cache for Back.
    const news = ['storage', 'pageshow']
    for (const event of news) window.addEventListener(event, hear)
    return () => {
      for (const event of news) window.removeEventListener(event, hear)
    }
  }, [own])
}
