import { createHmac, randomBytes } from 'node:crypto'

const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567'
const STEP = 30_000

/** A new secret in the base-32 form that authenticator apps take. */
export const newTotpSecret = () => Array.from(randomBytes(32), (byte) => LETTERS[byte % 32]).join('')

function bytesOf(secret: string) {
  let bits = ''
  for (const letter of secret.toUpperCase()) {
    const value = LETTERS.indexOf(letter)
    if (value >= 0) bits += value.toString(2).padStart(5, '0')
  }
  return Buffer.from((bits.match(/.{8}/g) ?? []).map((byte) => Number.parseInt(byte, 2)))
}

/** The six digits that an authenticator app shows at this moment (RFC 6238). */
export function totpCode(secret: string, at: number): string {
  const counter = Buffer.alloc(8)
  counter.writeBigUInt64BE(BigInt(Math.floor(at / STEP)))
  const hash = createHmac('sha1', bytesOf(secret)).update(counter).digest()
  const start = (hash.at(-1) ?? 0) & 15
  return String((hash.readUInt32BE(start) & 0x7fffffff) % 1_000_000).padStart(6, '0')
}

/** The step that a right code belongs to, also one step early or late; null for a wrong one. */
export function totpStep(secret: string, code: string, at: number): number | null {
  const digits = code.replace(/\D/g, '')
  for (const shift of [0, -1, 1])
    if (totpCode(secret, at + shift * STEP) === digits) return Math.floor(at / STEP) + shift
  return null
}
