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
  { key: 'connect-shop', address: '/#orders', account: 'new@demo.test' },
  {
    key: 'first-sync',
    address: '/#orders',
    account: 'demo@demo.test',
    steps: (page) => send(page, 'first-sync', { mkt: 'prom', label: 'Prom' }),
  },
  {
    key: 'bank-accounts',
    address: '/#orders/all',
    account: 'owner@demo.test',
    steps: (page) => send(page, 'open-accounts'),
  },
  { key: 'shops', address: '/#orders', account: 'owner@demo.test', steps: (page) => openShops(page) },
  { key: 'shop-editor', address: '/#orders', account: 'owner@demo.test', steps: (page) => openShops(page, 1) },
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
    key: 'pick-list',
    address: '/#orders/all',
    account: 'owner@demo.test',
    steps: async (page) => {
      await page.locator('.ord-no').first().waitFor()
      const all = page.locator('thead').getByRole('checkbox').first()
      if (!(await all.isVisible())) return // a phone chooses orders in another way
      await all.check()
      await page.getByRole('button', { name: 'Список для комірника' }).click()
    },
  },
  { key: 'pick-page', address: '/kit.html', account: 'owner@demo.test', whole: true, steps: openPickPage },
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

/** The storekeeper's page, with a parcel that is packed and an order that was canceled meanwhile. */
async function openPickPage(page) {
  const address = await page.evaluate(async () => {
    const headers = {
      Authorization: `Bearer ${localStorage.getItem('kordyx_token')}`,
      'Content-Type': 'application/json',
    }
    const ask = async (url, method = 'GET', body) =>
      (await fetch(url, { method, headers, body: body && JSON.stringify(body) })).json()
    const { items } = await ask('/api/orders/list?marketplace=prom&days=30&page_size=60&packed=no&status=processing')
    const orders = items.slice(0, 4)
    const { url } = await ask('/api/pick-links', 'POST', { orders })
    await ask(`/api/orders/${orders[0].id}/crm-note`, 'PATCH', { note: 'Покласти листівку' })
    await ask(`/api/orders/${orders[2].id}/status`, 'PATCH', { status: 'canceled', reason: 'duplicate' })
    await ask(`/api/orders/${orders[3].id}/pack`, 'POST')
    return new URL(url).pathname
  })
  await page.goto(address)
  await page.locator('.order').first().waitFor()
}

/** One of the workspace's own events, once there is somebody to hear it. */
async function send(page, name, detail) {
  await page.locator('.ord-no').first().waitFor()
  await page.waitForLoadState('networkidle')
  await page.evaluate(([name, detail]) => dispatchEvent(new CustomEvent(`kordyx:${name}`, { detail })), [name, detail])
}

async function openOrder(page) {
  await page.locator('.ord-no').first().click()
  await page.getByRole('region', { name: 'Наступний крок' }).waitFor()
}

async function openShops(page, shopId) {
  await send(page, 'open-shops', shopId && { shopId })
  await page
    .getByRole('heading', { name: shopId ? 'Маркетплейси' : 'Магазини' })
    .first()
    .waitFor()
}
