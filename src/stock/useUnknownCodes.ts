import { useState } from 'react'

/**
 * Scanned codes that wait for their goods, each to be linked or skipped: `code` is the first. One that seems to mean the
 * wrong goods (`doubt`) comes after those that nobody knows.
 */
export function useUnknownCodes() {
  const [codes, setCodes] = useState<readonly string[]>([])
  const [doubted, setDoubted] = useState<string | null>(null)
  return {
    code: codes[0] ?? doubted,
    isWaiting: (code: string) => code === doubted || codes.includes(code),
    /** How many pieces of it were scanned and not counted yet. */
    piecesOf: (code: string) => codes.filter((one) => one === code).length,
    add: (code: string) => setCodes((known) => [...known, code]),
    doubt: setDoubted,
    drop(code: string) {
      setCodes((known) => known.filter((one) => one !== code))
      setDoubted((known) => (known === code ? null : known))
    },
  }
}
