import { openOrder } from '../shotSteps.mjs'

export default [
  { key: 'orders', address: '/#orders', account: 'owner@demo.test' },
  { key: 'order-card', address: '/#orders/all', account: 'owner@demo.test', steps: openOrder },
  { key: 'order-card-packer', address: '/#orders/all', account: 'packer@demo.test', steps: openOrder },
  {
    key: 'order-status',
    address: '/#orders/rozetka',
    account: 'owner@demo.test',
    steps: async (page) => {
      await openOrder(page)
      await page
        .getByRole('button', { name: /^(Прийняти|Змінити статус)/ })
        .first()
        .click()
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
