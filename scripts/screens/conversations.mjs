import { send } from '../shotSteps.mjs'

const account = 'owner@demo.test'
const chats = (key, steps, address = '/#chats') => ({ key, address, account, steps })
const calls = (key, steps) => ({ key, address: '/#calls', account, steps })

const press = (role, name) => (page) => page.getByRole(role, { name }).first().click()
const choose = (text) => (page) => page.getByText(text).first().click()
const steps =
  (...all) =>
  async (page) => {
    for (const step of all) await step(page)
  }
const thread = (name) => press('button', name)
const answer = (address, reply) => (page) => page.route(address, (route) => route.fulfill(reply))
const refuse = (address) => answer(address, { status: 400, json: { detail: 'Сервер тимчасово не відповідає' } })
const reload = (page) => page.reload()
/** What others do to the owner's account. */
const play = (form, values) => (page) =>
  page.request.post(`/outside/${form}`, { form: { account: '1', ...values }, maxRedirects: 0 })

const CONNECTED = ['Telegram', 'Viber (номер) · E-chat', 'WhatsApp · E-chat', 'SMS · TurboSMS']
const TELEPHONY = ['Binotel', 'Viber-телефонія · E-chat', 'Stream Telecom']
const UNCONNECTED = ['Telegram', 'TikTok · E-chat', 'Binotel', 'Viber-телефонія · E-chat', 'SMS · TurboSMS або SMS-fly']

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
  { key: 'contact-cards', address: '/#orders', account, steps: openCards(1, CONNECTED) },
  { key: 'phone-cards', address: '/#orders', account, steps: openCards(1, TELEPHONY) },
  { key: 'contact-cards-new', address: '/#orders', account, steps: openCards(2, UNCONNECTED) },
]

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
  await page.evaluate(async () => {
    const headers = { authorization: `Bearer ${localStorage.getItem('kordyx_token')}` }
    const answer = await fetch('/api/orders/list?marketplace=prom&period=all&page=3', { headers })
    localStorage.setItem('draft_chat_for_order', (await answer.json()).items[0].id)
  })
  await page.reload()
  await page.getByRole('textbox', { name: 'Перше повідомлення' }).waitFor()
}

/** Opens these cards of the shop's editor, and scrolls to the first. */
function openCards(shopId, names) {
  return async (page) => {
    await send(page, 'open-shops', { shopId })
    const cards = names.map((name) => page.getByRole('region', { name, exact: true }))
    for (const card of cards) await card.getByRole('button', { name: /^(Змінити|Підключити|Заповнити)$/ }).click()
    await cards[0].evaluate((card) => card.scrollIntoView())
  }
}
