/*
 * Lists the pictures of chats, calls, live alerts and the shop's contact cards. Most helpers here
 * take their arguments first and return a function of the page, so that `steps` can run them in a
 * row. Failures and empty lists come from replaced answers followed by a reload or a click, while
 * incoming calls are played by a post to `/outside`. The browser-call entries need a strict order:
 * the page registers as a handset, then the call rings, then it is answered.
 */
import { send } from '../shotSteps.mjs'

const account = 'owner@demo.test'
const chats = (key, steps, address = '/#chats') => ({ key, address, account, steps })
const calls = (key, steps) => ({ key, address: '/#calls', account, steps })

/**
 * Returns a step and does nothing by itself; a direct use needs a second call, as in
 * `press('button', 'Відповісти')(page)`.
 */
const press = (role, name) => (page) => page.getByRole(role, { name }).first().click()
const choose = (text) => (page) => page.getByText(text).first().click()
const steps =
  (...all) =>
  async (page) => {
    // One at a time, since each step relies on what the one before has left on the screen.
    for (const step of all) await step(page)
  }
const thread = (name) => press('button', name)
const answer = (address, reply) => (page) => page.route(address, (route) => route.fulfill(reply))
/**
 * The reply carries a `detail` text along with the status, unlike an empty body.
 */
const refuse = (address) => answer(address, { status: 400, json: { detail: 'Сервер тимчасово не відповідає' } })
const reload = (page) => page.reload()
/** What others do to the owner's account. */
const play = (form, values) => (page) =>
  page.request.post(`/outside/${form}`, { form: { account: '1', ...values }, maxRedirects: 0 })

/**
 * These are the full names of the cards, matched exactly by `openCards`; a card renamed on the
 * page has to be renamed here. The first name in each list is the one scrolled to.
 */
const CONNECTED = ['Telegram', 'Viber (номер) · E-chat', 'WhatsApp · E-chat', 'SMS · TurboSMS']
const TELEPHONY = ['Binotel', 'Viber-телефонія · E-chat', 'Stream Telecom']
const UNCONNECTED = ['Telegram', 'TikTok · E-chat', 'Binotel', 'Viber-телефонія · E-chat', 'SMS · TurboSMS або SMS-fly']

/**
 * The functions below can be used here because declarations are hoisted. The constants are not, so
 * the lists of cards and the helpers must stay above.
 */
export default [
  chats('chats'),
  chats('chats-none', steps(answer('**/api/chats?*', { json: { items: [] } }), reload)),
  chats('chats-failed', steps(refuse('**/api/chats?*'), reload)),
  chats('chats-triaged', press('button', 'AI-пріоритети')),
  chats('chat-thread', thread(/Ірина Мельник/)),
  chats('chat-failed', steps(refuse(/\/api\/chats\/\d+$/), thread(/Ірина Мельник/))),
  chats('chat-templates', steps(thread(/Ірина Мельник/), press('button', 'Шаблони'))),
  chats('chat-tags', steps(thread(/Людмила Остапчук/), press('button', 'Позначка'))),
  chats('chat-edit', steps(thread(/Ірина Мельник/), press('button', 'Змінити'))),
  chats('chat-refused', steps(thread(/Ірина Мельник/), typeRefused, press('button', /^Надіслати$/))),
  chats('chat-window-closed', thread(/olena\.honchar/)),
  chats('chat-instagram', thread(/sofia\.moroz/), '/?lang=en#chats'),
  chats('chat-first-message', beginChat),
  chats('chat-comments', choose(/^Коментарі Instagram/)),
  chats(
    'chat-comment-reply',
    steps(choose(/^Коментарі Instagram/), press('button', 'Відповісти в Direct'), press('button', 'Видалити')),
  ),
  calls('calls'),
  { key: 'calls-none', address: '/#calls', account: 'demo@demo.test' },
  calls('calls-failed', steps(refuse('**/api/binotel/history*'), reload)),
  calls('calls-talk', press('button', 'Розмова')),
  calls('calls-analytics', openAnalytics),
  calls('dial-pad', press('button', 'Набрати номер')),
  calls('live-call', steps(play('ring', { line: 'binotel:1' }), waitForCall)),
  { key: 'live-alerts', address: '/#orders', account, steps: hearNews },
  { key: 'contact-cards', address: '/#orders', account, steps: openCards(1, CONNECTED) },
  { key: 'phone-cards', address: '/#orders', account, steps: openCards(1, TELEPHONY) },
  { key: 'contact-cards-new', address: '/#orders', account, steps: openCards(2, UNCONNECTED) },
  calls('browser-call', steps(joinBrowserLine, play('ring', { line: 'echat:1' }), waitForRing)),
  calls('browser-talk', steps(joinBrowserLine, play('ring', { line: 'echat:1' }), takeCall)),
]

/**
 * Only types the text; the entry presses the send button after it. The text starts with `refused`,
 * and the entry is of a message that is turned down.
 */
function typeRefused(page) {
  return page.getByRole('textbox', { name: 'Відповідь' }).fill('refused: сьогодні відправимо')
}
function openAnalytics(page) {
  return page.getByRole('group', { name: 'Вигляд' }).getByText('Аналітика').first().click()
}
function waitForCall(page) {
  return page.getByRole('complementary', { name: 'Дзвінок на лінії' }).waitFor()
}

/** With an order from a past page: nobody has written about it yet. */
async function beginChat(page) {
  // Runs in the browser, where the token of the signed-in owner is at hand. It needs at least
  // three pages of orders: with an empty third page there is no first item and the step fails.
  await page.evaluate(async () => {
    const headers = { authorization: `Bearer ${localStorage.getItem('kordyx_token')}` }
    const answer = await fetch('/api/orders/list?marketplace=prom&period=all&page=3', { headers })
    localStorage.setItem('draft_chat_for_order', (await answer.json()).items[0].id)
  })
  // The order's id was written behind the app's back, so the app has to start again to find it.
  await page.reload()
  await page.getByRole('textbox', { name: 'Перше повідомлення' }).waitFor()
}

