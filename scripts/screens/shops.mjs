/*
 * Describes the states of connecting shops: the first connection, the first sync, bank accounts,
 * the list of shops and the shop editor with its groups of cards. Many of these are opened by an
 * event sent to the app with the shared `send` and not by pressing through menus. Three function
 * declarations at the end build the repeated entries and open the shops window; being hoisted,
 * they can be called in the list above them. Steps wait for a heading or a message before they go
 * on, since the opened window loads its contents by itself.
 */
import { send } from '../shotSteps.mjs'

const owner = { address: '/#orders', account: 'owner@demo.test' }
const press = (page, name) => page.getByRole('button', { name }).first().click()

/**
 * The order of the spread matters in these entries: a wizard entry brings its own steps, and the
 * ones written after it replace them.
 */
export default [
  wizard('connect-shop'),
  wizard('connect-shop-rozetka', 'Розетка'),
  wizard('connect-shop-site', /^(Свій сайт|Сайт)$/),
  wizard('connect-shop-none', /^Без /),
  {
    ...wizard('connect-shop-refused'),
    steps: async (page) => {
      await page.getByLabel('Токен Prom').fill('refused5f8e2c9b7a1d4036be5c71f9')
      await press(page, 'Підключити Prom')
      await page.getByText('Prom не прийняв токен.').waitFor()
    },
  },
  {
    key: 'first-sync',
    address: '/#orders',
    account: 'demo@demo.test',
    steps: (page) => send(page, 'first-sync', { mkt: 'prom', label: 'Prom' }),
  },
  {
    key: 'first-sync-module',
    address: '/#orders',
    account: 'demo@demo.test',
    // Without `mkt`, unlike the entry before it: here the label and the module flag alone describe
    // the source.
    steps: (page) => send(page, 'first-sync', { label: 'OpenCart', module: true }),
  },
  { key: 'bank-accounts', ...owner, steps: (page) => send(page, 'open-accounts') },
  {
    key: 'bank-accounts-failed',
    ...owner,
    steps: async (page) => {
      await page.route('**/api/mono/balances', (route) => route.fulfill({ status: 500, json: {} }))
      // Balances may have been loaded on opening, so the page starts again with the failing route
      // before the accounts are shown.
      await page.reload()
      await send(page, 'open-accounts')
      await page.getByRole('dialog').getByRole('alert').waitFor()
    },
  },
  {
    key: 'bank-incomings',
    ...owner,
    steps: async (page) => {
      await send(page, 'open-accounts')
      await press(page, /надходження →/)
      await page.getByRole('article').first().waitFor()
    },
  },
  {
    key: 'bank-reconcile',
    ...owner,
    steps: async (page) => {
      // Waits for an order to appear, because the isVisible below does not wait: on a page still
      // loading it would say no, and the sheet would stay closed.
      await page.locator('.ord-no').first().waitFor()
      const sheet = page.getByRole('button', { name: 'Дії', exact: true })
      // Where the actions are folded into a sheet, it must be open before the button for the bank
      // check can be pressed.
      if (await sheet.isVisible()) await sheet.click()
      await press(page, 'Звірка Mono')
      await page.getByText('вибери ФОП').waitFor()
    },
  },
  { key: 'shops', ...owner, steps: (page) => openShops(page) },
  {
    key: 'shops-none',
    address: '/?settings=shops#settings',
    account: 'new@demo.test',
    steps: (page) => page.getByText('Додай свій перший ФОП').waitFor(),
  },
  {
    key: 'shops-add',
    ...owner,
    steps: async (page) => {
      await openShops(page)
      await press(page, 'Додати ФОП')
      await page.getByRole('button', { name: 'Далі — підключити ФОП' }).waitFor()
    },
  },
  {
    key: 'shop-editor-new',
    ...owner,
    steps: async (page) => {
      await openShops(page)
      await press(page, 'Додати ФОП')
      await press(page, 'Далі — підключити ФОП')
      // Saves with the name still empty to bring up the message. The last button with this exact
      // name is taken, in case a window beneath has one too.
      await page.getByRole('button', { name: 'Зберегти', exact: true }).last().click()
      await page.getByText("Назва обов'язкова").first().waitFor()
    },
  },
  { key: 'shop-editor', ...owner, steps: (page) => openShops(page, 1) },
  {
    key: 'shop-editor-embedded',
    address: '/?settings=shops#settings',
    account: 'owner@demo.test',
    steps: async (page) => {
      // The space at the end asks for something after the word, such as a shop's name, so a bare
      // button of that word does not match.
      await press(page, /^Редагувати /)
      await page.getByRole('heading', { name: 'Маркетплейси' }).waitFor()
    },
  },
  cards('marketplaces', 'Маркетплейси'),
  cards('sites', 'Свій сайт'),
  cards('carriers', 'Доставка'),
  cards('contacts', 'Чати, дзвінки й SMS'),
  cards('papers', 'Чеки, документи й API'),
  cards('money', 'Рахунки й прийом оплат'),
  cards('social', 'Оголошення й соцмережі'),
  {
    key: 'shop-horoshop',
    ...owner,
    steps: async (page) => {
      await openShops(page, 1)
      // Pressed without first(), so this region must hold exactly one button; Playwright refuses
      // to choose among several.
      await page.getByRole('region', { name: 'Horoshop' }).getByRole('button').click()
      await page.getByLabel('Домен сайту').waitFor()
    },
  },
]

/** The first connection, with another choice than Prom. */
function wizard(key, choice) {
  // With no choice the steps are undefined and the entry shows the wizard as it opens. `exact`
  // counts for texts only: a pattern such as /^Без / still matches by its beginning.
  const steps = choice && ((page) => page.getByRole('main').getByRole('button', { name: choice, exact: true }).click())
  return { key, address: '/#orders', account: 'new@demo.test', steps }
}

/**
 * With an id the editor of that shop opens, and the wait is for its marketplaces heading; without
 * one it is the list, under the shops heading. An id of 0 would count as none.
 */
async function openShops(page, shopId) {
  await send(page, 'open-shops', shopId && { shopId })
  await page
    .getByRole('heading', { name: shopId ? 'Маркетплейси' : 'Магазини' })
    .first()
    .waitFor()
}

/** One group of the editor's cards, all unfolded. */
function cards(key, title) {
  return {
    key: `shop-cards-${key}`,
    ...owner,
    tall: true,
    steps: async (page) => {
      await openShops(page, 1)
      const group = page.getByRole('region', { name: title, exact: true })
      // The locator is looked up again until it finds nothing, so this passes when the last
      // waiting card of the group is gone, or at once if there was none.
      await group.locator('.shop-card-waiting').first().waitFor({ state: 'detached' })
      // Clicks inside the page in one go. The found buttons are a fixed list, so a card that
      // unfolds and loses its class does not disturb the loop.
      await group.evaluate((element) => {
        // Horoshop has a dialog instead.
        for (const button of element.querySelectorAll('.kx-connect.collapsed:not([aria-label="Horoshop"]) button'))
          button.click()
        // Brings the group's title to the top, as unfolding has moved the contents.
        element.querySelector('h3').scrollIntoView()
      })
    },
  }
}
