import { type ComponentType, type ReactNode, use } from 'react'

/** A piece of the application with a bundle of its own. */
export interface Loadable<Props extends object> {
  (props: Props): ReactNode
  /** Has the bundle ready before it is needed. */
  fetch: () => Promise<unknown>
  isHere: () => boolean
}

let finding: Promise<unknown> | undefined
/** While it is being found out why a bundle did not come, nobody is told yet that it failed. */
export function waitBeforeFailing(until: Promise<unknown>) {
  finding = until
}

/**
 * Once the bundle is here the piece shows in the same render, where `lazy` would first put the waiting text on the page,
 * and React keeps that for a third of a second. Until then the nearest `Suspense` waits; `LazyPart` draws it without.
 */
export function loadable<Props extends object>(
  load: () => Promise<{ default: ComponentType<Props> }>,
): Loadable<Props> {
  let loading: Promise<ComponentType<Props>> | undefined
  let isHere = false
  const fetchIt = () => {
    if (loading) return loading
    const arrival = load().catch(async (problem) => {
      await finding
      throw problem
    })
    const bundle = arrival.then((loaded) => {
      // React reads a promise marked like this at once, without waiting for it.
      Object.assign(bundle, { status: 'fulfilled', value: loaded.default })
      isHere = true
      return loaded.default
    })
    // The next visit tries again; this one has to fail with what it waited for.
    bundle.catch(() =>
      setTimeout(() => {
        loading = undefined
      }, 1000),
    )
    loading = bundle
    return bundle
  }
  // biome-ignore lint/correctness/noComponentHookFactories: made once per screen, like `lazy`
  function Screen(props: Props) {
    const Loaded = use(fetchIt())
    return <Loaded {...props} />
  }
  return Object.assign(Screen, { fetch: fetchIt, isHere: () => isHere })
}
