import { createHmac } from 'node:crypto'
import type { AccountFacts } from './accounts'
import type { Common } from './facts'
import { unseal } from './secrets'
import { totpStep } from './totp'

/** Eight codes for the day when the phone is lost. They follow from the secret, so nothing more is kept of them. */
export const spareCodes = (secret: string) =>
  Array.from({ length: 8 }, (_, i) => createHmac('sha256', secret).update(`spare ${i}`).digest('hex').slice(0, 8))

/** A code of the authenticator app, or a spare one; each works once. */
export function isSecondFactor(common: Common, account: Readonly<AccountFacts>, typed: string, now: Date): boolean {
  if (!account.totp_secret) return false
  const secret = unseal(account.totp_secret)
  const code = typed.replace(/[\s-]/g, '').toLowerCase()
  const step = /^\d{6}$/.test(code) ? totpStep(secret, code, now.getTime()) : null
  if (step !== null) {
    if (step <= (account.totp_last_step ?? 0)) return false
    common.account.put({ ...account, totp_last_step: step })
    return true
  }
  const used = account.used_spare_codes ?? []
  const spare = spareCodes(secret).indexOf(code)
  if (spare < 0 || used.includes(spare)) return false
  common.account.put({ ...account, used_spare_codes: [...used, spare] })
  return true
}
