import { useState } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { useStockMode } from '@/core/stockMode'
import { readText } from '@/core/storage'

const stockModeDialog = loadable(() => import('@/stock/StockModeDialog'))

/** An owner who has not chosen yet how to keep stock is asked before anything else. */
export default function StockModeGate() {
  const { canChange, chosen, isGiven } = useStockMode()
  const [isDone, setDone] = useState(false)
  if (!canChange || chosen || isGiven || isDone || readText('kordyx_impersonation_email')) return null
  return <LazyPart part={stockModeDialog} open required onClose={() => {}} onDone={() => setDone(true)} />
}
