import { useState } from 'react'

/** The server's value, or the one just sent to it, until the record is read again with something new. */
export function useSent<T>(server: T) {
  const [sent, setSent] = useState<{ value: T; over: T }>()
  const value = sent && sent.over === server ? sent.value : server
  return [value, (next: T) => setSent({ value: next, over: server }), () => setSent(undefined)] as const
}
