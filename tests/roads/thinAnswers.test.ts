import { readdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import type { Page } from '@playwright/test'
import { settled } from '../../scripts/settled.mjs'
import { declaredGaps } from '../../src/core/api/contract'
import { openScreen, screens } from '../screens'
import { expect, test } from '../service'

// The local service sends every field. The real one may leave out what `declareGaps` names, and then nothing may break.

const contracts = (readdirSync('src', { recursive: true }) as string[])
  .filter((name) => name.endsWith('Contract.ts'))
  .map((name) => path.resolve('src', name))
for (const file of contracts) await import(pathToFileURL(file).href)

/** All addresses that the contract has, the exact ones first. */
const addresses = contracts
  .flatMap((file) => readFileSync(file, 'utf8').match(/(GET|POST|PUT|PATCH|DELETE) \/api[^'`]+/g) ?? [])
  .sort((a, b) => Number(a.includes(':')) - Number(b.includes(':')))
  .map((key) => ({ key, pattern: new RegExp(`^${key.replace(/:\w+/g, '[^/]+')}$`) }))

type Missing = 'left out' | 'null'

const isRecord = (gap: unknown): gap is Record<string, unknown> => typeof gap === 'object' && gap !== null

/** What is left of an answer; lists and records only go when nothing else does. */
function thinned(sent: unknown, gap: unknown, missing: Missing): unknown {
  if (!isRecord(gap) || !isRecord(sent)) return sent
  if (Array.isArray(sent)) return Array.isArray(gap) ? sent.map((item) => thinned(item, gap[0], missing)) : sent
  const whole = 'orNull' in gap ? gap.orNull : gap
  const left: Record<string, unknown> = { ...sent }
  for (const [name, part] of Object.entries(whole as object)) {
    const isKept = missing === 'left out' && isRecord(part) && isRecord(sent[name])
    if (isKept) left[name] = thinned(sent[name], part, missing)
    else if (missing === 'null') left[name] = null
    else delete left[name]
  }
  return left
}

async function answerThinly(page: Page, missing: Missing) {
  await page.unroute('**/api/**')
  await page.route('**/api/**', async (route) => {
    const request = route.request()
    const key = `${request.method()} ${new URL(request.url()).pathname}`
    const gap = declaredGaps.get(addresses.find(({ pattern }) => pattern.test(key))?.key ?? '')
    if (!gap) return route.fallback()
    const response = await route.fetch().catch(() => null)
    if (!response) return route.abort().catch(() => {})
    const body = await response.json().catch(() => undefined)
    const json = response.ok() && body !== undefined ? thinned(body, gap, missing) : body
    return route.fulfill(json === undefined ? { response } : { response, json }).catch(() => {})
  })
}

/** What a program would say, on the screen or in a field. */
async function programWords(page: Page) {
  const fields = page.locator('input, textarea')
  const typed = await fields.evaluateAll((all) => all.map((one) => (one as HTMLInputElement).value))
  const texts = [await page.locator('body').innerText(), ...typed]
  return texts.flatMap((text) => text.match(/.{0,40}(undefined|\bnull\b|NaN|\[object|Invalid Date).{0,40}/g) ?? [])
}

test.use({ reuseContext: true })

for (const screen of screens)
  test(`${screen.key} stands answers that leave out what may be missing`, async ({ page }) => {
    const problems: string[] = []
    page.on('pageerror', ({ message }) => problems.push(message))
    page.on('console', (message) => {
      if (/^(Screen|Part) crash/.test(message.text())) problems.push(message.text())
    })
    // A crash may reload the page under the eyes of who reads it.
    const look = async () => problems.push(...(await programWords(page).catch(() => [])))

    await answerThinly(page, 'left out')
    page.setDefaultTimeout(3_000)
    page.setDefaultNavigationTimeout(30_000)
    // Its steps may look for what is missing now.
    await openScreen(page, screen).catch(() => {})
    await look()
    await answerThinly(page, 'null')
    await page.reload()
    await settled(page)
    await look()
    expect(problems).toEqual([])
  })
