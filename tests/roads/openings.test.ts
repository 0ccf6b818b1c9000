import type { Page } from '@playwright/test'
import axe from 'axe-core'
import { SCREENS } from '../../scripts/screens.mjs'
import type { DemoAccount } from '../../service/core/accounts'
import { expect, signIn, test } from '../service'

interface Screen {
  key: string
  address: string
  account?: string
  steps?: (page: Page) => Promise<unknown>
}

/** The kit's gallery is not in the build. */
const screens = (SCREENS as Screen[]).filter(({ address }) => !address.startsWith('/kit.html'))
/** Decided by the design's colours, and by names that leave out a changing number. */
const ALLOWED = ['color-contrast', 'label-content-name-mismatch']

for (const { key, address, account, steps } of screens)
  test(`${key} opens without an error, and tells a screen reader what is there`, async ({ page }) => {
    const problems: string[] = []
    page.on('pageerror', ({ message }) => problems.push(message))
    page.on('response', async (answer) => {
      // An outside party that refuses gives 503; an answer without a server is a failure that the steps play.
      if (answer.status() === 500 && (await answer.serverAddr())) problems.push(answer.url())
    })
    if (address.includes('native=1')) await page.setViewportSize({ width: 390, height: 844 })
    if (account) await signIn(page, account.replace('@demo.test', '') as DemoAccount)
    await page.goto(address)
    await page.waitForLoadState('networkidle')
    await steps?.(page)
    await page.waitForLoadState('networkidle')
    expect(problems).toEqual([])
    expect(await barriers(page)).toEqual([])
  })

/** What keeps somebody with a keyboard or a screen reader out. */
async function barriers(page: Page) {
  await page.evaluate(axe.source)
  return page.evaluate(async (allowed) => {
    const { violations } = await (window as unknown as { axe: typeof axe }).axe.run(document, {
      resultTypes: ['violations'],
      rules: Object.fromEntries(allowed.map((rule) => [rule, { enabled: false }])),
    })
    return violations
      .filter(({ impact }) => impact === 'serious' || impact === 'critical')
      .flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html.slice(0, 200)}`))
  }, ALLOWED)
}
