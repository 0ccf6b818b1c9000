import { later } from './days'
import type { Common } from './facts'
import { hashOf, randomCode } from './secrets'

/** A code that was sent to somebody and works once: a link in a letter, or the first half of a sign-in. */
interface OneTimeCode {
  /** The hash of the code. */
  id: string
  use: 'verify-email' | 'reset-password' | 'second-factor' | `${'olx' | 'instagram' | 'telegram'}-consent`
  user: number
  until: string
}
declare module './facts' {
  interface CommonFacts {
    oneTimeCode: OneTimeCode
  }
}

/** Replaces an earlier code of this person for the same use. */
export function newOneTimeCode(common: Common, use: OneTimeCode['use'], user: number, now: Date, minutes: number) {
  dropOneTimeCodes(common, use, user, now)
  const code = randomCode(24)
  common.oneTimeCode.put({
    id: hashOf(code),
    use,
    user,
    until: later(now, minutes * 60_000),
  })
  return code
}
export function dropOneTimeCodes(common: Common, use: OneTimeCode['use'], user: number, now: Date) {
  for (const one of common.oneTimeCode.all())
    if ((one.use === use && one.user === user) || Date.parse(one.until) < now.getTime())
      common.oneTimeCode.remove(one.id)
}
/** Whom the code belongs to, while it works. */
export function ownerOfCode(common: Common, use: OneTimeCode['use'], code: string, now: Date) {
  const found = common.oneTimeCode.get(hashOf(code))
  return found?.use === use && Date.parse(found.until) >= now.getTime() ? common.account.get(found.user) : undefined
}
