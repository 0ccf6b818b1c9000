import { useEffect, useState } from 'react'
import { afterFrame } from './idle'

/** True once the content is on the screen: counters, badges and code fetched ahead start then, not before. */
export function useIsDrawn(hasContent = true): boolean {
  const [isDrawn, setDrawn] = useState(false)
  useEffect(() => (hasContent ? afterFrame(() => setDrawn(true)) : undefined), [hasContent])
  return isDrawn
}
