import { useSyncExternalStore } from 'react'

function subscribe(onChange: () => void) {
  window.addEventListener('scroll', onChange, { passive: true })
  window.addEventListener('resize', onChange)
  return () => {
    window.removeEventListener('scroll', onChange)
    window.removeEventListener('resize', onChange)
  }
}

/** Something about the window's size or scroll position; the caller is drawn anew only when the answer changes. */
export const useWindowFact = (isSo: () => boolean) => useSyncExternalStore(subscribe, isSo)
