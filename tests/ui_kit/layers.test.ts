/*
 * Drives the dialogs, menus, lists, panels and phone sheets of the kit's page and checks where the
 * focus goes, which layer takes Escape, a press or Back, and what is restored afterwards. The page
 * is loaded anew before a test, so no layer is left from the one before. A dialog on its way out
 * can still be visible, so where a press must not close it, the tests also look that its backdrop
 * is not `inert`.
 */
import type { ElementHandle, Page } from '@playwright/test'
import { expect, test } from './gallery'

const dialog = (page: Page, name: string) => page.getByRole('dialog', { name, exact: true })
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()
/**
 * Reads the inline style alone, so an empty string means that the body sets nothing itself.
 */
const overflow = (page: Page) => page.evaluate(() => document.body.style.overflow)

test.beforeEach(({ page }) => page.goto('/kit.html?only=overlays'))

test('the focus goes into a dialog, stays there, and comes back', async ({ page }) => {
  const opener = page.getByRole('button', { name: 'Картка' })
  await opener.focus()
  await page.keyboard.press('Enter')
  const box = dialog(page, 'Новий магазин')
  await expect(box).toBeFocused()
  const stops = await box.locator('button, input').count()
  // One Tab more than there are stops: with three of them the fourth press has to wrap round
  // inside the dialog.
  for (let step = 0; step <= stops; step++) {
    await page.keyboard.press('Tab')
    // `:focus` is sought among the descendants, so focus that slipped out to the page gives 0 and
    // fails.
    await expect(box.locator(':focus')).toHaveCount(1)
  }
  await page.keyboard.press('Escape')
  await expect(box).toBeHidden()
  await expect(opener).toBeFocused()
})

test('a press beside a dialog closes it, but not a double click that opened it, nor text selected beyond its edge', async ({
  page,
}) => {
  // The first click brings up the backdrop, and the second may already land on it.
  await page.getByRole('button', { name: 'Картка', exact: true }).dblclick()
  const box = dialog(page, 'Новий магазин')
  await expect(page.locator('.lg-backdrop')).not.toHaveAttribute('inert')
  const field = await box.getByLabel('Назва').boundingBox()
  if (!field) throw new Error('No field')
  await page.mouse.move(field.x + 60, field.y + 10)
  await page.mouse.down()
  // The button goes down in the field and up at x = 20, beside the dialog. The browser then sends
  // the click to a common ancestor of both places, which can look like a press on the backdrop.
  await page.mouse.move(20, field.y + 10, { steps: 4 })
  await page.mouse.up()
  await expect(box).toBeVisible()
  await expect(page.locator('.lg-backdrop')).not.toHaveAttribute('inert')
  await page.mouse.click(20, 20)
  await expect(box).toBeHidden()
})

test('a dialog that is opened again while it still leaves begins anew', async ({ page }) => {
  await press(page, 'Картка')
  await dialog(page, 'Новий магазин').getByLabel('Назва').fill('ФОП Гнатюк А. М.')
  const [save, open] = [page.getByText('Зберегти'), page.getByText('Картка', { exact: true })]
  // Both clicks are made inside the page, one frame apart. Playwright's own click would first wait
  // until the opener can be reached, and by then the dialog might be gone.
  await save.evaluate(
    async (save: HTMLElement, open) => {
      save.click()
      await new Promise(requestAnimationFrame)
      open?.click()
    },
    (await open.elementHandle()) as ElementHandle<HTMLElement>,
  )
  // Had the leaving dialog merely been brought back, the typed name would still be here.
  await expect(dialog(page, 'Новий магазин').getByLabel('Назва')).toHaveValue('')
})

test('behind a dialog the page is blurred in full, or only dimmed where blur is slow', async ({ page }) => {
  await press(page, 'Картка')
  const blur = () =>
    page.locator('.kx-shade').evaluate((shade) => {
      // Without an `::after` the content is `none`, and the shade merely dims. Otherwise the
      // opacity is polled, since it may pass through values such as 0.4 before it reaches 1.
      const { content, opacity } = getComputedStyle(shade, '::after')
      return content === 'none' ? 'dimmed' : opacity
    })
  await expect.poll(blur).toMatch(/^(dimmed|1)$/)
})

