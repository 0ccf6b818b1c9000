import type { Page } from '@playwright/test'
import { SCREENS } from '../scripts/screens.mjs'
import { settled } from '../scripts/settled.mjs'
import type { DemoAccount } from '../service/core/accounts'
import { signIn } from './service'

export interface Screen {
  key: string
  address: string
  account?: string
  steps?: (page: Page) => Promise<unknown>
}

/** Everything that `npm run shots` can show, but for the kit's gallery, which is not in the build. */
export const screens: readonly Screen[] = (SCREENS as Screen[]).filter(
  ({ address }) => !address.startsWith('/kit.html'),
)

const startOf = ({ address, account }: Screen) => `${account} ${address}`
/** The first of `all` that starts where this one does. */
export const firstOfStart = (screen: Screen, all = screens) => all.find((one) => startOf(one) === startOf(screen))
/** One screen for each start; `SCREENS=all` takes them all, which lasts eight minutes more. */
export const oneForEachStart = (all: readonly Screen[]): readonly Screen[] =>
  process.env.SCREENS === 'all' ? all : all.filter((one) => firstOfStart(one, all) === one)

/** For files that open hundreds of screens, which would else mostly be busy moving. */
export const MANY_SCREENS = { contextOptions: { reducedMotion: 'reduce' } } as const

/** Longer than any search waits for the next key. */
const AFTER_STEPS = 400

/**
 * Opens a screen as its user would find it, and what its steps open there; ends once all of it is drawn.
 * `atStart` sees the page before the steps.
 */
export async function openScreen(page: Page, { address, account, steps }: Screen, atStart?: () => Promise<unknown>) {
  if (address.includes('native=1')) await page.setViewportSize({ width: 390, height: 844 })
  if (account) await signIn(page, account.replace('@demo.test', '') as DemoAccount)
  await page.goto(address)
  await settled(page)
  if (!steps) return
  await atStart?.()
  await steps(page)
  await settled(page, AFTER_STEPS)
}
