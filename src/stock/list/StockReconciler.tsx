import { useState } from 'react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { useKordyxEvent } from '@/core/events'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import type { ReconcileReport } from '../stock'
import { runReconcile } from './attentionData'

const reconcileDialog = loadable(() => import('./ReconcileDialog'))

/** On its event it checks whether every card holds its row's quantity, and shows what it found. */
export function StockReconciler() {
  const [report, setReport] = useState<ReconcileReport | null>(null)
  const { write } = useWrite({ notice: 'Не вдалося перевірити синхронізацію', otherwise: byStatus })
  useKordyxEvent('stock-reconcile', () => write(async () => setReport(await runReconcile('check'))))
  return report && <LazyPart part={reconcileDialog} checked={report} onClose={() => setReport(null)} />
}
