import { useEffect, useState } from 'react'

/** Asks once the question has rested for `ms`; an answer to an older one is dropped, and a failure keeps the last answer. */
export function useLateAnswer<T>(ask: (() => Promise<T>) | null, ms: number) {
  const [state, setState] = useState<{ answer?: T; error?: unknown }>({})
  useEffect(() => {
    if (!ask) return setState({})
    let isWanted = true
    const timer = setTimeout(
      () =>
        ask().then(
          (answer) => isWanted && setState({ answer }),
          (error) => isWanted && setState((known) => ({ ...known, error })),
        ),
      ms,
    )
    return () => {
      isWanted = false
      clearTimeout(timer)
    }
  }, [ask, ms])
  return { ...state, replace: (answer?: T) => setState({ answer }) }
}
