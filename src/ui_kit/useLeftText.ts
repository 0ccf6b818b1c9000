import { useState } from 'react'

/** For a search that is there again with the words of the last one: what is typed takes their place (`core/fieldEntry.ts`). */
export function useLeftText(text: string) {
  const [left] = useState(text)
  return { 'data-replaced': (text !== '' && text === left) || undefined }
}
