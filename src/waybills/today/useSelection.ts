import { useState } from 'react'

/** Waybill numbers picked for printing, in the order in which they were added. A changed list is picked anew, whole. */
export function useSelection(today: readonly string[]) {
  const list = today.join(' ')
  const [known, setKnown] = useState(list)
  const [selected, setSelected] = useState<ReadonlySet<string>>(() => new Set(today))
  if (list !== known) {
    setKnown(list)
    setSelected(new Set(today))
  }
  return {
    selected,
    select: (numbers: readonly string[]) => setSelected(new Set(numbers)),
    toggle: (number: string) =>
      setSelected((before) => {
        const next = new Set(before)
        if (!next.delete(number)) next.add(number)
        return next
      }),
  }
}
