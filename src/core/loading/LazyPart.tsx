import { useEffect, useState } from 'react'
import type { Loadable } from './loadable'

type PartProps<Props extends object> = { part: Loadable<Props> } & Props

/** Nothing stands in the part's place while its bundle is on the way, and the screen around it does not wait. */
export function LazyPart<Props extends object>({ part: Part, ...props }: PartProps<Props>) {
  const [, redraw] = useState<unknown>()
  useEffect(() => {
    if (Part.isHere()) return
    Part.fetch().then(
      () => redraw({}),
      (problem) =>
        redraw(() => {
          throw problem // to the boundary around the screen
        }),
    )
  }, [Part])
  return Part.isHere() ? <Part {...(props as unknown as Props)} /> : null
}

/** A dialog whose code loads when it first opens; it stays on the page afterwards, to close as smoothly as it came. */
export function LazyDialog<Props extends { open: boolean }>(props: PartProps<Props>) {
  const [wasOpen, setWasOpen] = useState(props.open)
  if (props.open && !wasOpen) setWasOpen(true)
  return wasOpen ? <LazyPart {...props} /> : null
}
