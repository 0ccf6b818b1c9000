import { refreshKeys, useRead } from '@/core/api/reads'
import type { SessionUser } from '@/core/session'

const ME = '/api/auth/me'

export const useMe = () => useRead<SessionUser>(ME)
/** The shell reads the same address, and follows. */
export const reloadMe = () => refreshKeys(ME)
