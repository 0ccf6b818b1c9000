import { useState } from 'react'

/** One row of a list is open at a time. */
export function useOpenRow<Key>() {
  const [openKey, open] = useState<Key | null>(null)
  /** A save that ends late closes its own row, not the one that was opened meanwhile. */
  const close = (key: Key) => open((current) => (current === key ? null : current))
  return { openKey, open, close }
}
