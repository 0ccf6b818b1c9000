import { useState } from 'react'
import type { Addressed } from './contract'
import { markedKey, useRead } from './reads'

/**
 * For a form that its first answer fills: each opening asks anew. Of an address read before, the cache would show the old
 * answer first, and not yet say that it is being read again.
 */
export function useReadAnew<A extends Addressed<'GET'>>(address: A, options?: Parameters<typeof useRead<A>>[1]) {
  const [opening] = useState(Date.now)
  return useRead(markedKey(address, `opening-${opening}`), options)
}
