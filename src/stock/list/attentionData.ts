import { keptFor, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { ReconcileReport } from '../stock'
import '../stockContract'
import { changingStock } from '../stockData'

export const useNoSkuProducts = () => useRead('/api/products/no-sku', keptFor(120)).data?.items ?? []

export function runReconcile(run: 'check' | 'fix') {
  const sent = sendJson<ReconcileReport>('POST', `/api/sync/sku-stocks?dry_run=${run === 'check'}`)
  return run === 'check' ? sent : changingStock(sent)
}
