import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useSWRConfig } from 'swr'
import { readText, writeText } from '@/core/storage'

/** By then everything that a page reads at its start has at least been asked for. */
const ASKED_MS = 5_000

/** As high as it was the last time in a window of this width. */
function lastHeight(name: string): number | undefined {
  const [width, height] = (readText(`kx_place:${name}`) ?? '').split(':').map(Number)
  return width === window.innerWidth ? height : undefined
}

interface Props {
  name: string
  /** In pixels of a wide window, for the first visit; it may follow from the answers that are there. */
  usual?: number
  children: ReactNode
}
/** Keeps the place of what comes late, so that the rows below it stand still. */
export function ReservedPlace({ name, usual, children }: Props) {
  const { box, least } = useReserved<HTMLDivElement>(name, usual)
  return (
    <div ref={box} className="kx-place" data-reserved={least > 0 || undefined} style={{ minHeight: least }}>
      {children}
    </div>
  )
}

/** The same for an element of one's own: `least` is how high it has to be at the moment. */
export function useReserved<E extends HTMLElement>(name: string, usual = 0) {
  const box = useRef<E>(null)
  const [last] = useState(() => lastHeight(name))
  const [isFilled, setFilled] = useState(false)
  const { cache } = useSWRConfig()
  useEffect(() => {
    const element = box.current
    if (!element) return
    const observer = new ResizeObserver(() => writeText(`kx_place:${name}`, `${innerWidth}:${element.offsetHeight}`))
    const isAwaited = () => [...cache.keys()].some((key) => cache.get(key)?.isLoading)
    const timer = setInterval(() => {
      // On a slow network an answer may take a minute: its place waits as long.
      if (isAwaited()) return
      clearInterval(timer)
      setFilled(true)
      observer.observe(element)
    }, ASKED_MS)
    return () => {
      clearInterval(timer)
      observer.disconnect()
    }
  }, [name, cache])
  const least = isFilled ? 0 : (last ?? (window.innerWidth > 900 ? usual : 0))
  return { box, least }
}
