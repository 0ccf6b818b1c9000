import type { Page } from '@playwright/test'
import { settled } from '../../scripts/settled.mjs'
import { DEFAULT_ACTIONS, FINANCE_FIELDS, MEMBER_SECTIONS, PAGE_SECTIONS } from '../../src/core/access'
import { ROLE_PRESETS } from '../../src/core/roles'
import type { FinanceField } from '../../src/core/session'
import type { PageKey } from '../../src/core/shell'
import { PAGES } from '../../src/shell/pages'
import { giveRights } from '../members'
import { expect, type ServiceClock, signIn, test } from '../service'

// Every ready role opens each page of the table that it may see: a new page is covered by being there.

for (const { key: role, rights } of ROLE_PRESETS) {
  if (!rights) continue
  const opened: string[] = [...rights.sections, ...rights.actions, 'settings']
  const pages = (Object.keys(PAGES) as PageKey[]).filter((key) => opened.includes(PAGE_SECTIONS[key] ?? key))

  test(`the pages of the role ${role} ask for nothing that it is refused`, async ({ page }) => {
    test.slow()
    await giveRights(page, { ...rights, role, shops: [2] })
    await signIn(page, 'packer')
    await page.route('https://**', (route) => route.abort())
    const problems: string[] = []
    page.on('pageerror', ({ message }) => problems.push(`${page.url()}: ${message}`))
    page.on('response', (answer) => {
      if (answer.status() === 403 || answer.status() >= 500) problems.push(`${page.url()}: ${answer.url()}`)
    })
    for (const key of pages) {
      // A query of its own makes it a whole new load, whose requests can be waited for.
      await page.goto(`/?page=${key}#${key}`, { waitUntil: 'networkidle' })
      await expect(page).toHaveURL(new RegExp(`#${key}`))
    }
    expect(problems).toEqual([])
  })
}

/** Also the parts that nobody waits for, which come once the page is calm: one of them hears of new rights. */
async function allThere(page: Page, clock: ServiceClock) {
  await settled(page)
  await clock.pass(page, 15_000)
  await settled(page)
}

for (const address of ['/#overview', '/#orders/all', '/#customers', '/#stock', '/#products', '/?native=1'])
  test(`what the owner hides from a member at work is soon no figure of ${address}, nor 0`, async ({ page, clock }) => {
    test.slow()
    const actions = [...DEFAULT_ACTIONS, 'finance']
    const hide = (hidden_fields: FinanceField[]) =>
      giveRights(page, { sections: [...MEMBER_SECTIONS], actions, hidden_fields, bank: true })
    await hide([])
    if (address.includes('native')) await page.setViewportSize({ width: 390, height: 844 })
    await signIn(page, 'packer')
    await page.clock.install()
    await page.goto(address)
    await allThere(page, clock)
    await expect(page.locator('body')).toContainText(/\d\s(грн|₴)/)
    await hide(Object.keys(FINANCE_FIELDS) as FinanceField[])
    await clock.pass(page, 20_000)
    await settled(page)
    await expect(page.locator('body')).not.toContainText(/(^|[^\d,.\s])\s*0\s(грн|₴)|Разом на сторінці.*\d\sгрн/)
  })

test('whoever is busy while a right is taken loses it on the open page as soon as he is done', async ({
  page,
  clock,
}) => {
  await giveRights(page, { sections: ['orders', 'stock'] })
  await signIn(page, 'packer')
  await page.clock.install()
  await page.goto('/#stock')
  const search = page.getByPlaceholder('Пошук: артикул або назва')
  await search.fill('К')
  await allThere(page, clock)
  await giveRights(page, { sections: ['orders'] })
  await clock.pass(page, 20_000)
  await settled(page)
  await expect(search).toBeFocused()
  await search.blur()
  await clock.pass(page, 10_000)
  await expect(page).toHaveURL(/#orders/)
  await expect(page.locator('[data-nav=stock]')).toHaveCount(0)
})

test('the open card of an order follows the rights', async ({ page, clock }) => {
  await giveRights(page, { sections: ['orders'] })
  await signIn(page, 'packer')
  await page.clock.install()
  await page.goto('/#orders/all')
  await page.getByRole('button', { name: 'Нові', exact: true }).click()
  await page.locator('tbody').getByRole('row').first().click()
  const next = page.getByRole('region', { name: 'Наступний крок' })
  await expect(next).toContainText('ТТН')
  await allThere(page, clock)
  await expect(next.getByRole('button', { name: 'Прийняти' })).toHaveCount(0)
  await giveRights(page, { sections: ['orders'], actions: ['order_status'] })
  await clock.pass(page, 20_000)
  await expect(next.getByRole('button', { name: 'Прийняти' })).toBeVisible()
})

test('the open phone of a member gets the ФОП that he is given, and loses the one that is taken', async ({
  page,
  clock,
}) => {
  await giveRights(page, { sections: ['orders'], shops: [2] })
  await page.setViewportSize({ width: 390, height: 844 })
  await signIn(page, 'packer')
  await page.clock.install()
  await page.goto('/?native=1')
  const shown = page.getByText(/· спочатку нові$/)
  await expect(shown).toContainText('ФОП Гнатюк А. М.')
  await giveRights(page, { sections: ['orders'], shops: [1] })
  await clock.pass(page, 20_000)
  await expect(shown).toContainText('ФОП Ковальчук О. В.')
})

test('a right taken at work is told once, and the page is closed from the next step on', async ({ page, clock }) => {
  await signIn(page, 'packer')
  await page.clock.install()
  await page.goto('/#orders/all')
  // Whoever types keeps the page.
  await page.getByRole('searchbox').first().fill('Ко')
  await expect(page.locator('.ord-table tr.row').first()).toBeVisible()
  await clock.pass(page, 15_000)
  const told: string[] = []
  await page.exposeFunction('tell', (text: string) => told.push(text))
  await page.evaluate(`addEventListener('kordyx:toast', ({ detail }) => tell(detail.text))`)
  const refusals = new Set<string>()
  page.on('response', (answer) => answer.status() === 403 && refusals.add(new URL(answer.url()).pathname))
  await giveRights(page, { sections: ['stock'] })
  for (let second = 0; second < 120; second += 10) {
    await clock.pass(page, 10_000)
    await settled(page)
  }
  expect(refusals.size).toBeGreaterThan(1)
  expect(told).toEqual(['Не можна відкривати розділ «Замовлення». Попросіть власника акаунта.'])
  await page.locator('[data-nav=stock]').click()
  await expect(page).toHaveURL(/#stock/)
  await page.locator('[data-nav=orders]').click()
  await expect(page).toHaveURL(/#stock/)
})
