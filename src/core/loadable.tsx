import { type ComponentType, use } from 'react'

/**
 * A screen with a bundle of its own. Once that is here the screen shows in the same render,
 * where `lazy` would first put the waiting text on the page, and React keeps that for a third of a second.
 */
export function loadable<Props extends object>(load: () => Promise<{ default: ComponentType<Props> }>) {
  let loading: Promise<void> | undefined
  let Loaded: ComponentType<Props> | undefined
  const fetchIt = () => {
    loading ??= load().then(
      (bundle) => {
        Loaded = bundle.default
        // How React marks a promise that it has seen through: it need not wait for this one any more.
        Object.assign(loading ?? {}, { status: 'fulfilled', value: undefined })
      },
      (problem) => {
        // The next visit tries again; this one has to fail with what it waited for.
        setTimeout(() => {
          loading = undefined
        }, 1000)
        throw problem
      },
    )
    return loading
  }
  // biome-ignore lint/correctness/noComponentHookFactories: made once per screen, like `lazy`
  function Screen(props: Props) {
    use(fetchIt())
    return Loaded && <Loaded {...props} />
  }
  return Object.assign(Screen, { fetch: fetchIt })
}
