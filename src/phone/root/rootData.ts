import { useRead } from '@/core/api/reads'
import { isShutOut } from '@/core/session'

/** A member's rights are given and taken while the app is open, and a bill is paid while it says that it isn't. */
export const useSessionUser = () =>
  useRead('/api/auth/me', { refreshInterval: (me) => (me?.is_sub ? 15_000 : me && isShutOut(me) ? 30_000 : 0) }).data
export const usePhoneShops = () => useRead('/api/shops', { revalidateOnFocus: false })
