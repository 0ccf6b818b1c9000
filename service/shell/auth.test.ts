import { expect, test } from 'vitest'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { newOneTimeCode } from '../core/codes'
import { commonOf } from '../core/facts'
import { startTestService } from '../testService'

const { askAsStranger, records } = startTestService()
const email = 'twofactor@demo.test'

async function askForNewPassword() {
  await askAsStranger('POST /api/auth/forgot-password', { email })
  const letter = records.change((open) => commonOf(open).letter.where('to', email).at(-1))
  return letter?.link?.address.split('token=')[1]
}
const confirmationCode = () =>
  records.change((open) => newOneTimeCode(commonOf(open), 'verify-email', DEMO_ACCOUNTS.twofactor, clock.now(), 60))

test('no letter leads past the second factor, and a new password ends every sign-in begun before it', async () => {
  const { challenge_token } = (await askAsStranger('POST /api/auth/login', { email, password: 'kordyx-demo' })).body
  const token = await askForNewPassword()
  const answer = await askAsStranger('POST /api/auth/reset-password', { token, new_password: 'another-one' })
  expect(answer.body).toEqual({ need_2fa: true, challenge_token: expect.any(String) })
  const old = await askAsStranger('POST /api/auth/2fa/verify', { challenge_token, code: '000000' })
  expect(old.body.detail).toBe('Час вийшов. Увійдіть ще раз')
  expect((await askAsStranger(`GET /api/auth/verify-email?token=${confirmationCode()}`)).status).toBe(400)
})
