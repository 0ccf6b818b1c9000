import { useEffect, useMemo, useState } from 'react'
import { errorText } from '@/core/api/failures'
import type { SelectionKey } from '../trackedProducts'
import { readSelectionKeys } from './selectionData'

/** What is tracked and hidden at the moment the dialog opens; never an answer of an earlier opening. */
export function useStoredSelection() {
  const [keys, setKeys] = useState<readonly SelectionKey[] | null>(null)
  const [error, setError] = useState<string | null>(null)
  useEffect(() => {
    readSelectionKeys().then(setKeys, (problem) => setError(errorText(problem, 'Помилка')))
  }, [])
  const states = useMemo(() => new Map(keys?.map(([key, , included]) => [key, included])), [keys])
  return { keys, states, error }
}
