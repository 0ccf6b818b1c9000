import { useSyncExternalStore } from 'react'

const listen = (changed: () => void) => {
  window.addEventListener('resize', changed)
  return () => window.removeEventListener('resize', changed)
}
/** True while the window is at most `most` px wide. */
export function useIsMobile(most = 760): boolean {
  return useSyncExternalStore(listen, () => window.innerWidth <= most)
}

export const IS_TOUCH = typeof window !== 'undefined' && window.matchMedia('(pointer: coarse)').matches
/** Fields don't take the focus by themselves there, or the keyboard would cover the screen. */
export const NO_AUTO_KEYBOARD = IS_TOUCH
