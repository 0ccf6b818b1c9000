import { type ReactNode, useEffect, useRef, useState } from 'react'
import { readText, writeText } from '@/core/storage'

/** By then everything that a page reads at its start is there, or has failed. */
const SETTLED_MS = 5_000

/** As high as it was the last time in a window of this width. */
function lastHeight(name: string): number | undefined {
  const [width, height] = (readText(`kx_place:${name}`) ?? '').split(':').map(Number)
  return width === window.innerWidth ? height : undefined
}

interface Props {
  name: string
  /** In pixels of a wide window, for the first visit. */
  usual?: number
  children: ReactNode
}
/** Keeps the place of what comes late, so that the rows below it stand still. */
export function ReservedPlace({ name, usual = 0, children }: Props) {
  const box = useRef<HTMLDivElement>(null)
  const [least, setLeast] = useState(() => lastHeight(name) ?? (window.innerWidth > 900 ? usual : 0))
  useEffect(() => {
    const element = box.current
    if (!element) return
    const observer = new ResizeObserver(() => writeText(`kx_place:${name}`, `${innerWidth}:${element.offsetHeight}`))
    const timer = setTimeout(() => {
      setLeast(0)
      observer.observe(element)
    }, SETTLED_MS)
    return () => {
      clearTimeout(timer)
      observer.disconnect()
    }
  }, [name])
  return (
    <div ref={box} className="kx-place" data-reserved={least > 0 || undefined} style={{ minHeight: least }}>
      {children}
    </div>
  )
}