test('a dialog over a dialog closes alone, by its button and by Escape; the page scrolls as before', async ({
  page,
}) => {
  // A value of its own tells a true restore from one that just clears the style; the last line of
  // the test expects it back.
  await page.evaluate(() => {
    document.body.style.overflow = 'scroll'
  })
  await press(page, 'Картка')
  await press(page, 'Ще одне вікно')
  expect(await overflow(page)).toBe('hidden')
  await dialog(page, 'Поверх першого').getByRole('button', { name: 'Close' }).click()
  await expect(dialog(page, 'Поверх першого')).toBeHidden()
  await expect(dialog(page, 'Новий магазин')).toBeVisible()
  // The lower dialog is still open, so closing the upper one must not give the page its scrolling
  // back.
  expect(await overflow(page)).toBe('hidden')

  await press(page, 'Ще одне вікно')
  await expect(dialog(page, 'Поверх першого')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(dialog(page, 'Поверх першого')).toBeHidden()
  await expect(dialog(page, 'Новий магазин')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  expect(await overflow(page)).toBe('scroll')
})

test('a menu over a dialog takes Escape and a press outside for itself', async ({ page }) => {
  await press(page, 'Картка')
  const more = page.getByRole('button', { name: 'Ще', exact: true })
  await more.click()
  await expect(page.getByRole('menuitem')).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('menu')).toHaveCount(0)
  await expect(more).toBeFocused()
  await more.click()
  // The heading lies outside the menu but inside the dialog, so this press may close just the
  // menu.
  await dialog(page, 'Новий магазин').getByRole('heading').click()
  await expect(page.getByRole('menu')).toHaveCount(0)
  await expect(dialog(page, 'Новий магазин')).toBeVisible()

  await more.click()
  // This point is beside both layers. The first press there is spent on the menu, and it takes a
  // second one to close the dialog.
  await page.mouse.click(20, 20)
  await expect(page.getByRole('menu')).toHaveCount(0)
  await expect(page.locator('.lg-backdrop')).not.toHaveAttribute('inert')
  await page.mouse.click(20, 20)
  await expect(dialog(page, 'Новий магазин')).toBeHidden()
})

test('a list that comes together with its dialog lies over it and closes first', async ({ page }) => {
  await press(page, 'Вікно зі списком')
  // The click fails if something else would receive it, so it also proves that the list isn't
  // covered by its dialog; the short timeout makes that failure quick.
  await page.getByRole('option', { name: 'Київ' }).click({ timeout: 5000 })
  await expect(page.getByRole('listbox')).toHaveCount(0)
  await dialog(page, 'Місто доставки').getByRole('button', { name: 'Close' }).click()

  await press(page, 'Вікно зі списком')
  await expect(page.getByRole('listbox')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('listbox')).toHaveCount(0)
  await expect(dialog(page, 'Місто доставки')).toBeVisible()
})

test('Back closes fullscreen dialogs one by one, also after one was closed by hand', async ({ page }) => {
  // Kept to show at the end that the dialogs leave nothing behind in the address.
  const before = page.url()
  await press(page, 'На весь екран')
  await press(page, 'Відкрити редактор')
  await expect(dialog(page, 'Редактор магазину')).toBeVisible()
  await expect(dialog(page, 'Магазини')).toBeHidden()
  await page.goBack()
  await expect(dialog(page, 'Редактор магазину')).toBeHidden()
  await expect(dialog(page, 'Магазини')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Відкрити редактор' })).toBeFocused()

  await press(page, 'Відкрити редактор')
  // Closing by hand must also use up the editor's step in the history. If it stayed, the next Back
  // would be spent on it and the dialog below would remain open.
  await dialog(page, 'Редактор магазину').getByRole('button', { name: 'Close' }).click()
  await expect(dialog(page, 'Магазини')).toBeVisible()
  await expect(page.locator('body')).toHaveClass(/has-fullscreen-modal/)
  await page.goBack()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(page).toHaveURL(before)
  await expect(page.locator('body')).not.toHaveClass(/has-fullscreen-modal/)
})

test('a dialog that keeps its unsaved text is found by the next Back again', async ({ page }) => {
  await press(page, 'На весь екран')
  await press(page, 'Відкрити редактор')
  const name = dialog(page, 'Редактор магазину').getByLabel('Назва')
  await name.fill('ФОП')
  await page.goBack()
  // Back has already taken the step away, so a dialog that refuses to close must put it back; the
  // `#m` in the address shows that it did.
  await expect(page).toHaveURL(/#m/)
  await expect(name).toHaveValue('ФОП')
  // With nothing left to lose, the same Back closes the editor and leaves the dialog under it.
  await name.fill('')
  await page.goBack()
  await expect(name).toBeHidden()
  await expect(dialog(page, 'Магазини')).toBeVisible()
})

for (const zoomed of [false, true])
  test(`what floats hangs on its button and stays in the window${zoomed ? ', on the zoomed page too' : ''}`, async ({
    page,
  }) => {
    if (zoomed) await page.evaluate(() => document.documentElement.classList.add('kx-zoom'))
    const button = page.getByRole('button', { name: 'Фільтр' })
    await button.click()
    const panel = dialog(page, 'Фільтр')
    const gaps = () =>
      page.evaluate(() => {
        const [one, two] = ['[aria-label="Фільтр"]', 'button:has(.lucide-list-filter)'].map((what) =>
          (document.querySelector(what) as Element).getBoundingClientRect(),
        )
        return one && two ? [one.left - two.left, one.top - two.bottom].map(Math.round) : []
      })
    // The left edges are flush, and the panel begins 6 pixels under the button, or 5 on the zoomed
    // page. It is polled because the panel may still be moving into place.
    await expect.poll(gaps).toEqual([0, zoomed ? 5 : 6])
    await page.setViewportSize({ width: 360, height: 300 })
    // In a window 360 wide the right edge may lie at 353 at most. The panel has to be placed anew
    // after the resize, hence the poll.
    await expect.poll(() => panel.evaluate((one) => one.getBoundingClientRect().right <= innerWidth - 7)).toBe(true)
    await page.mouse.click(5, 5)
    await expect(panel).toHaveCount(0)
  })

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 800 }, hasTouch: true })

  async function pull(page: Page, distance: number) {
    // Playwright's touchscreen can tap but not drag, so raw touch events go through the DevTools
    // protocol, which ties this test to Chromium.
    const session = await page.context().newCDPSession(page)
    const handle = await page.getByRole('heading', { name: 'Новий магазин' }).boundingBox()
    const [x, y] = [(handle?.x ?? 0) + 20, (handle?.y ?? 0) + 5]
    // The protocol wants an empty list of points when the finger is lifted.
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', down = 0) =>
      session.send('Input.dispatchTouchEvent', { type, touchPoints: type === 'touchEnd' ? [] : [{ x, y: y + down }] })
    await touch('touchStart')
    // A step a frame: slow enough that the way counts, not the speed.
    for (let step = 1; step <= 20; step++) {
      // Twenty equal steps: a pull of 140 moves 7 pixels a frame, one of 100 moves 5.
      await touch('touchMove', (distance * step) / 20)
      await page.evaluate(() => new Promise(requestAnimationFrame))
    }
    await touch('touchEnd')
  }

  test('a sheet springs back from a short pull and closes after a long one', async ({ page }) => {
    await press(page, 'Картка')
    const sheet = dialog(page, 'Новий магазин')
    await expect(page.locator('body')).toHaveClass(/kx-sheet-open/)
    // The distance from the sheet's lower edge to that of the window: 0 at rest, -30 when it is
    // pulled down by 30. Polling for 0 waits out both its way in and its way back.
    const box = () => sheet.evaluate((one) => Math.round(innerHeight - one.getBoundingClientRect().bottom))
    await expect.poll(box).toBe(0)
    await pull(page, 100)
    await expect.poll(box).toBe(0)
    await expect(sheet).toBeVisible()
    await pull(page, 140)
    await expect(sheet).toBeHidden()
    await expect(page.locator('body')).not.toHaveClass(/kx-sheet-open/)
  })
})

