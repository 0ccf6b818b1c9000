import { openOrder } from '../shotSteps.mjs'

const OWNER = 'owner@demo.test'
const TRANSFER = {
  receiver_name: 'ФОП Ковальчук Олена Вікторівна',
  receiver_iban: 'UA213223130000026007233566001',
  receiver_code: '3184710381',
  amount: '1520.50',
  purpose: 'Оплата замовлення №371204586',
}

const press = (page, name) => page.getByRole('button', { name }).first().click()

async function fillCart(page) {
  for (const tile of [0, 0, 3, 5]) await page.locator('.pos-tile').nth(tile).click()
  await page.getByLabel('Знижка').fill('10%')
  await page.getByLabel('Отримано готівкою').fill('5000')
}
async function openLink(page, change) {
  const answer = await page.request.post('/api/payment-links', { data: { ...TRANSFER, ...change } })
  await page.goto(new URL((await answer.json()).url).pathname)
}
const ofInvoices = (key, steps) => ({ key, address: '/#invoices', account: OWNER, steps })
const ofCounter = (key, steps) => ({ key, address: '/#pos', account: OWNER, steps })

export default [
  ofCounter('pos', fillCart),
  ofCounter('pos-transfer', async (page) => {
    await fillCart(page)
    await page.getByText('Переказ / QR').first().click()
  }),
  ofCounter('pos-sold', async (page) => {
    await fillCart(page)
    await press(page, 'Оплачено — продати')
  }),
  { key: 'pos-empty', address: '/#pos', account: 'operator@demo.test' },
  ofInvoices('invoices'),
  { key: 'invoices-empty', address: '/#invoices', account: 'demo@demo.test' },
  ofInvoices('invoice', (page) => press(page, 'INV-00008')),
  ofInvoices('invoice-new', (page) => press(page, 'Рахунок карткою')),
  ofInvoices('invoice-iban', async (page) => {
    await press(page, 'Рахунок на IBAN')
    await press(page, 'Створити посилання і QR')
  }),
  ofInvoices('invoice-firm', async (page) => {
    await press(page, 'Для юрособи')
    await page.getByLabel('ЄДРПОУ').fill('44281061')
    await page.getByLabel('Назва', { exact: true }).fill('кабель')
  }),
  {
    key: 'order-money',
    address: '/#orders/all',
    account: OWNER,
    steps: async (page) => {
      await openOrder(page)
      await page.getByRole('button', { name: 'Для юрособи' }).scrollIntoViewIfNeeded()
    },
  },
  { key: 'iban', address: '/iban', whole: true },
  { key: 'pay', address: '/iban', steps: openLink },
  { key: 'pay-open', address: '/iban', steps: (page) => openLink(page, { amount: '', purpose: '' }) },
]
