import { useRead } from '@/core/api/reads'

export const useSessionUser = () => useRead('/api/auth/me').data
export const usePhoneShops = () => useRead('/api/shops', { revalidateOnFocus: false })
