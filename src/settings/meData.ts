import { thenRefreshed } from '@/core/api/freshReads'
import { refreshKeys, useRead } from '@/core/api/reads'

const ME = '/api/auth/me'

export const useMe = () => useRead(ME)
/** The shell reads the same address, and follows. */
export const reloadMe = () => refreshKeys(ME)
export const changeMe = <Answer>(write: Promise<Answer>) => thenRefreshed(write, ME)

/** A new password ends the sessions, and nothing else that whoever knew the old one may have set up. */
export const PASSWORD_CHANGED_HINT =
  'На інших пристроях треба увійти знову. Перевірте ще чати Telegram, ключі API та ШІ-асистентів.'
