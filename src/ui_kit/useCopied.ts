import { copyText } from '@/core/clipboard'
import { useBriefState } from '@/core/useBriefState'

/** Copies a text, and says for `ms` that it did. `copy` answers whether it could. */
export function useCopied(ms: number) {
  const [isCopied, setCopied] = useBriefState(false, ms)
  async function copy(text: string): Promise<boolean> {
    const isDone = await copyText(text)
    if (isDone) setCopied(true)
    return isDone
  }
  return { isCopied, copy }
}
