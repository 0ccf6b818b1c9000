import { useState } from 'react'
import type { Addressed, AnswerTo } from '@/core/api/contract'
import type { ApiError } from '@/core/api/failures'
import { useRead } from '@/core/api/reads'
import { useDebounced } from '@/core/useDebounced'

const WAIT_MS = 280
/** Directories do not change while somebody fills in a form. */
const ONCE = { revalidateOnFocus: false, revalidateOnReconnect: false, revalidateIfStale: false }

interface Options {
  shopId?: number
  /** For what does change meanwhile: a text that is typed again is asked for again. */
  revalidateIfStale?: boolean
}
export interface Suggestions<T> {
  /** None until the answer to the current text is there. */
  items: readonly T[] | undefined
  /** Whether they belong to what stands in the field now, not to what stood there a moment ago. */
  isCurrent: boolean
  error: ApiError | undefined
  retry: () => void
}

type Item<A extends Addressed<'GET'>> = AnswerTo<'GET', A> extends { items?: (infer One)[] } ? One : never

/**
 * What a directory offers for a typed text, once typing pauses. `addressOf` gives null while there is nothing to ask.
 * A text that has been replaced meanwhile is never asked for.
 */
export function useSuggestions<A extends Addressed<'GET'>>(
  text: string,
  addressOf: (text: string) => A | null,
  options?: Options,
): Suggestions<Item<A>> {
  const waited = useDebounced(text, WAIT_MS)
  const [asked, setAsked] = useState<A | null>(null)
  if (waited === text) {
    const wanted = addressOf(text)
    if (wanted !== asked) setAsked(wanted)
  }
  const { data, error, mutate } = useRead(asked, { ...ONCE, ...options })
  const found = data as { items?: Item<A>[] } | undefined
  return {
    items: found && (found.items ?? []),
    isCurrent: waited === text,
    error: data ? undefined : error,
    retry: () => mutate(),
  }
}
