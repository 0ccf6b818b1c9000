import type { Page } from '@playwright/test'
import { DEMO_ACCOUNTS } from '../service/core/accounts'
import type { MemberPermissions } from '../src/core/session'
import { expect, signIn } from './service'

/** Signs in as a member of the owner's team who has these rights. */
export async function signInWith(page: Page, permissions: MemberPermissions) {
  const login = { email: 'owner@demo.test', password: 'kordyx-demo' }
  const { token } = await (await page.request.post('/api/auth/login', { data: login })).json()
  const headers = { authorization: `Bearer ${token}` }
  const given = await page.request.patch(`/api/team/${DEMO_ACCOUNTS.packer}`, { data: { permissions }, headers })
  expect(given.status()).toBe(200)
  return signIn(page, 'packer')
}
