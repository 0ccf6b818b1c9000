import { useSyncExternalStore } from 'react'

const listen = (changed: () => void) => {
  window.addEventListener('resize', changed)
  return () => window.removeEventListener('resize', changed)
}
/** True while the window is at most `most` px wide. */
export function useIsMobile(most = 760): boolean {
  return useSyncExternalStore(listen, () => window.innerWidth <= most)
}

/** A finger works here: fields don't take the focus by themselves, or the keyboard would cover the screen. */
export const NO_AUTO_KEYBOARD = typeof window !== 'undefined' && window.matchMedia('(pointer: coarse)').matches
