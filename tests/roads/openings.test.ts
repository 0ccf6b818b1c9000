import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { Page } from '@playwright/test'
import type axe from 'axe-core'
import { MANY_SCREENS, openScreen, screens } from '../screens'
import { expect, test } from '../service'
import { lostTexts } from '../typedText'

/** Decided by the design's colours, and by names that leave out a changing number. */
const ALLOWED = ['color-contrast', 'label-content-name-mismatch']

test.use(MANY_SCREENS)

for (const screen of screens)
  test(`${screen.key} opens without an error, tells a screen reader what is there and loses nothing typed`, async ({
    page,
  }) => {
    const problems: string[] = []
    page.on('pageerror', ({ message }) => problems.push(message))
    page.on('response', async (answer) => {
      // An outside party that refuses gives 503; an answer without a server is a failure that the steps play.
      if (answer.status() === 500 && (await answer.serverAddr())) problems.push(answer.url())
    })
    await openScreen(page, screen)
    // Pages for a seller's buyers are the server's own.
    const isOurs = (await page.locator('#root').count()) > 0
    expect(await barriers(page, isOurs)).toEqual([])
    expect(problems).toEqual([])
    // Who signs in, buys or signs up leaves with what is typed.
    if (screen.account && isOurs) expect(await lostTexts(page)).toEqual([])
  })

/** What keeps somebody with a keyboard or a screen reader out. */
async function barriers(page: Page, mayLoad: boolean) {
  // By its address the browser keeps it compiled, which spares each page more than the rules take.
  if (mayLoad) await page.addScriptTag({ url: '/test/axe.js' })
  else await page.evaluate(readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8'))
  return page.evaluate(async (allowed) => {
    const { axe } = window as unknown as { axe: Axe }
    const isGrave = (impact?: string | null) => impact !== 'minor' && impact !== 'moderate'
    const rules = axe._audit.rules.filter(({ id, impact }) => allowed.includes(id) || !isGrave(impact))
    const { violations } = await axe.run(document, {
      resultTypes: ['violations'],
      rules: Object.fromEntries(rules.map(({ id }) => [id, { enabled: false }])),
    })
    return violations
      .filter(({ impact }) => isGrave(impact))
      .flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html.slice(0, 200)}`))
  }, ALLOWED)
}

type Axe = typeof axe & { _audit: { rules: { id: string; impact?: string }[] } }
