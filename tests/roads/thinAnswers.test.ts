import { readdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { pathToFileURL } from 'node:url'
import type { Page, TestInfo } from '@playwright/test'
import { declaredGaps } from '../../src/core/api/contract'
import { askedBy } from '../asked'
import { firstOfStart, MANY_SCREENS, oneForEachStart, openScreen, type Screen, screens } from '../screens'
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

/** The contract's own name for what was asked, where its answer may have gaps. */
function contractKey(request: string) {
  const key = addresses.find(({ pattern }) => pattern.test(request))?.key
  return key && declaredGaps.has(key) ? key : undefined
}

/** `all`: the lists and records too. Else they stay, with entries that lack what they may. */
const KINDS = [
  { name: 'left out', missing: undefined, all: false },
  { name: 'null', missing: null, all: false },
  { name: 'left out altogether', missing: undefined, all: true },
] as const
type Kind = (typeof KINDS)[number]

const isRecord = (gap: unknown): gap is Record<string, unknown> => typeof gap === 'object' && gap !== null

function thinned(sent: unknown, gap: unknown, kind: Kind): unknown {
  if (!isRecord(gap) || !isRecord(sent)) return sent
  if (Array.isArray(sent)) return Array.isArray(gap) ? sent.map((item) => thinned(item, gap[0], kind)) : sent
  const whole = isRecord(gap.orNull) ? gap.orNull : gap
  const left: Record<string, unknown> = { ...sent }
  for (const [name, part] of Object.entries(whole))
    left[name] = !kind.all && isRecord(part) && isRecord(sent[name]) ? thinned(sent[name], part, kind) : kind.missing
  return left
}

const answerThinly = (page: Page, kind: Kind) =>
  page.route('**/api/**', async (route) => {
    const request = route.request()
    const gap = declaredGaps.get(contractKey(`${request.method()} ${new URL(request.url()).pathname}`) ?? '')
    if (!gap) return route.fallback()
    const response = await route.fetch().catch(() => null)
    if (!response) return route.abort().catch(() => {})
    const body = await response.json().catch(() => undefined)
    const json = response.ok() && body !== undefined ? thinned(body, gap, kind) : body
    return route.fulfill(json === undefined ? { response } : { response, json }).catch(() => {})
  })

/** What a program would say, on the screen or in a field. */
async function programWords(page: Page) {
  const fields = page.locator('input, textarea')
  const typed = await fields.evaluateAll((all) => all.map((one) => (one as HTMLInputElement).value))
  const texts = [await page.locator('body').innerText(), ...typed]
  return texts.flatMap((text) => text.match(/.{0,40}(undefined|\bnull\b|NaN|\[object|Invalid Date).{0,40}/g) ?? [])
}

test.use(MANY_SCREENS)

const LONGEST = 20_000
/** Of the subsystems that have a contract. */
const known = new Set<string>()
for (const file of readdirSync('scripts/screens'))
  if (contracts.some((one) => file.startsWith(path.basename(one, 'Contract.ts'))))
    for (const { key } of (await import(pathToFileURL(path.resolve('scripts/screens', file)).href)).default)
      known.add(key)
// The reference for integrators speaks of null itself.
known.delete('static-api')

const tried = screens.filter(({ key }) => known.has(key))
const starts = oneForEachStart(tried)
const kindAt = (place: number): Kind => KINDS[place % KINDS.length] ?? KINDS[0]
/** Its steps are a crash. */
const CRASHING = 'screen-crash'

/**
 * Those that start where `screen` does and are the first to ask for something that may have gaps. None are known when
 * this file runs without the openings.
 */
function furtherScreens(screen: Screen, info: TestInfo) {
  const gapsOf = ({ key }: Screen) => askedBy(info, key).flatMap((request) => contractKey(request) ?? [])
  const covered = new Set(starts.flatMap(gapsOf))
  return tried.filter((one) => {
    const fresh = gapsOf(one).filter((key) => !covered.has(key))
    for (const key of fresh) covered.add(key)
    return fresh.length > 0 && one.key !== CRASHING && firstOfStart(one, tried) === screen
  })
}

for (const [index, screen] of starts.entries()) {
  if (screen.key === CRASHING) continue
  const kind = kindAt(index)
  test(`${screen.key} stands answers in which ${kind.name} is what may be missing`, async ({
    page,
    secondPage,
  }, info) => {
    expect(await thinProblems(page, screen, kind)).toEqual([])
    // What is asked for only after some steps.
    const further = furtherScreens(screen, info)
    test.setTimeout(info.timeout * (1 + further.length))
    for (const one of further) {
      await page.request.post('/test/reset', { data: {} })
      const other = await secondPage(MANY_SCREENS.contextOptions)
      const otherKind = kindAt(tried.indexOf(one))
      expect(await thinProblems(other, one, otherKind), `${one.key}, ${otherKind.name}`).toEqual([])
      await other.close()
    }
  })
}

/** Opens the screen with thin answers and tells what somebody would notice. */
async function thinProblems(page: Page, screen: Screen, kind: Kind) {
  const problems: string[] = []
  page.on('pageerror', ({ message }) => problems.push(message))
  page.on('console', (message) => {
    if (/^(Screen|Part) crash/.test(message.text())) problems.push(message.text())
  })
  await answerThinly(page, kind)
  page.setDefaultTimeout(3_000)
  page.setDefaultNavigationTimeout(30_000)
  // Its steps may look for ever for what is missing now.
  const opened = openScreen(page, screen).catch(() => {})
  const isLost = await Promise.race([opened, setTimeout(LONGEST, true)])
  // A crash may reload the page under the eyes of who reads it.
  problems.push(...(await programWords(page).catch(() => [])))
  // On a busy machine the steps give up before the page has begun.
  const drawn = page.locator('#root > *, h1').first()
  await drawn.waitFor({ state: 'attached', timeout: LONGEST }).catch(() => problems.push('The page is blank'))
  // They would go on in the next test's page.
  if (isLost) await page.close()
  return problems
}
