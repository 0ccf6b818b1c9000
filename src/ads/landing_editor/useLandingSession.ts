/*
 * Gives a component its own `LandingSession`, opened after mount, with its state followed as an
 * external store.
 */
import { useEffect, useState, useSyncExternalStore } from 'react'
import { useUnsaved } from '@/core/unsaved'
import { LandingSession } from './LandingSession'

export function useLandingSession(project: number) {
  // Made once: a later render with another `project` keeps the first session.
  const [session] = useState(() => new LandingSession(project))
  const state = useSyncExternalStore(session.watch, session.getState)

  useEffect(() => {
    session.open()
  }, [session])
  useUnsaved(() => !session.isSaved)

  return { session, state }
}
