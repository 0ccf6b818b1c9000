/*
 * Checks that neither a letter nor Google replaces the second factor, and that sessions can be
 * ended one by one. The first test changes the password of the two-factor account; the second uses
 * that account again but enters through Google, so it does not depend on the old password.
 */
import { expect, test } from 'vitest'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { newOneTimeCode } from '../core/codes'
import { commonOf } from '../core/facts'
import { startTestService } from '../testService'

const { askAsStranger, records } = startTestService()
const email = 'twofactor@demo.test'

/**
 * Asks for a reset letter and cuts the token out of the link in the newest letter to this address.
 */
async function askForNewPassword() {
  await askAsStranger('POST /api/auth/forgot-password', { email })
  const letter = records.change((open) => commonOf(open).letter.where('to', email).at(-1))
  return letter?.link?.address.split('token=')[1]
}
/**
 * Makes a valid confirmation code directly in the records, with no letter sent.
 */
const confirmationCode = () =>
  records.change((open) => newOneTimeCode(commonOf(open), 'verify-email', DEMO_ACCOUNTS.twofactor, clock.now(), 60))

test('no letter leads past the second factor, and a new password ends every sign-in begun before it', async () => {
  // This challenge is begun before the reset, so that the old one can be tried after it.
  const { challenge_token } = (await askAsStranger('POST /api/auth/login', { email, password: 'kordyx-demo' })).body
  const token = await askForNewPassword()
  const answer = await askAsStranger('POST /api/auth/reset-password', { token, new_password: 'another-one' })
  expect(answer.body).toEqual({ need_2fa: true, challenge_token: expect.any(String) })
  const old = await askAsStranger('POST /api/auth/2fa/verify', { challenge_token, code: '000000' })
  // The message is the one for a dead challenge, not for a wrong code: the refusal comes before
  // the digits are looked at.
  expect(old.body.detail).toBe('Час вийшов. Увійдіть ще раз')
  // The code is fresh, so the 400 is due to the account's second factor.
  expect((await askAsStranger(`GET /api/auth/verify-email?token=${confirmationCode()}`)).status).toBe(400)
})

test('Google proves the first factor alone', async () => {
  const choose = (address: string) => askAsStranger('POST /api/auth/google/choose', { email: address })
  const [known, guarded] = [await choose('new@demo.test'), await choose(email)]
  // An account without a second factor is redirected at once; the guarded one gets a page that
  // carries a challenge and no auth_token.
  expect([known.status, guarded.status]).toEqual([302, 200])
  expect(guarded.text).toMatch(/name="challenge_token" value="[^"]+"/)
  expect(guarded.text).not.toContain('auth_token')
})

test('a lost laptop with the same browser stands beside the one in hand, and can be signed out', async () => {
  const signIn = async () =>
    (await askAsStranger('POST /api/auth/login', { email: 'later@demo.test', password: 'kordyx-demo' })).body.token
  const [lost, own] = [await signIn(), await signIn()].map((token) => ({ authorization: `Bearer ${token}` }))
  const { sessions } = (await askAsStranger('GET /api/me/sessions', undefined, own)).body
  // Sorting puts false before true, so the order in which the sessions are listed does not matter.
  expect(sessions.map(({ is_current }: { is_current: boolean }) => is_current).sort()).toEqual([false, true])
  const other = sessions.find(({ is_current }: { is_current: boolean }) => !is_current)
  await askAsStranger(`DELETE /api/me/sessions/${other.id}`, undefined, own)
  const left = [lost, own].map(async (headers) => (await askAsStranger('GET /api/auth/me', undefined, headers)).status)
  expect(await Promise.all(left)).toEqual([401, 200])
})
