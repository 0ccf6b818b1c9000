import { useEffect, useRef } from 'react'

/** Whether the component has left the screen: what comes late must not touch what stands there now. */
export function useIsGone() {
  const isGone = useRef(false)
  useEffect(() => {
    isGone.current = false
    return () => {
      isGone.current = true
    }
  }, [])
  return isGone
}
