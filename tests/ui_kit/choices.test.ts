import type { Locator, Page } from '@playwright/test'
import { swipe } from '../phone/workScreens'
import { expect, test } from './gallery'

/** How far the lens of a bar is from one of its choices, in whole pixels; null while it cannot be seen. */
const distance = (choice: Locator) =>
  choice.evaluate((item) => {
    const lens = item.closest('.gtb')?.querySelector<HTMLElement>(':scope > .gtb-lens')
    if (!lens || Number(lens.style.opacity) < 0.99) return null
    const [one, two] = [lens.getBoundingClientRect(), item.getBoundingClientRect()]
    const gaps = [one.x + one.width / 2 - two.x - two.width / 2, one.y + one.height / 2 - two.y - two.height / 2]
    return Math.round(Math.max(...gaps.map(Math.abs)))
  })
const isTaken = (choice: Locator) => expect(choice).toHaveAttribute('aria-current')
const rests = (choice: Locator) => expect.poll(() => distance(choice)).toBeLessThanOrEqual(1)
const row = (page: Page, name: string, nth = 0) =>
  page
    .locator('.gallery-show', { has: page.getByText(name, { exact: true }) })
    .locator('.gtb')
    .nth(nth)
const centre = async (choice: Locator) => {
  const box = await choice.boundingBox()
  return [(box?.x ?? 0) + (box?.width ?? 0) / 2, (box?.y ?? 0) + (box?.height ?? 0) / 2] as const
}

test.beforeEach(({ page }) => page.goto('/kit.html?only=choices'))

test('a press, a key and a drag each choose, and the lens comes to rest on the choice', async ({ page }) => {
  const bar = row(page, 'GlassSeg')
  const choice = (name: string) => bar.getByRole('button', { name, exact: true })
  await rests(choice('Нові'))

  await choice('Виконані').click()
  await isTaken(choice('Виконані'))
  await rests(choice('Виконані'))

  // So near to the lens that the press takes hold of it: without a move it still means the choice under it.
  await choice('Нові').click()
  await rests(choice('Нові'))
  const edge = { x: ((await choice('Усі').boundingBox())?.width ?? 0) - 3, y: 10 }
  await choice('Усі').click({ position: edge })
  await isTaken(choice('Усі'))

  await choice('Усі').focus()
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  await isTaken(choice('Нові'))
  await rests(choice('Нові'))

  await choice('Повернення').click({ button: 'right' })
  await isTaken(choice('Нові'))

  await page.mouse.move(...(await centre(choice('Нові'))))
  await page.mouse.down()
  await page.mouse.move(...(await centre(choice('Готові до відправки'))), { steps: 5 })
  await isTaken(choice('Нові'))
  await page.mouse.up()
  await isTaken(choice('Готові до відправки'))
  await rests(choice('Готові до відправки'))

  // Who lets go far below the row has thought better of it.
  const [x, y] = await centre(choice('Нові'))
  await page.mouse.move(x, y)
  await page.mouse.down()
  await page.mouse.move(x, y + 150, { steps: 3 })
  await page.mouse.up()
  await rests(choice('Готові до відправки'))
  await isTaken(choice('Готові до відправки'))

  await page.setViewportSize({ width: 1000, height: 700 })
  await rests(choice('Готові до відправки'))

  await choice('Повернення').click()
  await page.setViewportSize({ width: 390, height: 700 })
  await rests(choice('Повернення'))
  // The row scrolls now, and the choice has stayed in sight.
  await expect(choice('Повернення')).toBeInViewport({ ratio: 0.9 })
})

test('the lens goes back when the choice is not taken, and hides when there is none', async ({ page }) => {
  const kept = row(page, 'нічого не обрано; вибір не приймається', 1)
  await kept.getByRole('button', { name: 'Нові' }).click()
  await rests(kept.getByRole('button', { name: 'Усі' }))

  const empty = row(page, 'нічого не обрано; вибір не приймається')
  await expect.poll(() => distance(empty.getByRole('button', { name: 'Усі' }))).toBeNull()
})

test('on the zoomed page the lens follows the finger over several rows', async ({ page }) => {
  await page.setViewportSize({ width: 900, height: 900 })
  await page.evaluate(() => document.documentElement.classList.add('kx-zoom'))
  const grid = row(page, 'GlassGridSegment')
  const choice = (name: string) => grid.getByRole('button', { name, exact: true })
  await page.mouse.move(...(await centre(choice('Прийняті'))))
  await page.mouse.down()
  await page.mouse.move(...(await centre(choice('Скасовані'))), { steps: 5 })
  await page.mouse.up()
  await isTaken(choice('Скасовані'))
  await rests(choice('Скасовані'))
})

test('the last choice keeps its name in a row that is just as wide as its choices', async ({ page }) => {
  // Any fraction of a pixel below a half.
  const content =
    '.gtb-grid { width: max-content } .gtb-grid .gtb-item { width: 90px; &:first-child { width: 90.3px } }'
  await page.addStyleTag({ content })
  await page.evaluate(() => document.documentElement.classList.add('kx-zoom'))
  const last = row(page, 'GlassGridSegment').getByRole('button', { name: 'Скасовані' })
  await last.click()
  await rests(last)
  const offset = () =>
    last.evaluate((item) => {
      const copy = item.closest('.gtb')?.querySelector('.gtb-m .gtb-item:last-child')
      return copy && Math.abs(copy.getBoundingClientRect().y - item.getBoundingClientRect().y)
    })
  await expect.poll(offset).toBeLessThan(2)
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 800 }, hasTouch: true })

  test('a long row scrolls, and fades only where it hides choices', async ({ page }) => {
    const bar = row(page, 'GlassSeg')
    await expect(bar).toHaveClass(/gtb-fade-r/)
    await expect(bar).not.toHaveClass(/gtb-fade-l/)
    await bar.evaluate((one) => one.scrollTo(1000, 0))
    await expect(bar).toHaveClass(/gtb-fade-l/)
    await expect(bar).not.toHaveClass(/gtb-fade-r/)
    const last = bar.getByRole('button', { name: 'Повернення' })
    await last.tap()
    await isTaken(last)
    await rests(last)
  })

  test('a finger that only scrolls the page, begun on a choice, chooses nothing', async ({ page }) => {
    await page.addStyleTag({ content: 'main.gallery { padding-bottom: 1500px }' })
    for (const name of ['GlassTabBar segment', 'GlassSeg', 'GlassGridSegment']) {
      const bar = row(page, name)
      const chosen = await bar.locator('[aria-current]').textContent()
      const other = bar.locator('.gtb-items > button:not([aria-current])').first()
      await other.scrollIntoViewIfNeeded()
      const before = await page.evaluate(() => scrollY)
      await swipe(page, other, 0, -200)
      await expect.poll(() => page.evaluate(() => scrollY)).not.toBe(before)
      await expect(bar.locator('[aria-current]')).toHaveText(chosen ?? '')
    }
  })
})
