/*
 * Works the pages by key presses and checks where the focus stands afterwards: past the menu and
 * the filters, in a page just chosen, in a card whose button has gone, and within what covers a
 * small page. The tests of an order first find one in the state they need and open its panel.
 * Where a step makes an element vanish, the test waits for that before it looks for `:focus`,
 * because only then does it show whether the focus was handed on or lost.
 */
import type { Locator, Page } from '@playwright/test'
import { findOrder, openOrder, panel } from '../orders/orderPage'
import { answer } from '../questions'
import { expect, signIn, test } from '../service'
import { isWaiting } from '../waybills/waiting'

/**
 * One key after another, each awaited, so that a key acts on the focus which the one before has
 * left.
 */
async function press(page: Page, ...keys: string[]) {
  for (const key of keys) await page.keyboard.press(key)
}

test('the keyboard skips the menu and the filters, and reaches the bar of the ticked orders before the rows', async ({
  page,
}) => {
  await signIn(page)
  await page.goto('/#orders/all')
  const firstTick = page.locator('tr.row').first().getByRole('checkbox')
  await expect(firstTick).toBeVisible()
  // Tab reaches a way past and Enter takes it, twice: once for the menu, once for the filters. The
  // last Tab then has to land on the tick of the first row.
  await press(page, 'Tab', 'Enter', 'Tab', 'Enter', 'Tab')
  await expect(firstTick).toBeFocused()

  await press(page, 'Space')
  const bar = page.getByRole('region', { name: 'Дії з обраними замовленнями' })
  // The focus is set on this button by hand; one Tab from it has to lead into the head of the
  // table, so the bar stands before the rows in the order of focus.
  await bar.getByRole('button', { name: 'Скинути вибір' }).focus()
  await press(page, 'Tab')
  await expect(page.locator('thead').getByRole('checkbox').first()).toBeFocused()
})

test('from the menu the keyboard goes on in the chosen page', async ({ page }) => {
  await signIn(page)
  await page.goto('/#orders/all')
  await expect(page.locator('tr.row').first()).toBeVisible()
  await page.getByRole('navigation').getByRole('button', { name: 'Склад', exact: true }).press('Enter')
  await expect(page.locator('[data-page="stock"]')).toBeFocused()
})

test('whoever looks through the ФОПи of an order by the arrow keys changes it once, by Enter', async ({ page }) => {
  const me = await signIn(page)
  await openOrder(page, await findOrder(page, me, 'marketplace=prom', ({ status }) => status === 'pending'))
  const list = panel(page).getByLabel('ТТН і чек від ФОПа')
  await expect(list).toBeEnabled()
  const before = await list.evaluate((one: HTMLSelectElement) => one.selectedIndex)
  const sent: string[] = []
  // Reading goes on in the background, so GET is left out and only requests that may change
  // something are kept.
  page.on('request', (request) => request.method() !== 'GET' && sent.push(request.url()))
  await list.focus()
  // The keys must end on another option than the one they began with. From the first option (0)
  // they end with End, on the last; from a later one, such as 2, they end with Home, on the first.
  // On the way they pass several options, and none of these may be saved.
  await press(page, 'ArrowDown', ...(before ? ['End', 'ArrowUp', 'Home'] : ['ArrowDown', 'End']), 'Enter')
  await expect.poll(() => list.evaluate((one: HTMLSelectElement) => one.selectedIndex)).not.toBe(before)
  await expect(list).toBeEnabled()
  // Saving at every arrow would send several requests to the order's address; Enter alone sends
  // one.
  expect(sent.filter((address) => address.includes('/api/orders/'))).toHaveLength(1)
})

test('the focus returns to the next step when the button that saved a status goes', async ({ page }) => {
  const me = await signIn(page)
  await openOrder(page, await findOrder(page, me, 'marketplace=prom', ({ status }) => status === 'pending'))
  await panel(page).getByRole('button', { name: 'Прийняти або скасувати' }).press('Enter')
  const sheet = panel(page).getByRole('region', { name: 'Статус замовлення' })
  await sheet.getByRole('button', { name: 'Прийнято' }).click()
  await sheet.getByRole('button', { name: 'Зберегти' }).press('Enter')
  await expect(sheet).toBeHidden()
  // The pressed button went with the sheet, and a browser then leaves the focus on the body.
  // Either the block of the next step or something in it has to have taken it.
  await expect(panel(page).locator('.ocard-next:focus, .ocard-next :focus')).toHaveCount(1)
})

