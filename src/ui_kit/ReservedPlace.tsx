import { type ComponentProps, useEffect, useRef, useState } from 'react'
import { useSWRConfig } from 'swr'
import { readText, writeText } from '@/core/storage'

/** By then everything that a page reads at its start has at least been asked for. */
const ASKED_MS = 5_000

/** As high as it was the last time in a window of this width. */
function lastHeight(name: string): number | undefined {
  const [width, height] = (readText(`kx_place:${name}`) ?? '').split(':').map(Number)
  return width === window.innerWidth ? height : undefined
}

/** Of what stands in the element now, without the place that is kept for more. */
function filledHeight(element: HTMLElement): number {
  const { cssText } = element.style
  element.style.minHeight = '0'
  element.style.height = 'fit-content'
  const height = element.offsetHeight
  element.style.cssText = cssText
  return height
}

interface Props extends ComponentProps<'div'> {
  name: string
  /** In pixels of a wide window, for the first visit; it may follow from the answers that are there. */
  usual?: number
  /** The same of a phone. */
  usualOnPhone?: number
}
/**
 * Keeps the place of what comes late, so that the rows below it stand still.
 * What today's content leaves empty is given back once everything is there, but not while the user points at
 * something around it: that would move away under the pointer.
 */
export function ReservedPlace({ name, usual = 0, usualOnPhone = 0, className = '', style, ...rest }: Props) {
  const box = useRef<HTMLDivElement>(null)
  const [last] = useState(() => lastHeight(name))
  const [isGivenBack, setGivenBack] = useState(false)
  const { cache } = useSWRConfig()
  useEffect(() => {
    const element = box.current
    const surroundings = element?.parentElement
    if (!element || !surroundings) return
    let hasCome = false
    let isPointedAt = false
    let isChangedByUser = false
    let known = last ?? 0
    /** What the user unfolds is folded again at the next visit; what has gone stays gone. */
    const remember = () => {
      const height = filledHeight(element)
      if (isChangedByUser && height > known) return
      known = height
      writeText(`kx_place:${name}`, `${innerWidth}:${height}`)
    }
    const changes = new MutationObserver(remember)
    const giveBack = () => hasCome && !isPointedAt && setGivenBack(true)
    const isAwaited = () => [...cache.keys()].some((key) => cache.get(key)?.isLoading)
    const timer = setInterval(() => {
      // On a slow network an answer may take a minute: its place waits as long.
      if (isAwaited()) return
      clearInterval(timer)
      hasCome = true
      remember()
      changes.observe(element, { childList: true, subtree: true })
      giveBack()
    }, ASKED_MS)
    const listeners = new AbortController()
    const { signal } = listeners
    const listen = (target: HTMLElement, event: string, handle: () => void) =>
      target.addEventListener(event, handle, { signal, passive: true })
    listen(element, 'click', () => {
      isChangedByUser = true
    })
    listen(surroundings, 'pointermove', () => {
      isPointedAt = true
    })
    listen(surroundings, 'pointerleave', () => {
      isPointedAt = false
      giveBack()
    })
    return () => {
      clearInterval(timer)
      changes.disconnect()
      listeners.abort()
    }
  }, [name, last, cache])
  const least = isGivenBack ? 0 : (last ?? (window.innerWidth > 900 ? usual : usualOnPhone))
  return (
    <div
      ref={box}
      className={`kx-place ${className}`}
      data-reserved={least > 0 || undefined}
      style={{ ...style, minHeight: least }}
      {...rest}
    />
  )
}
