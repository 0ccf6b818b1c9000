/*
 * Lists the states of the counter, the invoices, the payment parts of an order's card and the
 * public payment pages. Small builders fix the address for the first three groups, and shared
 * helpers fill the cart or open the order. TRANSFER is the common set of requisites: it is typed
 * into the forms and also posted directly when only the finished payment page is wanted.
 */
import { openOrder, reloadWithout } from '../shotSteps.mjs'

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
  // Tiles count from zero and the first is clicked twice, so four clicks fall on three goods. The
  // grid needs at least six tiles.
  for (const tile of [0, 0, 3, 5]) await page.locator('.pos-tile').nth(tile).click()
  await page.getByLabel('Знижка').fill('10%')
  await page.getByLabel('Отримано готівкою').fill('5000')
}
async function openLink(page, change) {
  // The link is made by a request instead of the form. Fields in change win over TRANSFER, so an
  // empty amount replaces 1520.50, and a missing change spreads to nothing.
  const answer = await page.request.post('/api/payment-links', { data: { ...TRANSFER, ...change } })
  // Just the path is visited, so the page opens on the server in use even if the answer names
  // another host.
  await page.goto(new URL((await answer.json()).url).pathname)
}
async function makeLink(page) {
  await page.getByLabel('Отримувач').fill(TRANSFER.receiver_name)
  // Labels match by part of their text unless exact is set, so "IBAN" alone could find longer
  // labels too.
  await page.getByLabel('IBAN', { exact: true }).fill(TRANSFER.receiver_iban)
  await page.getByLabel('ЄДРПОУ / РНОКПП').fill(TRANSFER.receiver_code)
  await page.getByLabel('Сума, грн').fill(TRANSFER.amount)
  await press(page, 'Створити посилання на оплату')
}
/** In the card of the operator's only order, whose shop has no requisites. */
async function askForRequisites(page) {
  await openOrder(page)
  await press(page, 'QR на ваш ФОП')
}
async function openReceipt(page) {
  await openOrder(page)
  await press(page, 'Чек передоплати')
}
const ofInvoices = (key, steps) => ({ key, address: '/#invoices', account: OWNER, steps })
const ofCounter = (key, steps) => ({ key, address: '/#pos', account: OWNER, steps })
/**
 * The account comes last and defaults to the owner; the entries about missing requisites pass the
 * operator's instead.
 */
const ofOrder = (key, steps, account = OWNER) => ({ key, address: '/#orders/all', account, steps })

export default [
  ofCounter('pos', fillCart),
  ofCounter('pos-transfer', async (page) => {
    // The cart is filled before the way of payment is chosen, so the transfer has a sum to show.
    await fillCart(page)
    await page.getByText('Переказ / QR').first().click()
  }),
  ofCounter('pos-sold', async (page) => {
    await fillCart(page)
    await press(page, 'Оплачено — продати')
  }),
  ofCounter('pos-failed', (page) => reloadWithout(page, '**/api/master-stock/sellable*')),
  { key: 'pos-empty', address: '/#pos', account: 'operator@demo.test' },
  ofInvoices('invoices'),
  ofInvoices('invoices-failed', (page) => reloadWithout(page, '**/api/invoices*')),
  { key: 'invoices-empty', address: '/#invoices', account: 'demo@demo.test' },
  ofInvoices('invoice', (page) => press(page, 'INV-00008')),
  ofInvoices('invoice-of-firm', (page) => press(page, /Світлиця/)),
  ofInvoices('invoice-new', (page) => press(page, 'Рахунок карткою')),
  ofInvoices('invoice-iban', (page) => press(page, 'Рахунок на IBAN')),
  ofInvoices('invoice-iban-made', async (page) => {
    await press(page, 'Рахунок на IBAN')
    // Nothing is typed between opening the form and this press, so it works with the values the
    // form opens with.
    await press(page, 'Створити посилання і QR')
  }),
  ofInvoices('invoice-firm', async (page) => {
    await press(page, 'Для юрособи')
    await page.getByLabel('ЄДРПОУ').fill('44281061')
    // The exact label keeps out longer ones that contain the same word.
    await page.getByLabel('Назва', { exact: true }).fill('кабель')
  }),
  ofOrder('order-money', async (page) => {
    await openOrder(page)
    await page.getByRole('button', { name: 'Для юрособи' }).scrollIntoViewIfNeeded()
  }),
  ofOrder('order-requisites', askForRequisites, 'operator@demo.test'),
  ofOrder(
    'order-qr',
    async (page) => {
      // The shop stays without requisites, for the next time that it is asked for them.
      await page.route('**/api/shops/*', (route) =>
        route.request().method() === 'PATCH' ? route.fulfill({ json: {} }) : route.continue(),
      )
      // The route above must be in place before the save. It answers a PATCH with an empty object
      // and lets other methods through, so the shop can still be read while the requisites typed
      // here are not stored.
      await askForRequisites(page)
      await page.getByLabel('ПІБ або назва ФОП').fill(TRANSFER.receiver_name)
      await page.getByLabel('ЄДРПОУ або РНОКПП').fill(TRANSFER.receiver_code)
      await page.getByLabel('IBAN').fill(TRANSFER.receiver_iban)
      await press(page, 'Зберегти і показати QR')
    },
    'operator@demo.test',
  ),
  ofOrder('order-receipt', openReceipt),
  ofOrder('order-sms', async (page) => {
    await openOrder(page)
    await press(page, 'Ще дії')
    await page.getByText('SMS клієнту').click()
  }),
  { key: 'iban', address: '/iban', whole: true },
  { key: 'iban-made', address: '/iban', steps: makeLink },
  { key: 'pay', address: '/iban', steps: openLink },
  { key: 'pay-open', address: '/iban', steps: (page) => openLink(page, { amount: '', purpose: '' }) },
  { key: 'pay-unknown', address: '/pay/nothing' },
]
