import { useEffect, useState, useSyncExternalStore } from 'react'
import { LandingSession } from './LandingSession'

export function useLandingSession(project: number) {
  const [session] = useState(() => new LandingSession(project))
  const state = useSyncExternalStore(session.watch, session.getState)

  useEffect(() => {
    session.open()
    const askFirst = (event: BeforeUnloadEvent) => {
      if (!session.isSaved) event.preventDefault()
    }
    window.addEventListener('beforeunload', askFirst)
    return () => window.removeEventListener('beforeunload', askFirst)
  }, [session])

  return { session, state }
}
