import { useRead } from '@/core/api/reads'

/** A member's rights are given and taken while the app is open. */
export const useSessionUser = () => useRead('/api/auth/me', { refreshInterval: (me) => (me?.is_sub ? 15_000 : 0) }).data
export const usePhoneShops = () => useRead('/api/shops', { revalidateOnFocus: false })
