import type { Page } from '@playwright/test'
import { expect } from '../service'

/** Sends one of the forms by which the outside world is played. */
export async function play(page: Page, form: string, values: Record<string, string> = {}) {
  const answer = await page.request.post(`/outside/${form}`, { form: { account: '1', ...values }, maxRedirects: 0 })
  expect(answer.status()).toBe(302)
}
