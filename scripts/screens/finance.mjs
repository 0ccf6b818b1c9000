/*
 * Lists the states of the overview and finance pages as entries of key, address, account and
 * optional steps, some of them marked whole. Two small builders fill in the address and the
 * owner's account; entries for another account, or without steps, are mostly written out. Steps
 * act on the page through press, which finds a button by its name, and chooseTab, which finds an
 * exact text.
 */
import { reloadWithout } from '../shotSteps.mjs'

const account = 'owner@demo.test'
const press = (page, name) => page.getByRole('button', { name }).first().click()
const chooseTab = (page, text) => page.getByText(text, { exact: true }).first().click()

const ofOverview = (key, steps) => ({ key, address: '/#overview/all', account, steps })
/**
 * The rest is spread last, so an entry can add a field such as whole or replace one set here.
 */
const ofFinance = (key, steps, rest) => ({ key, address: '/#finance', account, steps, ...rest })

export default [
  { key: 'overview', address: '/#overview/all', account, whole: true },
  ofOverview('overview-overlap', (page) => press(page, /на обох/)),
  ofOverview('overview-chart', async (page) => {
    await press(page, 'Порівняти з минулим')
    await press(page, 'Показати таблицею')
    await page.locator('.ov-chart-room').scrollIntoViewIfNeeded()
  }),
  ofOverview('overview-margin', async (page) => {
    await chooseTab(page, 'Маржа')
    await page.locator('.ov-chart-room').scrollIntoViewIfNeeded()
  }),
  { key: 'overview-small-shop', address: '/#overview', account: 'demo@demo.test', whole: true },
  { key: 'overview-member', address: '/#overview/all', account: 'manager@demo.test', whole: true },
  { key: 'overview-empty', address: '/#overview/all', account: 'operator@demo.test', whole: true },
  {
    key: 'overview-failed',
    address: '/#overview/all',
    account,
    whole: true,
    // The pattern has no end anchor, so it covers longer paths too: /api/sales/5 matches just as
    // /api/sales does.
    steps: (page) => reloadWithout(page, /\/api\/(kpi|sales|analytics|products|stock|cashflow|cross)/),
  },
  ofFinance(
    'finance',
    async (page) => {
      // On the first of a month there is nothing yet.
      await press(page, 'Минулий')
      await press(page, 'Показати товари')
      // A locator has getByRole as well, so press can search inside the articles only. The same
      // words also name a tab, which finance-months chooses.
      await press(page.getByRole('article'), 'По місяцях')
    },
    { whole: true },
  ),
  ofFinance('finance-months', async (page) => {
    await chooseTab(page, 'По місяцях')
    // The label depends on the width: 759 pixels gives the short one, 760 the long one. As
    // chooseTab matches exactly, the short text would not find the long label.
    await chooseTab(page, page.viewportSize().width < 760 ? '3 міс' : '3 місяці')
    await page
      .getByText(/^Чистий прибуток$/)
      .last()
      .scrollIntoViewIfNeeded()
  }),
  { key: 'finance-empty', address: '/#finance', account: 'operator@demo.test', whole: true },
  ofFinance('finance-failed', (page) => reloadWithout(page, /\/api\/(finance|expenses)/), { whole: true }),
  ofFinance('expense-new', async (page) => {
    await press(page, 'Додати витрату')
    await page.getByRole('dialog').getByText('Щомісяця').click()
  }),
  ofFinance('expense', (page) => press(page, /Prom ProSale/)),
]
