import { useEffect, useState } from 'react'
import { showToast } from '@/core/events'
import { useIsDrawn } from '@/core/loading/useIsDrawn'
import { httpErrorText } from '../httpErrorText'
import { fetchLaterParts, SheetHost } from './laterParts'
import { usePhone } from './phoneContext'

/** All sheets come right after the first rows, not when one is opened: then there may be no connection any more. */
export function LaterSheets() {
  const { tab, orders, sheets } = usePhone()
  const { closeAll } = sheets
  const [isHere, setHere] = useState(SheetHost.isHere)
  const isDrawn = useIsDrawn(tab !== 'orders' || orders.list.rows !== undefined)
  const isAwaited = Object.keys(sheets.shown).length > 0

  useEffect(() => {
    if (isHere || !(isDrawn || isAwaited)) return
    fetchLaterParts().then(
      () => setHere(true),
      () => {
        if (!isAwaited) return
        closeAll()
        showToast({ ok: false, text: httpErrorText(0) })
      },
    )
  }, [isHere, isDrawn, isAwaited, closeAll])

  return isHere ? <SheetHost /> : null
}
