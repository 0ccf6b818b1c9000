/**
 * Lists the pictures of the automations page and of the settings for alerts and stock routines.
 * The address comes last and has a default, since most entries are of the automations page.
 * Entries either click through to a tab or a rule's settings, or first put a made-up answer in
 * place of the service's and load the page again. The sample rules and chats below are such
 * answers.
 */
const owner = (key, steps, address = '/#automations') => ({ key, address, account: 'owner@demo.test', steps })
const choose = (page, text) => page.getByText(text, { exact: true }).last().click()
/**
 * Many rows have a button of this name, so the row is found first by its own name.
 */
const tune = (page, name) => page.getByRole('listitem', { name }).getByRole('button', { name: 'Налаштувати' }).click()

/** Opens the page anew with this answer in place of the service's. */
async function answered(page, address, answer) {
  // The page has already asked once by now; only the reload makes it ask again and meet this
  // route.
  await page.route(address, (route) => route.fulfill(answer))
  await page.reload()
}
async function openExample(page, name) {
  await choose(page, 'Мої правила')
  await page.getByRole('button', { name }).click()
  // This text is the sign that the editor has opened and checked the rule against orders.
  await page.getByText('підходить').first().waitFor()
}

/**
 * The two rules differ on purpose in what a row can show: the first is on and acts at once, the
 * second is off and waits 48 hours, the two days of its name. `#{номер}` reaches the page as it
 * stands, for these are plain strings and not templates.
 */
const RULES = [
  {
    id: 1,
    name: 'Велика відмова — передзвонити',
    event: 'refused',
    enabled: true,
    fired_7d: 3,
    delay: 'now',
    conditions: { min_sum: 1000, marketplaces: ['prom', 'rozetka'] },
    actions: [{ type: 'task', title: 'Передзвонити покупцю: відмова #{номер}' }],
  },
  {
    id: 2,
    name: 'Завис без ТТН 2 дні',
    event: 'confirmed',
    enabled: false,
    delay: 'custom',
    delay_hours: 48,
    still: true,
    work_hours: true,
    conditions: { no_ttn: true },
    actions: [{ type: 'task', title: 'Відправити #{номер}' }, { type: 'telegram' }],
  },
]
/**
 * `chats` has to agree with the number of ids in the comma-separated string, here two.
 */
const TWO_CHATS = { telegram_chat_id: '512345678,512345679', chats: 2, push_devices: 1 }

export default [
  owner('automations', (page) => tune(page, 'Нагадувати забрати посилку')),
  owner('automations-failed', (page) => answered(page, '**/api/automations/standard', { status: 400, json: {} })),
  owner('automation-prepayment', (page) => tune(page, 'Брати передоплату з накладеного платежу по QR')),
  owner('automation-accept', (page) => tune(page, 'Самі приймати нові замовлення')),
  owner('automation-waybill', (page) => tune(page, 'Самі створювати ТТН')),
  owner('automation-examples', (page) => choose(page, 'Мої правила')),
  owner('automation-rules', async (page) => {
    // The `$` keeps the route to the list of rules; `/api/automations/standard` and
    // `/api/automations/runs` still reach the service.
    await answered(page, /\/api\/automations$/, { json: { rules: RULES } })
    await choose(page, 'Мої правила')
  }),
  owner('automation-editor', (page) => openExample(page, /рахунок на 30%/)),
  owner('automation-editor-waybill', (page) => openExample(page, /створити ТТН і написати/)),
  owner('automation-log', (page) => choose(page, 'Журнал')),
  owner('automation-log-empty', async (page) => {
    // No reload is needed, as the route stands before the log is opened.
    await page.route('**/api/automations/runs?*', (route) => route.fulfill({ json: { runs: [] } }))
    await choose(page, 'Журнал')
  }),
  owner('alerts', (page) => page.getByText('Тестове повідомлення').first().waitFor(), '/?settings=notify'),
  owner(
    'alerts-connected',
    async (page) => {
      await page.route('**/api/me/telegram', (route) => route.fulfill({ json: TWO_CHATS }))
      // Goes to the full address instead of reloading, so the settings open whatever the address
      // bar holds by now.
      await page.goto('/?settings=notify')
      await page.getByRole('button', { name: 'Додати ще чат' }).click()
    },
    '/?settings=notify',
  ),
  owner('shop-routines', (page) => page.getByRole('switch').first().waitFor(), '/?settings=stock_automation'),
]
