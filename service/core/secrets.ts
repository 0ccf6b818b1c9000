import { createCipheriv, createDecipheriv, createHash, createHmac, randomBytes, randomInt } from 'node:crypto'
import { chmodSync, existsSync, readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'

/** A secret as it is stored: encrypted, and useless in an answer. */
export type Sealed = string & { readonly sealed: true }

let key: Buffer | undefined

export class KeyMissing extends Error {}

/** Takes the key from the data folder. Only a new folder gets a new one: it would open nothing that is stored already. */
export function openSecrets(folder: string, isNew: boolean) {
  const file = path.join(folder, 'secret.key')
  const stored = existsSync(file) ? readFileSync(file, 'utf8').trim() : ''
  const isWhole = /^[0-9a-f]{64}$/.test(stored)
  if (!isWhole && !isNew) throw new KeyMissing(file)
  const text = isWhole ? stored : randomBytes(32).toString('hex')
  if (!isWhole) writeFileSync(file, text, { mode: 0o600 })
  chmodSync(file, 0o600)
  key = Buffer.from(text, 'hex')
}
function secretKey() {
  if (!key) throw new Error('openSecrets comes first')
  return key
}

/** A key of its own for each purpose, the same at every start with this data folder. */
export const keyFor = (purpose: string) =>
  createHmac('sha256', secretKey()).update(purpose).digest('base64url').slice(0, 24)

/** For tokens and passwords of shops, banks, carriers: store `seal(token)`, answer only `has_…`. */
export function seal(secret: string): Sealed {
  const iv = randomBytes(12)
  const cipher = createCipheriv('aes-256-gcm', secretKey(), iv)
  const body = Buffer.concat([cipher.update(secret, 'utf8'), cipher.final()])
  return Buffer.concat([iv, cipher.getAuthTag(), body]).toString('base64') as Sealed
}
export function unseal(sealed: Sealed): string {
  const bytes = Buffer.from(sealed, 'base64')
  const decipher = createDecipheriv('aes-256-gcm', secretKey(), bytes.subarray(0, 12))
  decipher.setAuthTag(bytes.subarray(12, 28))
  return Buffer.concat([decipher.update(bytes.subarray(28)), decipher.final()]).toString('utf8')
}

/** What is kept of a code that only its holder may know: enough to recognise it. */
export const hashOf = (code: string) => createHash('sha256').update(code).digest('hex')

/** A code for an address that nobody can guess. */
export const randomCode = (bytes = 18) => randomBytes(bytes).toString('base64url')
export const randomDigits = (length: number) => String(randomInt(10 ** length)).padStart(length, '0')