test('only its own button answers a question with yes, and nothing does that was pressed before it was read', async ({
  page,
}) => {
  // The clock goes in before the reload, so the page's timers run on it from the start and
  // `runFor` can skip ahead without real waiting.
  await page.clock.install()
  await page.reload()
  const asking = page.getByRole('button', { name: 'Видати чек', exact: true })
  const question = dialog(page, 'Видати фіскальний чек на 329 ₴?')
  const wayOut = question.getByRole('button', { name: 'Скасувати' })
  await asking.focus()
  await page.keyboard.press('Enter')
  await expect(wayOut).toBeFocused()
  // Pressed at once, while the way out already has the focus: the question must stay open.
  await page.keyboard.press('Enter')
  await expect(page.locator('.lg-backdrop')).not.toHaveAttribute('inert')
  // After 1,100 ms the same key on the same button counts, and the answer is no.
  await page.clock.runFor(1_100)
  await page.keyboard.press('Enter')
  await expect(page.getByRole('button', { name: 'Видати чек: ні' })).toBeFocused()

  // Further presses, too late for a double one, fall on the ground beside the question.
  const place = await page.getByRole('button', { name: 'Видати чек: ні' }).boundingBox()
  if (!place) throw new Error('No button')
  // This opens the question again; the later presses at the same point meet what now lies over the
  // button.
  await page.mouse.click(place.x + 5, place.y + 5)
  await expect(question).toBeVisible()
  for (const _again of [1, 2, 3]) {
    // Three presses 800 ms apart reach 2,400 ms, well past the 1,100 that were enough for the key,
    // and still the question stands.
    await page.clock.runFor(800)
    await page.mouse.click(place.x + 5, place.y + 5)
    await expect(page.locator('.lg-backdrop')).not.toHaveAttribute('inert')
  }
  // Nor does one that was meant for what stood there just before.
  const yes = question.getByRole('button', { name: 'Видати чек' })
  const answer = await yes.boundingBox()
  if (!answer) throw new Error('No answer')
  await page.mouse.click(place.x + 5, place.y + 5)
  // It follows the press beside the question without a pause, so even on the right button it must
  // not count as yes.
  await page.mouse.click(answer.x + 5, answer.y + 5)
  await expect(page.locator('.lg-backdrop')).not.toHaveAttribute('inert')
  // After 500 ms of quiet a press on the same button is taken as an answer.
  await page.clock.runFor(500)
  await yes.click()
  await expect(page.getByRole('button', { name: 'Видати чек: так' })).toBeVisible()
})
