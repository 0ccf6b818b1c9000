import type { APIRequestContext } from '@playwright/test'
import { expect, test } from '../service'

const PASSWORD = 'kordyx-demo'
async function logIn(request: APIRequestContext, name: string, password = PASSWORD) {
  const answer = await request.post('/api/auth/login', { data: { email: `${name}@demo.test`, password } })
  const { token } = await answer.json()
  return { headers: { authorization: `Bearer ${token}` } }
}
const detail = async (answer: { json: () => Promise<{ detail?: string }> }) => (await answer.json()).detail

test('guessing a password takes longer and longer, for this address alone', async ({ request, clock }) => {
  const attempt = (password: string, email = 'owner@demo.test') =>
    request.post('/api/auth/login', { data: { email, password } })
  for (let i = 0; i < 5; i++) expect((await attempt('guess')).status()).toBe(401)
  expect((await attempt(PASSWORD)).status()).toBe(429)
  expect((await attempt(PASSWORD, 'mode@demo.test')).status()).toBe(200)
  await clock.passInService(5_000)
  expect((await attempt('guess')).status()).toBe(401)
  await clock.passInService(5_000)
  expect((await attempt(PASSWORD)).status()).toBe(429)
  await clock.passInService(5_000)
  expect((await attempt(PASSWORD)).status()).toBe(200)
})

test('an account belongs to whoever confirms its address, not to whoever signed up with it first', async ({
  request,
}) => {
  const signUp = (email: string, password: string) =>
    request.post('/api/auth/signup', { data: { email: `${email}@example.com`, password } })
  const status = async (email: string, password: string) =>
    (await request.post('/api/auth/login', { data: { email: `${email}@example.com`, password } })).status()

  await signUp('olha', 'somebody-else')
  await signUp('olha', 'her-own-one')
  const link = /class="go" href="([^"]+)"/.exec(await (await request.get('/outbox')).text())?.[1] ?? ''
  await request.get(`/api/auth${link}`)
  expect([await status('olha', 'somebody-else'), await status('olha', 'her-own-one')]).toEqual([401, 200])

  await signUp('taras', 'somebody-else')
  await request.post('/api/auth/google/choose', { form: { email: 'taras@example.com' } })
  expect(await status('taras', 'somebody-else')).toBe(401)
})

test('a member works with the records of the owner, as far as the owner allows', async ({ request }) => {
  const [owner, packer, stranger] = [
    await logIn(request, 'owner'),
    await logIn(request, 'packer'),
    await logIn(request, 'new'),
  ]
  const orders = async (who: typeof owner) => (await (await request.get('/api/orders/list', who)).json()).items
  const [first] = await orders(owner)
  expect((await orders(packer))[0].id).toBe(first.id)
  expect(await orders(stranger)).toEqual([])
  const refused = await request.patch(`/api/orders/${first.id}/status`, { ...packer, data: { status: 'received' } })
  expect([refused.status(), await detail(refused)]).toEqual([403, 'Немає права: змінювати статус замовлення'])
  const foreign = await request.patch(`/api/orders/${first.id}/status`, { ...stranger, data: { status: 'received' } })
  expect(foreign.status()).toBe(404)
  expect((await orders(owner))[0]).toEqual(first)
})

test('a blocked account learns of it and reads nothing else', async ({ request }) => {
  const blocked = await logIn(request, 'blocked')
  expect((await (await request.get('/api/auth/me', blocked)).json()).access_blocked).toBe('admin_blocked')
  expect((await request.get('/api/orders/list', blocked)).status()).toBe(403)
})

test('the second factor is switched on and off, and a spare code works once', async ({ request, clock }) => {
  const mode = await logIn(request, 'mode')
  expect((await (await request.post('/api/auth/2fa/setup-init', mode)).json()).secret).toMatch(/^[A-Z2-7]{32}$/)
  expect((await request.post('/api/auth/2fa/verify', { ...mode, data: { code: '000000' } })).status()).toBe(400)

  const data = { email: 'twofactor@demo.test', password: PASSWORD }
  const spare = /Резервний: (\w{8})/.exec(await (await request.get('/outbox')).text())?.[1]
  const confirm = async () => {
    const { challenge_token } = await (await request.post('/api/auth/login', { data })).json()
    return request.post('/api/auth/2fa/verify', { data: { challenge_token, code: spare } })
  }
  const { token } = await (await confirm()).json()
  expect((await confirm()).status()).toBe(401)

  await clock.passInService(60_000)
  const code = /<code>([\d ]+)/.exec(await (await request.get('/outbox')).text())?.[1]
  const headers = { authorization: `Bearer ${token}` }
  const off = await request.post('/api/auth/2fa/disable', { headers, data: { password: PASSWORD, code } })
  expect(off.status()).toBe(200)
  expect((await (await request.post('/api/auth/login', { data })).json()).token).toBeTruthy()
})
