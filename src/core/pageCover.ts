import { useEffect, useSyncExternalStore } from 'react'

let covers = 0
const watchers = new Set<() => void>()

function count(change: number) {
  covers += change
  for (const tell of watchers) tell()
}
function watch(tell: () => void) {
  watchers.add(tell)
  return () => watchers.delete(tell)
}

/** For what stands in place of the page and needs the seller's whole attention: the wizard, the first sync. */
export function useCoversPage() {
  useEffect(() => {
    count(1)
    return () => count(-1)
  }, [])
}

export const useIsPageCovered = () => useSyncExternalStore(watch, () => covers > 0)
