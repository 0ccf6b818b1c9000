import { at } from '@/core/api/contract'
import { keptFor, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import '../stockContract'
import { changingStock } from '../stockData'

export const useNoSkuProducts = () => useRead('/api/products/no-sku', keptFor(120)).data?.items ?? []

export function runReconcile(run: 'check' | 'fix') {
  const sent = sendJson('POST', at('/api/sync/sku-stocks', { dry_run: run === 'check' ? 'true' : 'false' }))
  return run === 'check' ? sent : changingStock(sent)
}
