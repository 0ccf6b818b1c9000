import { type ComponentType, use } from 'react'

/**
 * A screen with a bundle of its own. Once that is here the screen shows in the same render,
 * where `lazy` would first put the waiting text on the page, and React keeps that for a third of a second.
 */
export function loadable<Props extends object>(load: () => Promise<{ default: ComponentType<Props> }>) {
  let loading: Promise<ComponentType<Props>> | undefined
  const fetchIt = () => {
    if (loading) return loading
    const bundle = load().then((loaded) => {
      // React reads a promise marked like this at once, without waiting for it.
      Object.assign(bundle, { status: 'fulfilled', value: loaded.default })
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
  return Object.assign(Screen, { fetch: fetchIt })
}