test('the focus stays in the card when a waybill is made and its button is gone', async ({ page }) => {
  const me = await signIn(page)
  await openOrder(page, await findOrder(page, me, 'marketplace=prom', isWaiting))
  await panel(page).getByRole('button', { name: 'або виписати вручну' }).press('Enter')
  const form = page.getByRole('dialog', { name: 'Виписати ТТН Нова Пошта' })
  await form.getByLabel('Дані клієнта одним блоком').fill('Шевченко Олена\n+380 67 123 45 67\nКиїв, відділення №5')
  await form.getByRole('button', { name: 'Відділення', exact: true }).click()
  await form.getByRole('button', { name: 'Розібрати та підставити' }).click()
  // The number from the pasted text has to reach the form before it is sent; Enter pressed too
  // early could send it without the branch.
  await expect(form.getByRole('group', { name: 'Відділення' })).toContainText('№5')
  await form.getByRole('button', { name: 'Виписати ТТН' }).press('Enter')
  await expect(form).toBeHidden()
  await expect(panel(page).getByRole('button', { name: 'Друк ТТН' }).first()).toBeVisible()
  // Prom still waits for it.
  await answer(page, 'Не зараз')
  await expect(panel(page).locator(':focus')).toHaveCount(1)

  // What has the focus there is no control: it gets it back all the same.
  await press(page, 'Control+k')
  // The focus has to be seen leaving the card first, or the check after Escape would pass without
  // any return.
  await expect(panel(page).locator(':focus')).toHaveCount(0)
  await press(page, 'Escape')
  await expect(panel(page).locator(':focus')).toHaveCount(1)
})

test('what covers a small page keeps the keyboard, and gives it back', async ({ page }) => {
  // At this size the talk and the order open as dialogs over the page, which the lookups by role
  // below rely on.
  await page.setViewportSize({ width: 683, height: 340 })
  await signIn(page)
  const tryIt = async (opener: Locator, cover: Locator) => {
    await opener.press('Enter')
    await expect(cover).toBeVisible()
    // Steps back try the edge before the first control, steps forward lead on from there. The
    // focus is checked after every key, since one that strayed and came back would not show at the
    // end.
    for (const key of ['Shift+Tab', 'Shift+Tab', 'Shift+Tab', 'Tab', 'Tab', 'Tab', 'Tab']) {
      await page.keyboard.press(key)
      await expect(cover.locator(':focus')).toHaveCount(1)
    }
    await page.keyboard.press('Escape')
    await expect(cover).toBeHidden()
    await expect(opener).toBeFocused()
  }
  await page.goto('/#chats')
  const row = page.locator('.chat-row').nth(1)
  const talk = page.getByRole('dialog', { name: 'Розмова' })
  await tryIt(row, talk)
  await row.press('Enter')
  await expect(talk.getByRole('article').first()).toContainText(/^(Ваш магазин|\S+ \S+):/)
  // This time the talk is closed by its own button instead of Escape, and the focus has to return
  // to the row all the same.
  await talk.getByRole('button', { name: 'Назад' }).press('Enter')
  await expect(row).toBeFocused()

  await page.goto('/#orders/all')
  const order = page.getByRole('button', { name: /^№\d/ }).first()
  const card = page.getByRole('dialog', { name: 'Замовлення', exact: true })
  await tryIt(order, card)
  await tryIt(page.getByRole('button', { name: 'Відкрити помічника' }), page.getByRole('dialog', { name: /Блимаш/ }))

  await order.press('Enter')
  const next = card.getByRole('button', { name: /Прийняти|Змінити статус/ }).first()
  await next.press('Enter')
  // The region itself takes the focus, not a control in it; hiding it has to give the focus back
  // to the button that opened it.
  await expect(card.getByRole('region', { name: 'Статус замовлення' })).toBeFocused()
  await card.getByRole('button', { name: 'Сховати' }).press('Enter')
  await expect(next).toBeFocused()
})
