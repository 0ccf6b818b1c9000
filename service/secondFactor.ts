import type { AccountFacts } from './accounts'
import type { Common } from './facts'
import { isPassword } from './password'
import { unseal } from './secrets'
import { totpStep } from './totp'

/** A code of the authenticator app, or one of the spare codes; each works once. */
export function isSecondFactor(common: Common, account: Readonly<AccountFacts>, typed: string, now: Date): boolean {
  if (!account.totp_secret) return false
  const code = typed.replace(/[\s-]/g, '')
  const step = /^\d{6}$/.test(code) ? totpStep(unseal(account.totp_secret), code, now.getTime()) : null
  if (step !== null) {
    if (step <= (account.totp_last_step ?? 0)) return false
    common.account.put({ ...account, totp_last_step: step })
    return true
  }
  const spare = account.backup_codes?.find((hash) => isPassword(code.toLowerCase(), hash))
  if (!spare) return false
  common.account.put({ ...account, backup_codes: account.backup_codes?.filter((hash) => hash !== spare) })
  return true
}
