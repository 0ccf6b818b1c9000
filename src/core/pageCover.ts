import { useEffect, useSyncExternalStore } from 'react'
import { makeHearers } from './hearers'

let covers = 0
const { listen, tell } = makeHearers()

function count(change: number) {
  covers += change
  tell()
}

/** For what stands in place of the page and needs the seller's whole attention: the wizard, the first sync. */
export function useCoversPage() {
  useEffect(() => {
    count(1)
    return () => count(-1)
  }, [])
}

export const useIsPageCovered = () => useSyncExternalStore(listen, () => covers > 0)
