import type { Locator, Page } from '@playwright/test'
import type { DemoAccount } from '../../service/core/accounts'
import type { OrderRecord } from '../../src/orders/order'
import { signIn } from '../service'

export const PHONE = { viewport: { width: 390, height: 844 }, hasTouch: true }

export const sheet = (page: Page, name: string | RegExp) => page.getByRole('dialog', { name })
export const button = (place: Page | Locator, name: string | RegExp) => place.getByRole('button', { name, exact: true })
export const goTo = (page: Page, tab: string) => page.locator('.ph-dock').getByRole('button', { name: tab }).click()

/** Signs in with all marketplaces shown, and says yes to every question. */
export async function startPhone(page: Page, account?: DemoAccount) {
  const me = await signIn(page, account)
  await page.addInitScript(() => localStorage.setItem('kx_all_mp', '1'))
  page.on('dialog', (question) => question.accept())
  const read = async (address: string) => (await page.request.get(address, me)).json()
  await page.goto('/?native=1')
  return { ...me, read }
}

export async function fromMenu(page: Page, entry: string) {
  await goTo(page, 'Меню')
  await sheet(page, 'Меню').getByRole('button', { name: entry }).click()
}

export async function findRow(page: Page, { id, order_id }: OrderRecord) {
  await goTo(page, 'Замовлення')
  await page.getByPlaceholder('Пошук за номером').fill(order_id)
  return page.getByRole('button', { name: `№${id} ` })
}
export async function openCard(page: Page, order: OrderRecord) {
  await (await findRow(page, order)).click()
  return sheet(page, `Замовлення №${order.id}`)
}

export async function issueReceipt(page: Page, card: Locator) {
  await button(card, 'Видати чек').click()
  await button(sheet(page, /^Видати чек на \d/), 'Видати чек').click()
}

export function countRequests(page: Page, path: RegExp) {
  const bodies: unknown[] = []
  page.on(
    'request',
    (request) => request.method() !== 'GET' && path.test(request.url()) && bodies.push(request.postDataJSON()),
  )
  return bodies
}

/** With a real and quick touch, from the middle of an element: the finger does not wait for the page to draw its moves. */
export async function swipe(page: Page, from: Locator, dx: number, dy: number) {
  await from.hover()
  const box = await from.boundingBox()
  if (!box) throw new Error('Nothing to swipe')
  const at = (share: number) => [{ x: box.x + box.width / 2 + dx * share, y: box.y + box.height / 2 + dy * share }]
  const finger = await page.context().newCDPSession(page)
  await Promise.all([
    finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) }),
    ...[0.25, 0.5, 0.75, 1].map((share) =>
      finger.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(share) }),
    ),
    finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] }),
  ])
}
