/*
 * Lists the states of the orders page: its table and board, the filters, an order's card with its
 * dialogs, bulk actions and the storekeeper's page. Most entries first wait for an order number or
 * open an order through a shared helper, and then press what leads to the state. Where phone and
 * table differ, the steps look at which button is visible. chooseAll and openPickPage stand below
 * the list; being function declarations they are hoisted, so the list can use them.
 */
import { openOrder, openOrderThat, reloadWithout, send } from '../shotSteps.mjs'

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
      // The name depends on the order's state. The pattern takes "Прийняти або скасувати",
      // "Прийняти / скасувати" or "Змінити статус", and its anchors keep out longer names.
      await page
        .getByRole('button', { name: /^(Прийняти (або|\/) скасувати|Змінити статус)$/ })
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
      // When chooseAll returns false nothing is ticked, so the steps end at the plain list instead
      // of waiting for a button that depends on a choice.
      if (!(await chooseAll(page))) return
      await page.getByRole('button', { name: 'Список для комірника' }).click()
    },
  },
  { key: 'pick-page', address: '/kit.html', account: 'owner@demo.test', whole: true, steps: openPickPage },
  {
    key: 'orders-board',
    address: '/#orders/prom',
    account: 'owner@demo.test',
    // The event is sent from inside the page, and evaluate returns once its listeners have run,
    // without waiting for the board to be drawn.
    steps: (page) =>
      page.evaluate(() => window.dispatchEvent(new CustomEvent('kordyx:set-orders-view', { detail: 'kanban' }))),
  },
  {
    key: 'orders-bulk',
    address: '/#orders/all',
    account: 'owner@demo.test',
    steps: chooseAll,
  },
  {
    key: 'order-return',
    address: '/#orders/all',
    account: 'owner@demo.test',
    steps: async (page) => {
      // The query narrows the orders and the function tests what it does not express: goods taken
      // off the stock, no return begun and a parcel delivered. The optional chaining lets orders
      // without a delivery status fail the test instead of throwing.
      await openOrderThat(
        page,
        'status=completed&marketplace=prom',
        (row) => row.stock_deducted && !row.customer_return_state && row.delivery_status?.category === 'delivered',
      )
      await page.getByRole('button', { name: 'Покупець повертає товар' }).click()
      await page.getByRole('dialog', { name: 'Покупець повертає товар' }).waitFor()
    },
  },
  {
    key: 'order-card-done',
    address: '/#orders/all',
    account: 'owner@demo.test',
    // Both the receipt and the waybill must be present; an order with just one of them does not
    // fit.
    steps: (page) => openOrderThat(page, 'marketplace=prom&status=completed', (row) => row.fiscal && row.ttn),
  },
  {
    key: 'order-fop-rules',
    address: '/#orders/all',
    account: 'owner@demo.test',
    steps: async (page) => {
      // A canceled order or one with a receipt is passed over, and the query already leaves out
      // those with a waybill.
      await openOrderThat(page, 'marketplace=prom&ttn=no', (row) => !row.is_canceled && !row.fiscal)
      await page.getByRole('button', { name: 'Правила вибору ФОПа' }).click()
      await page.getByRole('dialog', { name: 'Правила вибору ФОПа' }).waitFor()
    },
  },
  {
    key: 'order-actions',
    address: '/#orders/all',
    account: 'owner@demo.test',
    steps: async (page) => {
      await openOrder(page)
      await page.getByRole('button', { name: 'Ще дії' }).click()
    },
  },
  {
    key: 'orders-bulk-status',
    address: '/#orders/prom',
    account: 'owner@demo.test',
    steps: async (page) => {
      if (!(await chooseAll(page))) return
      // The search is confined to the bar of bulk actions, because a button in an order's card can
      // have the same name.
      await page
        .getByRole('region', { name: 'Дії з обраними замовленнями' })
        .getByRole('button', { name: 'Змінити статус' })
        .click()
    },
  },
  {
    key: 'orders-view',
    address: '/#orders/all',
    account: 'owner@demo.test',
    steps: async (page) => {
      // The wait has to come first, since the isVisible below does not wait and would answer false
      // on a page still loading.
      await page.locator('.ord-no').first().waitFor()
      const save = page.getByRole('button', { name: 'Зберегти поточні фільтри як вид' })
      // The filter is chosen before the look at the save button, so that there is something to
      // save. If the button is not visible then, the entry stays at the filtered list.
      await page.getByRole('button', { name: 'Скасовані' }).first().click()
      if (await save.isVisible()) await save.click()
    },
  },
  {
    key: 'orders-columns',
    address: '/#orders/all',
    account: 'owner@demo.test',
    steps: async (page) => {
      await page.locator('.ord-no').first().waitFor()
      const columns = page.getByRole('button', { name: 'Колонки таблиці' })
      // Without a visible button for columns the steps end at the table as it is.
      if (await columns.isVisible()) await columns.click()
    },
  },
  {
    key: 'orders-filters',
    address: '/#orders/all',
    account: 'owner@demo.test',
    steps: async (page) => {
      await page.locator('.ord-no').first().waitFor()
      // A phone has a sheet for them, the table a second head.
      const sheet = page.getByRole('button', { name: 'Фільтри', exact: true })
      // The sheet wins when its button is visible. Its name is matched exactly, because otherwise
      // "Фільтри" would also find "Фільтри в колонках".
      await ((await sheet.isVisible()) ? sheet : page.getByRole('button', { name: 'Фільтри в колонках' })).click()
    },
  },
  {
    key: 'orders-more',
    address: '/#orders/all',
    account: 'owner@demo.test',
    steps: async (page) => {
      await page.locator('.ord-no').first().waitFor()
      const sheet = page.getByRole('button', { name: 'Дії', exact: true })
      // The search stays inside the page element, and the exact name keeps out longer ones such as
      // "Ще дії".
      const menu = page.locator('[data-page]').getByRole('button', { name: 'Ще', exact: true })
      await ((await sheet.isVisible()) ? sheet : menu).click()
    },
  },
  {
    key: 'orders-none',
    address: '/#orders/all',
    account: 'owner@demo.test',
    steps: async (page) => {
      // An order must be seen before the search, or the wait for its removal would succeed on a
      // list that had not loaded yet.
      await page.locator('.ord-no').first().waitFor()
      await page.getByRole('searchbox').first().fill('немає такого')
      await page.locator('.ord-no').first().waitFor({ state: 'detached' })
    },
  },
  {
    key: 'order-link-item',
    address: '/#orders/all',
    account: 'owner@demo.test',
    steps: async (page) => {
      // Epicentr knows it by an article that the stock does not have.
      await openOrderThat(page, 'marketplace=epicentr', (row) => row.first_item_name?.startsWith('Контейнери'))
      // The dot stands for the apostrophe, so the name matches whichever character is used for it.
      await page
        .getByRole('button', { name: /^Прив.язати$/ })
        .first()
        .click()
      // More than one dialog may be open by now, and the last in the document is awaited.
      await page.getByRole('dialog').last().waitFor()
    },
  },
  {
    key: 'pick-links',
    address: '/#orders/all',
    account: 'owner@demo.test',
    steps: (page) => send(page, 'open-pick-links'),
  },
  {
    key: 'orders-failed',
    address: '/#orders/all',
    account: 'owner@demo.test',
    steps: (page) => reloadWithout(page, '**/api/orders/list?*'),
  },
]

