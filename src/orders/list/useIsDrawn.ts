import { useEffect, useState } from 'react'

/** True once the first answer is on the screen: counters, badges and code fetched ahead start then, not before. */
export function useIsDrawn(hasAnswer: boolean): boolean {
  const [isDrawn, setDrawn] = useState(false)
  useEffect(() => {
    if (!hasAnswer) return
    let timer: ReturnType<typeof setTimeout>
    const frame = requestAnimationFrame(() => {
      timer = setTimeout(() => setDrawn(true))
    })
    return () => {
      cancelAnimationFrame(frame)
      clearTimeout(timer)
    }
  }, [hasAnswer])
  return isDrawn
}
