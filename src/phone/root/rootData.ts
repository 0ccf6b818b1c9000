import { useRead } from '@/core/api/reads'
import type { SessionUser } from '@/core/session'
import type { ShopRecord } from '@/core/shop'

export const useSessionUser = () => useRead<SessionUser>('/api/auth/me').data
export const usePhoneShops = () => useRead<{ shops?: ShopRecord[] }>('/api/shops', { revalidateOnFocus: false })
