import type { Locator } from '@playwright/test'
import { expect, test } from './gallery'

test('a checkbox in a clickable row ticks without pressing the row', async ({ page }) => {
  await page.goto('/kit.html?only=surfaces')
  const row = page.getByRole('row', { name: /№316/ })
  await row.locator('.kx-check').click()
  await expect(row.getByRole('checkbox')).toBeChecked()
  await expect(row).toHaveAttribute('aria-selected', 'false')
  await row.getByRole('checkbox').press('Space')
  await expect(row.getByRole('checkbox')).not.toBeChecked()
  await row.getByText('Наталія Шевчук').click()
  await expect(row).toHaveAttribute('aria-selected', 'true')
})

test('a menu opens upwards where there is no room below, and is gone before its dialog opens', async ({ page }) => {
  await page.setViewportSize({ width: 900, height: 420 })
  await page.goto('/kit.html?only=overlays')
  const button = page.getByRole('button', { name: 'Дії' })
  await button.click()
  const menu = page.getByRole('menu')
  await expect(menu.getByRole('menuitem')).toHaveCount(1)
  const [top, bottom] = await Promise.all([
    button.evaluate((one) => one.getBoundingClientRect().top),
    menu.evaluate((one) => one.getBoundingClientRect().bottom),
  ])
  expect(bottom).toBeLessThan(top)
  await page.keyboard.press('Enter')
  await expect(menu).toHaveCount(0)
  await expect(page.getByRole('dialog', { name: 'Новий магазин' })).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(button).toBeFocused()
})

test('what floats over a high dialog is seen, whatever their levels', async ({ page }) => {
  await page.goto('/kit.html?only=overlays')
  await page.getByRole('button', { name: 'Картка' }).click()
  await page.evaluate(() => {
    const layer = document.querySelector<HTMLElement>('.lg-backdrop')
    if (layer) layer.style.zIndex = '2050'
  })
  await page.getByRole('button', { name: 'Ще', exact: true }).click()
  await page.getByRole('menuitem').click()
  await page.getByRole('button', { name: 'Ще одне вікно' }).click()
  await page.getByRole('dialog', { name: 'Поверх першого' }).getByRole('button', { name: 'Close' }).click()
  await expect(page.getByRole('dialog')).toHaveCount(1)
})

test('the lightbox shows pictures only, and closes by a press beside the picture', async ({ page }) => {
  await page.goto('/kit.html?only=overlays')
  const send = (url: string) =>
    page.evaluate((to) => window.dispatchEvent(new CustomEvent('kordyx:open-lightbox', { detail: { url: to } })), url)
  await send('javascript:alert(1)')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.getByRole('button', { name: 'Фото' }).click()
  const viewer = page.getByRole('dialog', { name: 'photo.svg' })
  await expect(viewer.getByRole('link', { name: 'Завантажити' })).toHaveAttribute('download', 'photo.svg')
  await viewer.getByRole('img').click()
  await expect(viewer).toBeVisible()
  await page.mouse.click(10, 300)
  await expect(viewer).toHaveCount(0)
})

test('a toast goes by a press', async ({ page }) => {
  await page.goto('/kit.html?only=overlays')
  await page.getByRole('button', { name: 'Помилка' }).click()
  const toast = page.getByRole('button', { name: /Не вдалося зберегти/ })
  await toast.click()
  await expect(toast).toHaveCount(0)
})

test('a key that is held presses once, and goes on writing lines', async ({ page }) => {
  await page.goto('/kit.html')
  const toggle = page.getByRole('switch', { name: 'Синхронізація' })
  const before = await toggle.getAttribute('aria-checked')
  const hold = async (control: Locator) => {
    await control.focus()
    for (const _held of [1, 2]) await page.keyboard.down('Enter')
    await page.keyboard.up('Enter')
  }
  await hold(toggle)
  await expect(toggle).not.toHaveAttribute('aria-checked', `${before}`)
  const text = page.getByPlaceholder('Коментар до замовлення')
  await hold(text)
  await expect(text).toHaveValue('\n\n')
})

test.describe('by finger', () => {
  test.use({ hasTouch: true })
  test('a double tap turns a switch once, on its text too', async ({ page }) => {
    await page.goto('/kit.html')
    const toggle = page.getByRole('switch', { name: 'Синхронізація' })
    const box = page.getByRole('checkbox', { name: 'Вибрати рядок' })
    const states = async () => [await toggle.getAttribute('aria-checked'), `${await box.isChecked()}`]
    const before = await states()
    for (const place of [page.getByText('Синхронізація', { exact: true }), page.locator('.kx-check', { has: box })]) {
      await place.scrollIntoViewIfNeeded()
      const [x, y] = await place.evaluate((one) => {
        const { left, top, width, height } = one.getBoundingClientRect()
        return [left + width / 2, top + height / 2] as const
      })
      // At once: on a busy machine the second of two tries would come too late.
      await Promise.all([page.touchscreen.tap(x, y), page.touchscreen.tap(x, y)])
    }
    expect(await states()).toEqual(before.map((state) => `${state !== 'true'}`))
  })
})
