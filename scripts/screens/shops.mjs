import { send } from '../shotSteps.mjs'

export default [
  { key: 'connect-shop', address: '/#orders', account: 'new@demo.test' },
  {
    key: 'first-sync',
    address: '/#orders',
    account: 'demo@demo.test',
    steps: (page) => send(page, 'first-sync', { mkt: 'prom', label: 'Prom' }),
  },
  {
    key: 'bank-accounts',
    address: '/#orders/all',
    account: 'owner@demo.test',
    steps: (page) => send(page, 'open-accounts'),
  },
  { key: 'shops', address: '/#orders', account: 'owner@demo.test', steps: (page) => openShops(page) },
  { key: 'shop-editor', address: '/#orders', account: 'owner@demo.test', steps: (page) => openShops(page, 1) },
]

async function openShops(page, shopId) {
  await send(page, 'open-shops', shopId && { shopId })
  await page
    .getByRole('heading', { name: shopId ? 'Маркетплейси' : 'Магазини' })
    .first()
    .waitFor()
}
