import { useEffect, useState } from 'react'

const SLOW_MS = 300

/** True once something has been loading for a while: only then is a sign of waiting worth its flicker. */
export function useIsSlow(isLoading: boolean): boolean {
  const [isSlow, setSlow] = useState(false)
  useEffect(() => {
    if (isSlow === isLoading) return
    if (isSlow) return setSlow(false)
    const timer = setTimeout(() => setSlow(true), SLOW_MS)
    return () => clearTimeout(timer)
  }, [isLoading, isSlow])
  return isSlow && isLoading
}
