import { useEffect, useRef, useState } from 'react'
import { showToast } from '../events'
import { reloading } from '../reloading'
import type { Loadable } from './loadable'

type PartProps<Props extends object> = { part: Loadable<Props> } & Props

const AGAIN_MS = 10_000

/**
 * Nothing stands in the part's place while its bundle is on the way, and the screen around it does not wait. Nor does it
 * go when the bundle fails: a dialog closes, to be opened again, and anything else comes as soon as it can.
 */
export function LazyPart<Props extends object>({ part: Part, ...props }: PartProps<Props>) {
  const [, redraw] = useState<unknown>()
  const latest = useRef<{ onClose?: unknown }>(props)
  latest.current = props
  useEffect(() => {
    if (Part.isHere()) return
    let isGone = false
    let isClosed = false
    let timer: number | undefined
    function handleFailure(problem: unknown) {
      if (isGone) return
      timer = window.setTimeout(fetchPart, AGAIN_MS)
      const { onClose } = latest.current
      if (!(onClose instanceof Function)) return reloading.tellMissingPart?.(problem)
      if (isClosed) return
      isClosed = true
      showToast({ ok: false, title: 'Не вдалося відкрити', text: 'Спробуйте ще раз або перезавантажте сторінку.' })
      onClose()
    }
    const fetchPart = () => void Part.fetch().then(() => redraw({}), handleFailure)
    fetchPart()
    return () => {
      isGone = true
      clearTimeout(timer)
    }
  }, [Part])
  return Part.isHere() ? <Part {...(props as unknown as Props)} /> : null
}

/** A dialog whose code loads when it first opens; it stays on the page afterwards, to close as smoothly as it came. */
export function LazyDialog<Props extends { open: boolean }>(props: PartProps<Props>) {
  const [wasOpen, setWasOpen] = useState(props.open)
  if (props.open && !wasOpen) setWasOpen(true)
  // One that has failed is fetched anew when it is opened again.
  return props.open || (wasOpen && props.part.isHere()) ? <LazyPart {...props} /> : null
}
