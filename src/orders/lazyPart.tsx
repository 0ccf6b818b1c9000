import { type ComponentType, useEffect, useState } from 'react'

export interface LazyPart<P> {
  (props: P): React.ReactNode
  /** Fetches the code ahead. */
  preload: () => Promise<void>
}

/**
 * A part of a screen that loads when it is first shown; nothing stands in its place meanwhile. Once fetched ahead it
 * is there at once, which `React.lazy` never is.
 */
export function lazyPart<P extends object>(load: () => Promise<{ default: ComponentType<P> }>): LazyPart<P> {
  let Loaded: ComponentType<P> | undefined
  const preload = async () => {
    Loaded ??= (await load()).default
  }
  function Part(props: P) {
    const [, redraw] = useState<unknown>()
    useEffect(() => {
      if (Loaded) return
      preload().then(
        () => redraw({}),
        (problem) =>
          redraw(() => {
            throw problem // to the boundary around the screen
          }),
      )
    }, [])
    return Loaded ? <Loaded {...props} /> : null
  }
  return Object.assign(Part, { preload })
}

/** A dialog whose code loads when it first opens; it stays on the page afterwards, to close as smoothly as it came. */
export function lazyDialog<P extends { open: boolean }>(load: () => Promise<{ default: ComponentType<P> }>) {
  const Dialog = lazyPart(load)
  return function LazyDialog(props: P) {
    const [wasOpen, setWasOpen] = useState(props.open)
    if (props.open && !wasOpen) setWasOpen(true)
    return wasOpen ? <Dialog {...props} /> : null
  }
}
