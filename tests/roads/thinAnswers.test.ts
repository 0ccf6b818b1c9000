import { readdirSync } from 'node:fs'
import path from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { pathToFileURL } from 'node:url'
import type { Page } from '@playwright/test'
import { declaredGaps } from '../../src/core/api/contract'
import { goToStart, playSteps, screens } from '../screens'
import { expect, test } from '../service'

// The local service sends every field. The real one may leave out what `declareGaps` names, and then nothing may break.

for (const file of readdirSync('src', { recursive: true }) as string[])
  if (file.endsWith('Contract.ts')) await import(pathToFileURL(path.resolve('src', file)).href)
/** Only the names count here, not what stands there instead or where else it may be found. */
const gaps = JSON.parse(
  JSON.stringify(Object.fromEntries(declaredGaps), (_, gap) =>
    typeof gap === 'function' ? 0 : (gap?.orNull ?? gap?.gaps ?? gap),
  ),
)

const KINDS = [
  { name: 'left out', isNull: false, isWhole: false },
  { name: 'null', isNull: true, isWhole: false },
  { name: 'left out altogether', isNull: false, isWhole: true },
] as const

/** The steps of the one are a crash; the other, the reference for integrators, speaks of null itself. */
const EXEMPT = new Set(['screen-crash', 'static-api'])
const LONGEST = 20_000

test.use({ contextOptions: { reducedMotion: 'reduce' } })

for (const [index, screen] of screens.filter(({ key }) => !EXEMPT.has(key)).entries()) {
  const { name, ...kind } = KINDS[index % KINDS.length] ?? KINDS[0]
  test(`${screen.key} stands answers in which ${name} is what may be missing`, async ({ page }) => {
    const problems: string[] = []
    page.on('pageerror', ({ message }) => problems.push(message))
    page.on('console', (message) => {
      if (/^(Screen|Part) crash/.test(message.text())) problems.push(message.text())
    })
    await page.request.post('/test/thin', { data: { ...kind, gaps } })
    await goToStart(page, screen)
    page.setDefaultTimeout(3_000)
    // Its steps may look for ever for what is missing now.
    const played = playSteps(page, screen).catch(() => {})
    const isLost = await Promise.race([played, setTimeout(LONGEST, true)])
    // A crash may reload the page under the eyes of who reads it.
    problems.push(...(await programWords(page).catch(() => [])))
    const drawn = page.locator('#root > *, h1').first()
    await drawn.waitFor({ state: 'attached', timeout: LONGEST }).catch(() => problems.push('The page is blank'))
    // They would go on in the next test's page.
    if (isLost) await page.close()
    expect(problems).toEqual([])
  })
}

/** What a program would say, on the screen or in a field. */
async function programWords(page: Page) {
  const fields = page.locator('input, textarea')
  const typed = await fields.evaluateAll((all) => all.map((one) => (one as HTMLInputElement).value))
  const texts = [await page.locator('body').innerText(), ...typed]
  return texts.flatMap((text) => text.match(/.{0,40}(undefined|\bnull\b|NaN|\[object|Invalid Date).{0,40}/g) ?? [])
}
