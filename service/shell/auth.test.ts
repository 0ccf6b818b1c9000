import { expect, test } from 'vitest'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { newOneTimeCode } from '../core/codes'
import { commonOf } from '../core/facts'
import { startTestService } from '../testService'

const { askAsStranger, records } = startTestService()
const letterFor = (use: 'reset-password' | 'verify-email') =>
  records.change((open) => newOneTimeCode(commonOf(open), use, DEMO_ACCOUNTS.twofactor, clock.now(), 60))

test('no letter leads past the second factor, and a new password ends every sign-in begun before it', async () => {
  const login = { email: 'twofactor@demo.test', password: 'kordyx-demo' }
  const { challenge_token } = (await askAsStranger('POST /api/auth/login', login)).body
  const token = letterFor('reset-password')
  const answer = await askAsStranger('POST /api/auth/reset-password', { token, new_password: 'another-one' })
  expect(answer.body).toEqual({ need_2fa: true, challenge_token: expect.any(String) })
  const old = await askAsStranger('POST /api/auth/2fa/verify', { challenge_token, code: '000000' })
  expect(old.body.detail).toBe('Час вийшов. Увійдіть ще раз')
  expect((await askAsStranger(`GET /api/auth/verify-email?token=${letterFor('verify-email')}`)).status).toBe(400)
})
