/**
 * Screens that `npm run shots` knows: one line each, grouped by subsystem.
 * key, address, account (its e-mail; none = signed out), and optionally `steps` that open what is to be seen and
 * `whole` for the whole page instead of the window.
 */
export const SCREENS = [
  // kit
  { key: 'kit', address: '/kit.html', whole: true },
  { key: 'kit-modal', address: '/kit.html?only=overlays', steps: (page) => page.getByText('Картка').click() },
  {
    key: 'kit-menu',
    address: '/kit.html?only=buttons',
    steps: (page) => page.getByTitle('Ще', { exact: true }).first().click(),
  },
  { key: 'kit-choices', address: '/kit.html?only=choices', whole: true },
  { key: 'kit-dates', address: '/kit.html?only=dates', whole: true },
  { key: 'kit-brands', address: '/kit.html?only=brands', whole: true },
  {
    key: 'kit-period',
    address: '/kit.html?only=dates',
    steps: (page) => page.getByTitle('Свій діапазон дат').last().click(),
  },
  {
    key: 'kit-labels',
    address: '/kit.html?only=brands',
    steps: (page) => page.getByRole('button', { name: 'Друк штрих-коду' }).click(),
  },
  { key: 'kit-service', address: '/kit.html?only=service', whole: true },
  // workspace
  { key: 'not-built', address: '/#tasks', account: 'owner@demo.test' },
  {
    key: 'palette',
    address: '/#orders',
    account: 'owner@demo.test',
    steps: (page) => page.getByRole('button', { name: 'Пошук і дії' }).click(),
  },
  {
    key: 'drawer',
    address: '/#orders',
    account: 'owner@demo.test',
    steps: async (page) => {
      const menu = page.getByRole('button', { name: 'Меню', exact: true })
      if (await menu.isVisible()) await menu.click()
    },
  },
  { key: 'settings', address: '/#settings', account: 'owner@demo.test' },
  { key: 'stock-mode', address: '/#orders', account: 'mode@demo.test' },
  // shell
  { key: 'sign-in', address: '/login' },
  {
    key: 'sign-in-refused',
    address: '/login',
    steps: async (page) => {
      await page.getByLabel('Email').fill('owner@demo.test')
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
      await page.getByPlaceholder('Пароль').fill('kordyx-demo')
      await page.getByRole('button', { name: 'Увійти' }).click()
      await page.getByLabel('Код підтвердження').waitFor()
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
      await page.getByRole('radio').first().check()
      await page.getByRole('button', { name: 'Далі' }).click()
    },
  },
  // shops
  { key: 'shops', address: '/#orders', account: 'owner@demo.test', steps: (page) => openShops(page) },
  { key: 'shop-editor', address: '/#orders', account: 'owner@demo.test', steps: (page) => openShops(page, 1) },
  { key: 'settings', address: '/#settings', account: 'owner@demo.test' },
  // orders
  { key: 'orders', address: '/#orders', account: 'owner@demo.test' },
  { key: 'order-card', address: '/#orders/all', account: 'owner@demo.test', steps: openOrder },
  { key: 'order-card-packer', address: '/#orders/all', account: 'packer@demo.test', steps: openOrder },
  {
    key: 'order-status',
    address: '/#orders/rozetka',
    account: 'owner@demo.test',
    steps: async (page) => {
      await openOrder(page)
      await page.getByRole('button', { name: /^(Прийняти|Змінити статус)/ }).click()
    },
  },
  {
    key: 'order-card-layout',
    address: '/#orders/all',
    account: 'owner@demo.test',
    steps: async (page) => {
      await openOrder(page)
      await page.getByRole('button', { name: 'Ще дії' }).click()
      await page.getByText('Налаштувати картку').click()
    },
  },
  {
    key: 'order-own-statuses',
    address: '/#orders/all',
    account: 'owner@demo.test',
    steps: async (page) => {
      await openOrder(page)
      await page.getByTitle('Налаштувати статуси').click()
    },
  },
  {
    key: 'orders-board',
    address: '/#orders/prom',
    account: 'owner@demo.test',
    steps: (page) =>
      page.evaluate(() => window.dispatchEvent(new CustomEvent('kordyx:set-orders-view', { detail: 'kanban' }))),
  },
  {
    key: 'orders-bulk',
    address: '/#orders/all',
    account: 'owner@demo.test',
    steps: async (page) => {
      // A phone has no boxes: the bar is there only when the window has become narrow.
      const box = page.locator('thead').getByRole('checkbox').first()
      if ((await box.count()) > 0) await box.check()
    },
  },
]

async function openOrder(page) {
  await page.locator('.ord-no').first().click()
  await page.getByRole('region', { name: 'Наступний крок' }).waitFor()
}

async function openShops(page, shopId) {
  await page.locator('.ord-no').first().waitFor()
  await page.evaluate(
    (id) => window.dispatchEvent(new CustomEvent('kordyx:open-shops', { detail: id && { shopId: id } })),
    shopId,
  )
  await page
    .getByRole('heading', { name: shopId ? 'Маркетплейси' : 'Магазини' })
    .first()
    .waitFor()
}
