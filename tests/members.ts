import type { Page } from '@playwright/test'
import { DEMO_ACCOUNTS } from '../service/core/accounts'
import type { MemberPermissions } from '../src/core/session'
import { expect, signIn } from './service'

const NO_RIGHTS: MemberPermissions = { sections: [], actions: [], hidden_fields: [], bank: false, shops: [] }

/** The owner gives a member of his team these rights and no others, also while that one works. */
export async function giveRights(page: Page, rights: Partial<MemberPermissions>) {
  const login = { email: 'owner@demo.test', password: 'kordyx-demo' }
  const { token } = await (await page.request.post('/api/auth/login', { data: login })).json()
  const headers = { authorization: `Bearer ${token}` }
  const data = { permissions: { ...NO_RIGHTS, ...rights } }
  const given = await page.request.patch(`/api/team/${DEMO_ACCOUNTS.packer}`, { data, headers })
  expect(given.status()).toBe(200)
}

/** Signs in as a member of the owner's team who has these rights. */
export async function signInWith(page: Page, rights: Partial<MemberPermissions>) {
  await giveRights(page, rights)
  return signIn(page, 'packer')
}
