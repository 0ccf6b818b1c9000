import { send } from '../shotSteps.mjs'

const account = 'owner@demo.test'
const press = (role, name) => (page) => page.getByRole(role, { name }).first().click()

export default [
  { key: 'chats', address: '/#chats', account },
  { key: 'chat-thread', address: '/#chats', account, steps: press('button', /Ірина Мельник/) },
  { key: 'chat-instagram', address: '/?lang=en#chats', account, steps: press('button', /sofia\.moroz/) },
  {
    key: 'chat-comments',
    address: '/#chats',
    account,
    steps: (page) =>
      page
        .getByText(/^Коментарі Instagram/)
        .first()
        .click(),
  },
  { key: 'calls', address: '/#calls', account },
  { key: 'calls-none', address: '/#calls', account: 'demo@demo.test' },
  {
    key: 'calls-analytics',
    address: '/#calls',
    account,
    steps: (page) => page.getByRole('group', { name: 'Вигляд' }).getByText('Аналітика').first().click(),
  },
  { key: 'dial-pad', address: '/#calls', account, steps: press('button', 'Набрати номер') },
  { key: 'contact-cards', address: '/#orders', account, steps: openContactCards },
]

async function openContactCards(page) {
  await send(page, 'open-shops', { shopId: 1 })
  for (const name of ['SMS · TurboSMS', 'Binotel', 'WhatsApp · E-chat', 'Telegram'])
    await page.getByRole('region', { name, exact: true }).getByRole('button', { name: 'Змінити' }).click()
  await page.getByRole('heading', { name: 'Чати, дзвінки й SMS' }).evaluate((heading) => heading.scrollIntoView())
}
