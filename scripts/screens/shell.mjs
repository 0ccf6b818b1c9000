/*
 * Describes the states of what surrounds the single pages: the command palette, menus, toasts, a
 * crashed screen, special accounts, and signing in and up. Each entry has a key and an address; an
 * account is named where the state belongs to a signed-in user and left out for the pages of
 * signing in and up. Entries without steps are complete as soon as their address is open. The
 * others press and type through Playwright locators, send the app an event with the shared `send`,
 * or change answers and storage and then make the page read them.
 */
import { send } from '../shotSteps.mjs'

export default [
  {
    key: 'palette',
    address: '/#orders',
    account: 'owner@demo.test',
    steps: (page) => page.getByRole('button', { name: 'Пошук і дії' }).click(),
  },
  {
    key: 'palette-search',
    address: '/#orders',
    account: 'owner@demo.test',
    steps: async (page) => {
      await page.getByRole('button', { name: 'Пошук і дії' }).click()
      // The button and the search field carry the same name, so the role tells them apart.
      await page.getByRole('combobox', { name: 'Пошук і дії' }).fill('накладна')
      await page.getByText('Функції з Путівника', { exact: true }).waitFor()
    },
  },
  {
    key: 'drawer',
    address: '/#orders',
    account: 'owner@demo.test',
    steps: async (page) => {
      const menu = page.getByRole('button', { name: 'Меню', exact: true })
      // isVisible answers at once and does not wait. Where the layout shows no such button, the
      // page stays as it is and the entry still succeeds.
      if (await menu.isVisible()) await menu.click()
    },
  },
  {
    key: 'menus',
    address: '/#orders',
    account: 'owner@demo.test',
    steps: async (page) => {
      const shops = page.getByRole('button', { name: /^ФОПи/ })
      // Two layouts are served by one entry: the button of the shops if it is in sight, and the
      // marketplace picker otherwise.
      if (await shops.isVisible()) await shops.click()
      else await page.locator('.market-pick').click()
    },
  },
  {
    key: 'sync-failed',
    address: '/#orders',
    account: 'owner@demo.test',
    steps: async (page) => {
      // One toast has a title and reports success, the other has only a text and reports failure,
      // so both forms are on the screen together.
      await send(page, 'toast', { ok: true, title: 'Збережено', text: 'Зміни вже у списку замовлень.' })
      await send(page, 'toast', { ok: false, text: 'Не вдалося оновити залишки: сервер не відповідає.' })
      await page.route('**/api/sync/all', (route) => route.fulfill({ status: 500, json: {} }))
      // The focus event makes the page sync again without a reload, which keeps the toasts; the
      // route has to be set by then.
      await page.evaluate(() => window.dispatchEvent(new Event('focus')))
      await page.getByText('Помилка синку').waitFor()
    },
  },
  {
    key: 'screen-crash',
    address: '/#orders/all',
    account: 'owner@demo.test',
    steps: async (page) => {
      // The item's name is an object where a text belongs, and showing it brings the screen down.
      // The route is set while another screen is open, before the stock screen asks for its items.
      await page.route('**/api/master-stock?*', (route) =>
        route.fulfill({ json: { items: [{ sku: 'A', name: {} }], total: 1 } }),
      )
      // Only the part after # differs from the current address, so the browser stays in the same
      // document.
      await page.goto('/#stock')
      await page.getByText('Щось пішло не так').waitFor()
    },
  },
  { key: 'demo-account', address: '/#orders', account: 'demo@demo.test' },
  { key: 'blocked', address: '/', account: 'blocked@demo.test' },
  {
    key: 'acting',
    address: '/#orders',
    account: 'owner@demo.test',
    steps: async (page) => {
      await page.evaluate(() => {
        // Keeps the current token as the administrator's one and names the account being viewed.
        // Both are in storage before the reload, because the page takes this mode from there when
        // it starts.
        localStorage.setItem('kordyx_token_admin_backup', localStorage.getItem('kordyx_token'))
        localStorage.setItem('kordyx_impersonation_email', 'owner@demo.test')
      })
      await page.reload()
      // Sends the event straight to the button, without Playwright's checks that it is visible and
      // not covered.
      await page.getByRole('button', { name: /^Перегляд як/ }).dispatchEvent('click')
    },
  },
  { key: 'settings', address: '/#settings', account: 'owner@demo.test' },
  { key: 'stock-mode', address: '/#orders', account: 'mode@demo.test' },
  { key: 'sign-in', address: '/login' },
  {
    key: 'sign-in-refused',
    address: '/login',
    steps: async (page) => {
      await page.getByLabel('Email').fill('owner@demo.test')
      // The address belongs to an account and only the password is wrong, so the alert is about
      // the refused pair.
      await page.getByPlaceholder('Пароль').fill('wrong')
      await page.getByRole('button', { name: 'Увійти' }).click()
      await page.getByRole('alert').waitFor()
    },
  },
  {
    key: 'sign-in-code',
    address: '/login',
    steps: async (page) => {
      await page.getByLabel('Email').fill('twofactor@demo.test')
      // The password has to be right here: the code is asked for only after it is accepted.
      await page.getByPlaceholder('Пароль').fill('kordyx-demo')
      await page.getByRole('button', { name: 'Увійти' }).click()
      await page.getByLabel('Код підтвердження').waitFor()
    },
  },
  {
    key: 'sign-in-forgot',
    address: '/login',
    steps: async (page) => {
      await page.getByRole('button', { name: 'Забув пароль?' }).click()
      await page.getByLabel('Email').fill('owner@demo.test')
      await page.getByRole('button', { name: 'Надіслати лист' }).click()
      await page.getByText('посилання для скидання').waitFor()
    },
  },
  { key: 'new-password', address: '/reset-password?token=shown' },
  {
    key: 'server-silent',
    address: '/login',
    steps: async (page) => {
      await page.route('**/api/auth/me', (route) => route.fulfill({ status: 502, body: '' }))
      // Any token will do: it makes the page ask who is signed in, and that request gets 502. With
      // no token there might be no question to fail, and the sign-in form would stay.
      await page.evaluate(() => localStorage.setItem('kordyx_token', 'shown'))
      await page.reload()
      await page.getByText('Сервер не відповідає').waitFor()
    },
  },
  { key: 'sign-up', address: '/?auth=clerk&mode=register', whole: true },
  {
    key: 'sign-up-account',
    address: '/?auth=clerk&mode=register',
    whole: true,
    steps: async (page) => {
      await page.getByLabel('Імʼя та прізвище').fill('Олена Ковальчук')
      await page.getByLabel('Телефон').fill('+380 67 123 45 68')
      // One of the choices has to be picked before going on; taking the first keeps the steps free
      // of its wording.
      await page.getByRole('radio').first().check()
      await page.getByRole('button', { name: 'Далі' }).click()
    },
  },
  {
    key: 'sign-up-sent',
    address: '/?auth=clerk&mode=register',
    steps: async (page) => {
      // Answers the sign-up in place, so no account is created and the same address can be used on
      // each run.
      await page.route('**/api/auth/signup', (route) => route.fulfill({ json: {} }))
      await page.getByLabel('Імʼя та прізвище').fill('Олена Ковальчук')
      await page.getByLabel('Телефон').fill('+380 67 123 45 68')
      await page.getByRole('radio').first().check()
      await page.getByRole('button', { name: 'Далі' }).click()
      await page.getByLabel('Email').fill('olena.kovalchuk@demo.test')
      // The pattern matches a placeholder that begins with this word, whatever follows it.
      await page.getByPlaceholder(/^Пароль/).fill('kordyx-demo')
      await page.getByRole('button', { name: 'Створити акаунт' }).click()
      await page.getByText('Лист підтвердження на дорозі').waitFor()
    },
  },
]
