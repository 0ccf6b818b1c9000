import { useState } from 'react'

/** Scanned codes that no goods are known for, each waiting to be linked or skipped: `code` is the first. */
export function useUnknownCodes() {
  const [codes, setCodes] = useState<readonly string[]>([])
  return {
    code: codes[0] ?? null,
    isWaiting: (code: string) => codes.includes(code),
    /** How many pieces were scanned before the first answer told that nobody knows their code. */
    piecesOf: (code: string) => codes.filter((one) => one === code).length,
    add: (code: string) => setCodes((known) => [...known, code]),
    drop: (code: string) => setCodes((known) => known.filter((one) => one !== code)),
  }
}
