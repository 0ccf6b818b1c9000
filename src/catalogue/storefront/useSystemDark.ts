import { useSyncExternalStore } from 'react'

const preference = () => matchMedia('(prefers-color-scheme: dark)')

function listen(changed: () => void) {
  const query = preference()
  query.addEventListener('change', changed)
  return () => query.removeEventListener('change', changed)
}

export const useSystemDark = () => useSyncExternalStore(listen, () => preference().matches)
