import { useRead } from './api/reads'
import './coreContract'

/** Whether the account keeps one stock for all channels, and who may change that. */
export function useStockMode() {
  const { data: me, mutate } = useRead('/api/auth/me', {
    revalidateOnFocus: false,
    revalidateIfStale: false, // the session check has just read it
  })
  return {
    me,
    enabled: Boolean(me?.stock_sync_enabled),
    chosen: Boolean(me?.stock_mode_chosen),
    canChange: Boolean(me && !me.is_sub),
    mutate,
  }
}
