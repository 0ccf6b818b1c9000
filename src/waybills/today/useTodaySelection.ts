import { useState } from 'react'
import { useSelection } from '@/ui_kit/useSelection'

/** Waybill numbers picked for printing. A changed list is picked anew, whole. */
export function useTodaySelection(today: readonly string[]) {
  const list = today.join(' ')
  const [known, setKnown] = useState(list)
  const { selected, set, toggle } = useSelection(today)
  if (list !== known) {
    setKnown(list)
    set(today)
  }
  return { selected, select: set, toggle }
}
