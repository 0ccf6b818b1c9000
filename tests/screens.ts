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

/** Where many screens start, one judges what all of them find there. */
export const isFirstOfStart = ({ key, address, account }: Screen) =>
  screens.find((one) => one.address === address && one.account === account)?.key === key

/** Longer than any search waits for the next key. */
const AFTER_STEPS = 400

/** Opens what the screen shows beyond its start, and ends once all of it is drawn. */
export async function playSteps(page: Page, { steps }: Screen) {
  if (!steps) return
  await steps(page)
  await settled(page, AFTER_STEPS)
}

/** Signs in and goes where the screen starts. */
export async function goToStart(page: Page, { address, account }: Screen) {
  if (address.includes('native=1')) await page.setViewportSize({ width: 390, height: 844 })
  if (account) await signIn(page, account.replace('@demo.test', '') as DemoAccount)
  await page.goto(address)
  await settled(page)
}

/** Opens a screen as its user would find it, and what its steps open there. */
export async function openScreen(page: Page, screen: Screen) {
  await goToStart(page, screen)
  await playSteps(page, screen)
}
