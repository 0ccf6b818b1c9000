import type { Page } from '@playwright/test'
import { signIn } from '../service'

export const button = (place: Pick<Page, 'getByRole'>, name: string) => place.getByRole('button', { name, exact: true })

export async function openSection(page: Page, label: string, account: Parameters<typeof signIn>[1] = 'owner') {
  await page.route('https://gravatar.com/**', (route) => route.abort())
  const session = await signIn(page, account)
  await page.goto('/#settings')
  await button(page.getByRole('navigation', { name: 'Розділи налаштувань' }), label).click()
  return session
}
