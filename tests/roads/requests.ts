import type { Page } from '@playwright/test'
import { expect } from '../service'

/** For the steps of a road that another test drives on the screen: `ask('POST /api/…', body)`. A refusal fails the test. */
export const asking =
  (page: Page, { headers }: { headers: Record<string, string> }) =>
  async (address: string, data?: object) => {
    const [method, url = ''] = address.split(' ')
    const answer = await page.request.fetch(url, { method, headers, data })
    const text = await answer.text()
    expect(answer.ok(), `${address}: ${text}`).toBe(true)
    return text ? JSON.parse(text) : null
  }
export type Ask = ReturnType<typeof asking>
