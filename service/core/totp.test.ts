import { expect, test } from 'vitest'
import { totpCode, totpStep } from './totp'

// The example secret of RFC 6238, "12345678901234567890".
const SECRET = 'GEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQ'

test.each([
  [59, '287082'],
  [1111111109, '081804'],
  [1111111111, '050471'],
  [20000000000, '353130'],
])('at %i seconds an authenticator app shows %s', (seconds, code) => {
  expect(totpCode(SECRET, seconds * 1000)).toBe(code)
})
test('a code is good for half a minute more, then no longer', () => {
  expect(totpStep(SECRET, '287 082', 59_000 + 30_000)).toBe(1)
  expect(totpStep(SECRET, '287 082', 59_000 + 61_000)).toBeNull()
})