/** Opens these cards of the shop's editor, and scrolls to the first. */
function openCards(shopId, names) {
  return async (page) => {
    await send(page, 'open-shops', { shopId })
    // Nothing is looked up yet: a locator searches only when it is used, so the cards may still be
    // loading.
    const cards = names.map((name) => page.getByRole('region', { name, exact: true }))
    // The button's name depends on the state of the card, so any of the three will do.
    for (const card of cards) await card.getByRole('button', { name: /^(Змінити|Підключити|Заповнити)$/ }).click()
    // Brings the card to the top of the window even when it is in view already, which
    // `scrollIntoViewIfNeeded` would not do.
    await cards[0].evaluate((card) => card.scrollIntoView())
  }
}

/** The page becomes a handset, and another one the buyer's telephone. */
async function joinBrowserLine(page) {
  // Starts to listen before the reload that opens the socket, so the reply can't slip by. The
  // promise settles at the first frame that begins with the SIP status 200, and further ones
  // change nothing.
  const registered = new Promise((done) => {
    page.on('websocket', (socket) =>
      socket.on('framereceived', ({ payload }) => String(payload).startsWith('SIP/2.0 200') && done()),
    )
  })
  // Sets up the line through the service, then its softphone, and last the browser's own flag.
  // Each post is awaited, so the softphone is created after its line.
  await page.evaluate(async () => {
    const headers = {
      authorization: `Bearer ${localStorage.getItem('kordyx_token')}`,
      'content-type': 'application/json',
    }
    const post = (address, body) => fetch(address, { method: 'POST', headers, body: JSON.stringify(body) })
    await post('/api/echat-voip/shops/1', { api_key: 'echat-key-0123456789', number: '380441112233' })
    await post('/api/echat-voip/softphone', { create: true })
    localStorage.setItem('kx_softphone_on', '1')
  })
  // There is no microphone here.
  await page.addInitScript(() => {
    // Runs at the start of every later load, before the app's own scripts, so it must be added
    // ahead of the reload below. With nothing connected to it, the audio destination gives a
    // stream of silence.
    navigator.mediaDevices.getUserMedia = async () => new AudioContext().createMediaStreamDestination().stream
  })
  // A page in the same browser context plays the buyer. It has to show the line as free before the
  // handset registers.
  const buyer = await page.context().newPage()
  await buyer.goto('/outside')
  await buyer.getByText('Лінія для дзвінків у браузер: вільна').waitFor()
  // The buyer's page was opened last, so the owner's is brought back before the picture.
  await page.bringToFront()
  await page.reload()
  // Ends only once the handset is registered, so the ring played next has somewhere to arrive.
  await registered
}
function waitForRing(page) {
  // Exact, as a plain string would also match a longer name that contains this word.
  return page.getByRole('dialog', { name: 'Дзвінок', exact: true }).waitFor()
}
async function takeCall(page) {
  await press('button', 'Відповісти')(page)
  // The text is the start of the call's clock, so any second of the first minute fits. The keypad
  // is opened only once the talk is running.
  await page.getByText('Розмова · 0:').waitFor()
  await press('button', 'Клавіатура')(page)
}

/** What comes after the first answers is news. */
async function hearNews(page) {
  const lists = ['/api/chats/recent-unread', '/api/orders/recent-new']
  // This page's own: it asks late, and the answers of one that was left before would pass for them.
  await page.waitForFunction((lists) => {
    // An address is listed here once its answer has arrived, and the list starts empty with each
    // load of the page.
    const answers = performance.getEntriesByType('resource').map(({ name }) => new URL(name).pathname)
    return lists.every((list) => answers.includes(list))
  }, lists)
  const shop_name = 'ФОП Ковальчук О. В.'
  const chat = { updated_at: 'now', shop_name, subject: null }
  const threads = [
    {
      ...chat,
      thread_id: 1,
      marketplace: 'telegram',
      customer_name: 'Катерина Вовк',
      preview: 'Добрий день! Термокухоль є в наявності? Потрібен до пʼятниці, на подарунок.',
    },
    { ...chat, thread_id: 2, marketplace: 'instagram', customer_name: 'sofia.moroz', preview: 'Дякую!' },
  ]
  const orders = [{ order_id: 298791230, marketplace: 'prom', shop_name, client: 'Катерина Вовк', amount: 1549 }]
  // Put in place only after both first answers, so these threads and orders differ from what the
  // page already knows. The `*` at the end lets a query follow.
  await answer(`**${lists[0]}*`, { json: { threads } })(page)
  await answer(`**${lists[1]}*`, { json: { orders } })(page)
  await page.evaluate(() => {
    // The cards would go before a busy machine has taken the picture.
    const { setTimeout } = window
    // Drops timers of nine seconds or more and passes shorter ones to the saved original: one of
    // 10000 never fires, one of 3000 does. Calling `window.setTimeout` here instead would call
    // itself without end.
    window.setTimeout = (work, ms) => (ms >= 9000 ? 0 : setTimeout(work, ms))
  })
  // Whoever comes back to the network is told at once.
  await page.waitForFunction(
    () => {
      // Repeated at every poll, twice a second, until the page holds two stacks. The null above
      // stands for the function's argument, since the options come third.
      dispatchEvent(new Event('online'))
      return document.querySelectorAll('.alert-stack').length === 2
    },
    null,
    { polling: 500 },
  )
}