/** Ticks the page's orders; false on a phone, which chooses them in another way. */
async function chooseAll(page) {
  await page.locator('.ord-no').first().waitFor()
  const all = page.locator('thead').getByRole('checkbox').first()
  // A hidden checkbox gives false, and callers that go on to a bulk action must stop then.
  if (!(await all.isVisible())) return false
  // Unlike a click, check leaves a box that is already ticked as it is.
  await all.check()
  return true
}

/** The storekeeper's page, with a parcel that is packed and an order that was canceled meanwhile. */
async function openPickPage(page) {
  // The requests run inside the browser because the token lies in its localStorage. What comes
  // back must be serialisable, so just the path is returned.
  const address = await page.evaluate(async () => {
    const headers = {
      Authorization: `Bearer ${localStorage.getItem('kordyx_token')}`,
      'Content-Type': 'application/json',
    }
    // With no body given, the option stays undefined, as fetch demands for a GET.
    const ask = async (url, method = 'GET', body) =>
      (await fetch(url, { method, headers, body: body && JSON.stringify(body) })).json()
    const { items } = await ask('/api/orders/list?marketplace=prom&days=30&page_size=60&packed=no&status=processing')
    // At least four orders are needed: with three, orders[3] is undefined and reading its id
    // throws.
    const orders = items.slice(0, 4)
    // The link is made while the four orders are still unpacked and in processing; the changes
    // come after it. Then the first has a note, the second stays as it was, the third is canceled
    // and the fourth is packed.
    const { url } = await ask('/api/pick-links', 'POST', { orders })
    await ask(`/api/orders/${orders[0].id}/crm-note`, 'PATCH', { note: 'Покласти листівку' })
    await ask(`/api/orders/${orders[2].id}/status`, 'PATCH', { status: 'canceled', reason: 'duplicate' })
    await ask(`/api/orders/${orders[3].id}/pack`, 'POST')
    // Leaving out the host lets the visit go to the server under the page's base address, whatever
    // host the link names.
    return new URL(url).pathname
  })
  await page.goto(address)
  await page.locator('.order').first().waitFor()
}
