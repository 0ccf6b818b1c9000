import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { Page } from '@playwright/test'
import type axe from 'axe-core'
import { goToStart, isFirstOfStart, playSteps, screens } from '../screens'
import { expect, test } from '../service'
import { lostTexts } from '../typedText'

/** Decided by the design's colours, and by names that leave out a changing number. */
const ALLOWED = ['color-contrast', 'label-content-name-mismatch']

test.use({ contextOptions: { reducedMotion: 'reduce' } })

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
    await goToStart(page, screen)
    if (isFirstOfStart(screen) || !screen.steps) expect(await barriers(page)).toEqual([])
    if (screen.steps) {
      await watchChanges(page)
      await playSteps(page, screen)
      expect(await barriers(page, 'what has changed')).toEqual([])
    }
    expect(problems).toEqual([])
    // Who signs in, buys or signs up leaves with what is typed.
    if (screen.account && (await isOurPage(page))) expect(await lostTexts(page)).toEqual([])
  })

/** Pages for a seller's buyers are the server's own. */
const isOurPage = async (page: Page) => (await page.locator('#root').count()) > 0

/** From now on it is known what comes, shows itself or changes, unless the page is loaded anew. */
const watchChanges = (page: Page) =>
  page.evaluate(() => {
    const shown = () => [...document.querySelectorAll('*')].filter((one) => one.checkVisibility())
    const old = new Set(shown())
    const changed = new Set<Element>()
    // Looks, and that something is on its way, give nothing another name.
    const looks = /^(style|class|inert|aria-busy|data-.*)$/
    // Their names come from what stands in them, or they may hold only certain things.
    const depending = 'button, a, label, legend, summary, option, th, h1, h2, h3, h4, ul, ol, dl, [role]'
    new MutationObserver((mutations) => {
      for (const { target, attributeName } of mutations) {
        const element = target instanceof Element ? target : target.parentElement
        const place = attributeName ? !looks.test(attributeName) && element : element?.closest(depending)
        if (place) changed.add(place)
      }
    }).observe(document, { subtree: true, childList: true, attributes: true, characterData: true })
    const changes = () => {
      const come = new Set(shown().filter((one) => !old.has(one)))
      const tops = [...come].filter((one) => !one.parentElement || !come.has(one.parentElement))
      return [...tops, ...[...changed].filter((one) => one.isConnected)]
    }
    Object.assign(window, { changes })
  })

/** What keeps somebody with a keyboard or a screen reader out. */
async function barriers(page: Page, part: 'the whole page' | 'what has changed' = 'the whole page') {
  // By its address the browser keeps it compiled, which spares each page more than the rules take.
  if (await isOurPage(page)) await page.addScriptTag({ url: '/test/axe.js' })
  else await page.evaluate(readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8'))
  const isWhole = part === 'the whole page'
  return page.evaluate(
    async ({ allowed, isWhole }) => {
      const { axe, changes } = window as unknown as { axe: Axe; changes?: () => Element[] }
      const include = (!isWhole && changes?.()) || [document.documentElement]
      if (include.length === 0) return []
      const isGrave = (impact?: string | null) => impact !== 'minor' && impact !== 'moderate'
      const rules = axe._audit.rules.filter(({ id, impact }) => allowed.includes(id) || !isGrave(impact))
      const { violations } = await axe.run(
        { include },
        {
          resultTypes: ['violations'],
          rules: Object.fromEntries(rules.map(({ id }) => [id, { enabled: false }])),
        },
      )
      return violations
        .filter(({ impact }) => isGrave(impact))
        .flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html.slice(0, 200)}`))
    },
    { allowed: ALLOWED, isWhole },
  )
}

type Axe = typeof axe & { _audit: { rules: { id: string; impact?: string }[] } }
