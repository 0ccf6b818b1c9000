import { useState } from 'react'

const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)

/** The server's value, or the one just sent to it, until the record is read again with something new. */
export function useSent<T>(server: T) {
  const [sent, setSent] = useState<{ value: T; over: T }>()
  const isOver = sent !== undefined && !isSame(sent.over, server)
  if (isOver) setSent(undefined)
  return [
    sent && !isOver ? sent.value : server,
    (next: T) => setSent({ value: next, over: server }),
    () => setSent(undefined),
  ] as const
}
