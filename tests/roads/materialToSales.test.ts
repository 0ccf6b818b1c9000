/*
 * Makes ten candles from bought wax, lists them, and sells them at the till, through a dropper and
 * on a landing page. The helpers prepare each stage through the API, while the till and the
 * landing page's buyer use the screens. All of them share one SKU, which ties recipe, card, offer
 * and landing to the same stock. The stages cannot be swapped, since the final ledger is checked
 * line by line with its running balance.
 */
import { fillOrderForm } from '../ads/buyer'
import { button } from '../phone/workScreens'
import { expect, signIn, test } from '../service'
import { findRow } from '../stock/stockPage'
import { type Ask, asking } from './requests'

const SKU = 'SVICHKA-SOY'

/** Ten candles of 100 g of wax each, at 50 kopecks a gram. */
async function buyWaxAndPour(ask: Ask) {
  // Puts the common prefix after the method: "POST /materials" becomes "POST
  // /api/production/materials".
  const send = (address: string, body: object) => ask(address.replace(' ', ' /api/production'), body)
  // The wax starts with no quantity and no cost; both come from receiving the purchase.
  const wax = { code: 'SOY', name: 'Соєвий віск', unit: 'г', reorder_point: 0, shelf_life_days: 0, qty: 0, avg_cost: 0 }
  const { id: material_id } = await send('POST /materials', wax)
  const { id: supplier_id } = await send('POST /suppliers', { name: 'Віск-Опт' })
  const items = [{ material_id, qty_ordered: 1_000, unit_price: 0.5 }]
  const purchase = await send('POST /purchase-orders', { supplier_id, extra_cost: 0, items })
  await send(`POST /purchase-orders/${purchase.id}/receive`, {})
  const recipe = await send('PUT /boms', {
    finished_sku: SKU,
    items: [{ material_id, qty_per: 100 }],
    output_qty: 1,
    labor_cost: 0,
    overhead_cost: 0,
    shelf_life_days: 0,
    min_stock: 0,
  })
  // Ten candles at 100 g use up exactly the 1 000 g bought. At 0.5 a gram each one costs 50, the
  // figure the stock row shows later.
  const run = await send('POST /orders', { finished_sku: SKU, qty: 10, bom_id: recipe.id })
  await send(`POST /orders/${run.id}/complete`, {})
}

/** The card names a quantity of its own, which must not replace the stock's. */
async function publishCard(ask: Ask) {
  const card = { title: 'Свічка соєва', description: 'Горить 30 годин', photos: ['https://a.example/1.jpg'] }
  const { id } = await ask('POST /api/listing/drafts', card)
  await ask(`PATCH /api/listing/drafts/${id}`, { price: 300, sku: SKU, quantity: 99 })
  await ask('POST /api/listing/drafts/publish', { ids: [id], shop_id: 1, group_id: 1000, categories: { [id]: 14101 } })
}

async function sellByDropper(ask: Ask, qty: number) {
  const offer = { name: 'Оксана', sku_list: [SKU], prices: { [SKU]: 200 }, ship_mode: 'seller' }
  const { token } = await ask('POST /api/dropper-links', offer)
  // An order needs references to a city and a branch, and the branch can be searched only once the
  // city's reference is known.
  const [city] = (await ask(`GET /lp/places/city?q=${encodeURIComponent('Львів')}`)).items
  const [branch] = (await ask(`GET /lp/places/branch?q=1&city=${city.ref}`)).items
  const buyer = { recipient_name: 'Мельник Ольга', recipient_phone: '380671234567', cod_amount: 900 }
  const place = { city_ref: city.ref, warehouse_ref: branch.ref }
  const { id } = await ask(`POST /api/drop/${token}/orders`, { sku: SKU, qty, ...buyer, ...place })
  await ask(`POST /api/dropper-orders/${id}/confirm`)
}

async function publishLanding(ask: Ask): Promise<string> {
  const [product] = (await ask(`GET /api/ads/products?q=${SKU}`)).items
  const { id } = await ask('POST /api/ads/projects', {
    product_marketplace: product.marketplace,
    product_id: product.id,
  })
  // The landing has to be generated before it can be published, and publishing returns the address
  // the buyer opens.
  await ask(`POST /api/ads/projects/${id}/landing/generate`, {})
  return (await ask(`POST /api/ads/projects/${id}/landing/publish`)).public_url
}

// These figures hold without what only our service gives.
test.use({ isHosted: true })

test('goods are made, listed and sold in three ways, and the ledger explains every piece', async ({ page, clock }) => {
  test.slow()
  const ask = asking(page, await signIn(page))
  await page.route('https://**', (route) => route.abort())
  await buyWaxAndPour(ask)
  await publishCard(ask)
  // Publishing is finished by the service's clock, so the till is opened only after these ten
  // seconds.
  await clock.passInService(10_000)

  await page.goto('/#pos')
  await page.getByLabel('Штрих-код').fill(SKU)
  await page.keyboard.press('Enter')
  const receipt = page.getByRole('region', { name: 'Чек' })
  // The till takes the 300 of the published card; the dropper's 200 belongs to his offer alone.
  await expect(receipt.getByLabel('Ціна')).toHaveValue('300')
  await button(page, 'Оплачено — продати').click()
  await expect(receipt).toContainText('Продано · #')

  await sellByDropper(ask, 3)

  const buyer = await page.context().newPage()
  // Routes set on one page do not reach another, so the buyer's page needs its own block on
  // outside hosts.
  await buyer.route('https://**', (route) => route.abort())
  await fillOrderForm(buyer, await publishLanding(ask))
  await button(buyer, 'Підтвердити замовлення').last().click()
  await expect(buyer.getByText('Замовлення прийнято')).toBeVisible()
  await buyer.close()

  await page.goto('/#stock')
  const row = await findRow(page, SKU)
  // Ten made, less one at the till, three by the dropper and one from the landing, leave five. The
  // card's 99 must not show up here.
  await expect(row.qty).toHaveText('5')
  await expect(row).toContainText('собів. 50 грн')
  await button(row, 'Свічка соєва').click()
  await button(page, 'Рух складу').click()
  // The newest movement stands first, so the balances read upwards as 10, 9, 6 and 5. The list has
  // to hold exactly these four lines, and either form of the minus sign is accepted.
  await expect(page.locator('.stk-line[data-kind]')).toHaveText([
    /^[−-]1.*Ірина Коваль.*залишок5$/,
    /^[−-]3.*Дропер «Оксана».*залишок6$/,
    /^[−-]1.*#\d+.*залишок9$/,
    /^\+10.*Виробниче замовлення.*залишок10$/,
  ])
})
