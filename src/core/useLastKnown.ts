import { useEffect } from 'react'
import { readText, writeText } from './storage'

/** What the answer said the last time, until it is there: what hangs on it then stands in its place from the start. */
export function useLastKnown(name: string, answer: string | number | boolean | undefined): string {
  const said = answer === undefined ? undefined : String(answer)
  useEffect(() => {
    if (said !== undefined) writeText(`kx_last:${name}`, said)
  }, [name, said])
  return said ?? readText(`kx_last:${name}`) ?? ''
}
