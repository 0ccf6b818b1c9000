import { type ComponentType, useEffect, useState } from 'react'

/** A piece of a screen with a bundle of its own. */
export interface Part<P> {
  readonly load: () => Promise<{ default: ComponentType<P> }>
  Loaded?: ComponentType<P>
}
export const part = <P extends object>(load: Part<P>['load']): Part<P> => ({ load })

/** Fetches the code ahead. */
export async function preload<P>(wanted: Part<P> | null) {
  if (wanted) wanted.Loaded ??= (await wanted.load()).default
}

type PartProps<P> = { part: Part<P> | null } & P

/**
 * Draws a part; nothing stands in its place while its code is on the way. Fetched ahead it is there at once, which
 * `React.lazy` never is.
 */
export function LazyPart<P extends object>({ part: wanted, ...props }: PartProps<P>) {
  const [, redraw] = useState<unknown>()
  useEffect(() => {
    if (!wanted || wanted.Loaded) return
    preload(wanted).then(
      () => redraw({}),
      (problem) =>
        redraw(() => {
          throw problem // to the boundary around the screen
        }),
    )
  }, [wanted])
  const Loaded = wanted?.Loaded
  return Loaded ? <Loaded {...(props as unknown as P)} /> : null
}

/** A dialog whose code loads when it first opens; it stays on the page afterwards, to close as smoothly as it came. */
export function LazyDialog<P extends { open: boolean }>(props: PartProps<P>) {
  const [wasOpen, setWasOpen] = useState(props.open)
  if (props.open && !wasOpen) setWasOpen(true)
  return wasOpen ? <LazyPart {...props} /> : null
}
