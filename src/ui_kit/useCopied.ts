import { useEffect, useState } from 'react'
import { copyText } from '@/core/clipboard'

/** Copies a text, and says for `ms` that it did. `copy` answers whether it could. */
export function useCopied(ms: number) {
  const [isCopied, setCopied] = useState(false)
  useEffect(() => {
    if (!isCopied) return
    const timer = setTimeout(() => setCopied(false), ms)
    return () => clearTimeout(timer)
  }, [isCopied, ms])

  async function copy(text: string): Promise<boolean> {
    const isDone = await copyText(text)
    if (isDone) setCopied(true)
    return isDone
  }
  return { isCopied, copy }
}
