import { useRead } from './api/reads'
import './coreContract'
import { useShops } from './shop'
import { hasMarketplace } from './vocab/channels'

/** Whether the account keeps one stock for all channels, and who may change that. */
export function useStockMode() {
  const { data: me, mutate } = useRead('/api/auth/me', {
    revalidateOnFocus: false,
    revalidateIfStale: false, // the session check has just read it
  })
  const { shops } = useShops()
  const enabled = Boolean(me?.stock_sync_enabled)
  const chosen = Boolean(me?.stock_mode_chosen)
  const isGiven = enabled && !chosen && !shops?.some(hasMarketplace)
  return {
    me,
    enabled,
    chosen,
    /** There is no marketplace yet, and so nothing to choose. */
    isGiven,
    /** Marketplaces get their quantities from here. */
    isShared: enabled && !isGiven,
    canChange: Boolean(me && !me.is_sub),
    mutate,
  }
}
