/**
 * Lists further states of the phone layout, written as a tab of the dock followed by presses. A
 * press is a button's name, a pattern or a function of the page, and screen runs them strictly in
 * order. Functions that set a route can therefore stand among the presses, but must come before
 * the press whose request they answer.
 */
const press = (page, name) => page.getByRole('button', { name }).last().click()
const tab = (page, name) => page.locator('.ph-dock').getByRole('button', { name }).click()
/**
 * Without hasText the filter is undefined and has no effect, so the first element under the
 * selector is clicked.
 */
const first = (page, selector, hasText) => page.locator(selector, { hasText }).first().click()

/** The presses that lead from a tab to what is to be seen: a button's name, or a function of the page. */
const screen = (key, start, ...presses) => ({
  key: `phone-${key}`,
  address: '/?native=1',
  account: 'owner@demo.test',
  async steps(page) {
    await tab(page, start)
    // A pattern is an object to typeof, so it goes to press along with plain names; only functions
    // are called with the page.
    for (const next of presses) await (typeof next === 'function' ? next(page) : press(page, next))
  },
})
/** Until the card is there, a row's «Без ТТН» would take the press on the card's «Виписати ТТН». */
async function openCard(page, hasText) {
  await first(page, '.pw-order', hasText)
  await page.locator('.pw-order-card').waitFor()
}
/** Not «Без ТТН» of the row below, while the card still reads its order. */
const WRITE_WAYBILL = /(Виписати|\+) ТТН$/
/**
 * The text picks the first row still without a waybill, which the entries that write one need.
 */
const waitingOrder = (page) => openCard(page, 'Без ТТН')
/**
 * Sets a route only, so it has to be listed before the press that writes the waybill. The 400
 * carries a detail text, and the entry "waybill" goes on from this refusal to writing by hand.
 */
const refuseWaybill = (page) =>
  page.route(/np-auto|accept-and-ttn/, (route) =>
    route.fulfill({ status: 400, json: { detail: 'Адресу не впізнано' } }),
  )
/**
 * A null thread means that no chat belongs to the order; the route must be set before the chat
 * button is pressed.
 */
const hasNoThread = (page) =>
  page.route('/api/chats/find-by-order/**', (route) => route.fulfill({ json: { thread_id: null } }))
/** The card of the first order that fits. */
const orderWith = (query) => async (page) => {
  // The pattern demands a question mark, so the address already has a query and the addition can
  // begin with "&": "list?page=1" becomes "list?page=1&returns=active". The server then does the
  // choosing.
  await page.route(/orders\/list\?/, (route) => route.continue({ url: `${route.request().url()}&${query}` }))
  // The list was read before the route existed, so it has to be read again. No tab is pressed
  // after the reload.
  await page.reload()
  // No text is passed, as the narrowed list holds only fitting orders and its first row will do.
  await openCard(page)
}
const addGoods = async (page) => {
  await page.getByPlaceholder('Назва або артикул товару').click()
  // The options are looked for after the click on the field, and the first one is taken before the
  // goods are added.
  await first(page, '.pw-options button')
  await press(page, 'Додати')
}
/**
 * The delay keeps the button down for 700 milliseconds, which makes the click a long press. The
 * entries that choose several orders begin with it.
 */
const hold = (page) => page.locator('.pw-order').first().click({ delay: 700 })

export default [
  screen('rows', 'Замовлення', hold),
  screen('card', 'Замовлення', waitingOrder),
  screen('card-refused', 'Замовлення', refuseWaybill, waitingOrder, WRITE_WAYBILL),
  screen('card-more', 'Замовлення', waitingOrder, /^Ще$/),
  screen('card-sent', 'Замовлення', orderWith('delivery_status=arrived')),
  screen('card-returning', 'Замовлення', orderWith('returns=active')),
  screen('card-refused-parcel', 'Замовлення', orderWith('delivery_status=refused')),
  screen('label', 'Замовлення', orderWith('delivery_status=arrived'), 'Друк ТТН'),
  screen('start-chat', 'Замовлення', hasNoThread, waitingOrder, /^Чат$/),
  screen('status', 'Замовлення', waitingOrder, /^Ще$/, 'Змінити статус'),
  screen('waybill', 'Замовлення', refuseWaybill, waitingOrder, WRITE_WAYBILL, 'Виписати вручну'),
  screen('filters', 'Замовлення', 'Фільтри'),
  screen('pick-list', 'Замовлення', hold, /Усі за фільтром/, 'Комірнику'),
  screen('pick-goods', 'Замовлення', hold, /Усі за фільтром/, 'Комірнику', (page) =>
    page.getByText('По товарах').click(),
  ),
  screen('goods', 'Склад'),
  screen('listings', 'Склад', (page) => first(page, '.pw-goods > button')),
  screen('batches', 'Склад', /^Додати: /, '+ Нова'),
  screen('incoming', 'Склад', 'Товар у дорозі'),
  screen('scanner', 'Склад', 'Сканер приймання'),
  screen('catalogue', 'Меню', 'Каталог і продаж'),
  screen('sale', 'Меню', 'Каталог і продаж', 'З доставкою'),
  screen('quick-sale', 'Меню', 'Каталог і продаж', 'Швидкий продаж', addGoods),
  screen('add-incoming', 'Склад', 'Товар у дорозі', '+ Додати'),
  screen('new-task', 'Меню', 'Задачі', /Нова задача/),
  screen('new-product', 'Меню', 'Каталог і продаж', 'Новий товар'),
  screen('new-sizes', 'Меню', 'Каталог і продаж', 'Новий товар', (page) =>
    page.getByLabel('Товар з розмірами').check(),
  ),
  screen('threads', 'Чати'),
  screen('thread', 'Чати', (page) => first(page, '.pw-thread')),
  screen('thread-telegram', 'Чати', 'Telegram', (page) => first(page, '.pw-thread'), 'Шаблони повідомлень'),
  screen('thread-instagram', 'Чати', 'Instagram', (page) => first(page, '.pw-thread')),
  screen('support', 'Меню', 'Підтримка'),
  screen('task-list', 'Меню', 'Задачі'),
  screen('task', 'Меню', 'Задачі', (page) => first(page, '.pw-task > button', '☑')),
  screen('buyers', 'Меню', 'Покупці'),
  screen('buyer', 'Меню', 'Покупці', /замовл\./),
]
