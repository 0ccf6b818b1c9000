import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import { field } from './fields'

/** A password in a request, ours or an outside service's. It may begin or end with a blank. */
export const PASSWORD = field.exact(1_000).default('')

export function hashPassword(password: string): string {
  const salt = randomBytes(16)
  return `${salt.toString('hex')}:${scryptSync(password, salt, 32).toString('hex')}`
}
export function isPassword(password: string, stored: string): boolean {
  const [salt = '', hash = ''] = stored.split(':')
  return timingSafeEqual(scryptSync(password, Buffer.from(salt, 'hex'), 32), Buffer.from(hash, 'hex'))
}
