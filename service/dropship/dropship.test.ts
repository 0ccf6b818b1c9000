import { XMLValidator } from 'fast-xml-parser'
import { expect, test } from 'vitest'
import type { DropperBalanceRow, DropperOrderRecord } from '@/dropship/dropper'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { addDays, DAY, dayStart, kyivDay, kyivHour, shownDay } from '../core/days'
import { storeOf } from '../core/facts'
import { readTable } from '../core/tables'
import { ensureRow, setStock } from '../stock/stockFacts'
import { startTestService } from '../testService'
import { npCityByName, usualBranch } from '../waybills/npDirectory'

const { records, app, askAs, askAsStranger: dropper, addMember } = startTestService()
const owner = askAs('owner')
const lviv = npCityByName('Львів')
const PLACE = { city_ref: lviv?.ref, warehouse_ref: lviv && usualBranch(lviv, 1)?.ref }
const BUYER = { ...PLACE, recipient_name: 'Мельник Ольга', recipient_phone: '380671234567', cod_amount: 500 }
const CARD = { pay_card: '4441 1144 2233 7788' }

let made = 0
/** A link with one article of its own: 10 pieces at 200. */
async function newLink(settings: object) {
  const sku = `DROP-${++made}`
  const stock = () => records.change((open) => storeOf(open, DEMO_ACCOUNTS.owner).stock.get(sku)?.qty)
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    ensureRow(store, sku, { name: 'Чашка <синя> & блюдце', image_url: '/cup.png' })
    setStock(store, sku, 10, { at: clock.now().toISOString(), source: 'manual_edit' })
  })
  const asked = { name: sku, sku_list: [sku.toLowerCase()], prices: { [sku.toLowerCase()]: 200 }, ...settings }
  const { body: link } = await owner('POST /api/dropper-links', asked)
  const page = `/api/drop/${link.token}`
  const send = (change: object = {}) => dropper(`POST ${page}/orders`, { sku, qty: 1, ...BUYER, ...change })
  return {
    page,
    own: `/api/dropper-links/${link.id}`,
    sku,
    stock,
    send,
    order: async (change?: object): Promise<DropperOrderRecord> => (await send(change)).body,
    offered: async () => (await dropper(`GET ${page}`)).body.items[0].qty,
    money: async (): Promise<DropperBalanceRow> =>
      (await owner('GET /api/dropper-balances')).body.items.find((row: DropperBalanceRow) => row.link_id === link.id),
  }
}
const confirm = (id: number) => owner(`POST /api/dropper-orders/${id}/confirm`)
async function moveParcels(steps: number) {
  for (let step = 0; step < steps; step++) await owner('POST /api/dropper-orders/track')
}
/** A refused one is back at the seller as well. */
const finishParcels = () => moveParcels(4)

test('the demo has orders in every state, a waiting payout and a dropper over his limit', async () => {
  const orders = records.change((open) => storeOf(open, DEMO_ACCOUNTS.owner).dropperOrder.all())
  expect(orders.length).toBeGreaterThan(35)
  expect(new Set(orders.map(({ status }) => status)).size).toBe(3)
  const rows: DropperBalanceRow[] = (await owner('GET /api/dropper-balances')).body.items
  expect(rows.some(({ requested }) => requested > 0)).toBe(true)
  expect(rows.some(({ blocked }) => blocked)).toBe(true)
})

test.each([
  [{ qty: 1.5 }, 422],
  [{ qty: -1 }, 422],
  [{ qty: 11, cod_amount: 9_000 }, 409],
  [{ sku: 'OLV-50' }, 404],
  [{ cod_amount: 199 }, 400],
  [{ recipient_phone: '123' }, 400],
  [{ city_ref: npCityByName('Київ')?.ref }, 400],
])('an order with %o is refused', async (change, status) => {
  const link = await newLink({ ship_mode: 'seller' })
  expect((await link.send(change)).status).toBe(status)
  expect(await link.offered()).toBe(10)
})

test('one article twice in a cart counts together', async () => {
  const { send, sku } = await newLink({ ship_mode: 'seller' })
  const items = [sku, sku.toLowerCase()].map((one) => ({ sku: one, qty: 6 }))
  expect((await send({ items, cod_amount: 9_000 })).status).toBe(409)
})

test('a waiting kit holds its components, also against the rest of its own cart', async () => {
  const link = await newLink({ ship_mode: 'seller' })
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    ensureRow(store, 'DROP-KIT')
    // Made when they still had an article that has been joined to theirs since.
    store.joinedArticle.put({ id: 'drop-old', sku: link.sku })
    store.kit.put({ id: 'DROP-KIT', components: [{ sku: 'DROP-OLD', qty: 4 }] })
  })
  const prices = { [link.sku]: 10, 'DROP-KIT': 30 }
  await owner(`PATCH ${link.own}`, { name: 'Набори', ship_mode: 'seller', sku_list: Object.keys(prices), prices })
  const kits = { sku: 'DROP-KIT', qty: 2 }
  expect((await link.send({ items: [kits, { sku: link.sku, qty: 3 }] })).status).toBe(409)
  await link.order(kits)
  expect([await link.offered(), (await link.send({ sku: 'DROP-KIT' })).status]).toEqual([2, 409])
})

test('the seller goes on shipping while an order waits for its deposit', async () => {
  const link = await newLink({ ship_mode: 'seller', seller_prepay: '50', ...CARD })
  const { id } = await link.order()
  const changeMode = async () => (await owner(`PATCH ${link.own}`, { name: link.sku, sku_list: [link.sku] })).status
  expect(await changeMode()).toBe(409)
  await owner(`DELETE /api/dropper-orders/${id}`)
  expect(await changeMode()).toBe(200)
})

test('a member who is kept to one ФОП lets a dropper’s parcels go from no other', async () => {
  const [first, second] = (await owner('GET /api/shops')).body.shops
  const link = await newLink({ ship_mode: 'seller', ship_shop_id: second.id })
  addMember('helper', { sections: ['orders', 'stock'], actions: ['prices'], shops: [second.id] })
  const ask = askAs('helper')
  const body = { name: 'Дропер', sku_list: [link.sku], ship_mode: 'seller' }
  expect((await ask(`PATCH ${link.own}`, { ...body, ship_shop_id: first.id })).status).toBe(404)
  // "The first ФОП with Nova Poshta" is the first of his.
  expect((await ask('POST /api/dropper-links', body)).body.ship_shop_id).toBe(second.id)
  expect((await owner('POST /api/dropper-links', body)).body.ship_shop_id).toBe(null)
})

test('earlier orders of a link stay with the ФОП that has sent them', async () => {
  const [first, second] = (await owner('GET /api/shops')).body.shops
  const link = await newLink({ ship_mode: 'seller', ship_shop_id: first.id })
  const { id } = await link.order()
  const body = { name: 'Дропер', sku_list: [link.sku], prices: { [link.sku]: 200 }, ship_mode: 'seller' }
  await owner(`PATCH ${link.own}`, { ...body, ship_shop_id: second.id })
  await link.order()
  const rights = { sections: ['orders' as const], actions: ['ttn' as const, 'order_cancel' as const] }
  addMember('second', { ...rights, shops: [second.id] })
  const ask = askAs('second')
  const shown = (await ask(`GET ${link.page}/orders`)).body.orders
  expect([shown.length, (await dropper(`GET ${link.page}/orders`)).body.orders.length]).toEqual([1, 2])
  expect((await ask(`POST /api/dropper-orders/${id}/confirm`)).status).toBe(404)
  expect((await ask(`DELETE ${link.own}`)).status).toBe(409)
})

test('what waits for its deposit goes from the ФОП that ships by then', async () => {
  const [first, second] = (await owner('GET /api/shops')).body.shops
  const terms = { ship_mode: 'seller', seller_prepay: '50', ...CARD }
  const link = await newLink({ ...terms, ship_shop_id: first.id })
  const { id } = await link.order()
  const body = { name: 'Дропер', sku_list: [link.sku], prices: { [link.sku]: 200 }, ...terms }
  await owner(`PATCH ${link.own}`, { ...body, ship_shop_id: second.id })
  await confirm(id)
  const sent = records.change((open) => storeOf(open, DEMO_ACCOUNTS.owner).dropperOrder.get(id))
  expect([sent?.terms.ship_shop_id, sent?.waybill?.from.name]).toEqual([second.id, expect.stringContaining('Гнатюк')])
})

test('a link goes with its unpaid orders, yet not with what is owed', async () => {
  const link = await newLink({ ship_mode: 'seller', seller_prepay: '50', hold_days: '0', ...CARD })
  const remove = async () => (await owner(`DELETE ${link.own}`)).status
  await confirm((await link.order()).id)
  await link.order()
  expect(await remove()).toBe(409)
  await finishParcels()
  expect(await remove()).toBe(409)
  await owner(`POST ${link.own}/payout`, { amount: 350 })
  const { id } = await link.order()
  await dropper(`POST ${link.page}/orders/${id}/paid`)
  expect(await remove()).toBe(409)
  await owner(`DELETE /api/dropper-orders/${id}`)
  expect(await remove()).toBe(200)
})

test('the first ФОП with Nova Poshta ships for one that is deleted', async () => {
  const ship_shop_id = 77
  records.change((open) => {
    const { shop } = storeOf(open, DEMO_ACCOUNTS.owner)
    for (const first of shop.all().slice(0, 1)) shop.put({ ...first, id: ship_shop_id })
  })
  const link = await newLink({ ship_mode: 'seller', ship_shop_id, seller_prepay: '50', ...CARD })
  const { id } = await link.order()
  expect((await owner(`DELETE /api/shops/${ship_shop_id}`)).status).toBe(200)
  expect([(await confirm(id)).body.status, (await link.send()).status]).toEqual(['ttn_created', 200])
})

test('goods leave once and come back once through a failed waybill, its retry, a refusal and deleting', async () => {
  const link = await newLink({ ship_mode: 'seller', seller_prepay: '50', ...CARD })
  const { id, status } = await link.order({ qty: 2, recipient_name: 'Мельник Ольга refused return' })
  expect([status, link.stock(), await link.offered()]).toEqual(['awaiting_payment', 10, 8])
  expect((await confirm(id)).body.status).toBe('error')
  const { ttn_number } = (await confirm(id)).body
  expect(ttn_number).toMatch(/^\d{14}$/)
  expect((await confirm(id)).body.ttn_number).toBe(ttn_number)
  expect([link.stock(), await link.offered()]).toEqual([8, 8])
  // Whoever counts the shelf finds them there until they leave.
  const waiting = async () => (await owner(`GET /api/master-stock?search=${link.sku}`)).body.items[0].to_send_qty
  expect(await waiting()).toBe(2)
  await moveParcels(3)
  expect(await waiting()).toBe(0)
  expect([link.stock(), await link.money()]).toMatchObject([8, { refused: 1, in_transit: 0, pending: 0 }])
  await moveParcels(1)
  expect(link.stock()).toBe(10)
  const { balance } = await link.money()
  expect(balance).toBeLessThan(0)
  await owner(`DELETE /api/dropper-orders/${id}`)
  expect([link.stock(), (await link.money()).balance]).toEqual([10, balance])
})

test('who puts returned goods on the shelf himself does so with those of droppers, too', async () => {
  const byHand = (enabled: boolean) => owner('PATCH /api/shops/1/automation/defer-return', { enabled })
  const link = await newLink({ ship_mode: 'seller', ship_shop_id: 1 })
  const { id } = await link.order({ recipient_name: 'Мельник Ольга return' })
  await confirm(id)
  await byHand(true)
  await finishParcels()
  const shown = async () => {
    const [order] = (await dropper(`GET ${link.page}/orders`)).body.orders
    return [link.stock(), order.is_taken_back]
  }
  expect(await shown()).toEqual([9, false])
  expect((await owner(`POST /api/dropper-orders/${id}/take-back`)).status).toBe(200)
  expect(await shown()).toEqual([10, true])
  await byHand(false)
})

test('goods leave with their parcel, also where the seller has no payment to confirm', async () => {
  const link = await newLink({ ship_mode: 'seller' })
  const { id } = await link.order({ qty: 2 })
  expect([link.stock(), await link.offered()]).toEqual([10, 8])
  await moveParcels(1)
  expect([link.stock(), await link.offered()]).toEqual([8, 8])
  await confirm(id)
  expect([link.stock(), await link.offered()]).toEqual([8, 8])
})

test.each([
  [13, 'seller', false],
  [15, 'seller', true],
  [15, 'dropper', false],
])('a parcel made at %i o’clock, the last ones leaving at 14: the %s sends it on the next day: %s', async (...row) => {
  const [hour, ship_mode, isNextDay] = row
  const ahead = clock.ahead()
  records.change((open) => {
    const { shop } = storeOf(open, DEMO_ACCOUNTS.owner)
    const first = shop.get(1) ?? expect.fail()
    shop.put({
      ...first,
      details: { ...first.details, np_sender: { ...first.details.np_sender, send_cutoff: '14:00' } },
    })
  })
  const tomorrow = addDays(kyivDay(clock.now()), 1)
  clock.setAhead(Date.parse(kyivHour(tomorrow, hour)) - Date.now())
  const { np_status_text } = await (await newLink({ ship_mode })).order({ manual_ttn: '20451234567890' })
  expect(np_status_text.includes(shownDay(dayStart(addDays(tomorrow, 1))))).toBe(isNextDay)
  clock.setAhead(ahead)
})

test('what a dropper has sent himself comes back to him, unless the seller takes it in', async () => {
  const link = await newLink({})
  const { id } = await link.order({ manual_ttn: '20450000666677', recipient_name: 'Мельник Ольга return' })
  await confirm(id)
  await finishParcels()
  const takeBack = async () => (await owner(`POST /api/dropper-orders/${id}/take-back`)).status
  expect(link.stock()).toBe(9)
  expect([await takeBack(), link.stock(), await takeBack(), link.stock()]).toEqual([200, 10, 200, 10])
  const [shown] = (await dropper(`GET ${link.page}/orders`)).body.orders
  expect(shown).toMatchObject({ is_taken_back: true, owner_confirmed: true, amount_due: 200 })
  await owner(`DELETE /api/dropper-orders/${id}`)
  expect(link.stock()).toBe(10)
})

test('what a dropper has sent and never paid for is gone from the stock with its order', async () => {
  const link = await newLink({})
  const { id } = await link.order({ qty: 2, manual_ttn: '20450000666688' })
  await finishParcels()
  expect([link.stock(), (await owner(`DELETE ${link.own}`)).status]).toEqual([8, 409])
  await owner(`DELETE /api/dropper-orders/${id}`)
  expect([link.stock(), await link.offered()]).toEqual([8, 8])
})

test.each([
  ['a deposit that was never confirmed', false, 0, 0],
  ['a confirmed deposit of a parcel on its way', true, 0, 50],
  ['the deposit of a parcel that the carrier has, whose order stays', true, 1, 0],
  ['a deposit that went back when the parcel was taken, with the earnings', true, 3, 350],
])('%s, after its order is deleted', async (_name, isConfirmed, steps, balance) => {
  const link = await newLink({ ship_mode: 'seller', seller_prepay: '50', hold_days: '0', ...CARD })
  const { id } = await link.order()
  if (isConfirmed) await confirm(id)
  await moveParcels(steps)
  await owner(`DELETE /api/dropper-orders/${id}`)
  expect((await link.money()).balance).toBe(balance)
})

test('a parcel that was refused before the confirmation takes nothing; a failed order holds nothing', async () => {
  const link = await newLink({ ship_mode: 'seller' })
  const failed = await link.order({ recipient_name: 'Мельник Ольга refused' })
  expect([failed.status, await link.offered(), (await confirm(failed.id)).status]).toEqual(['error', 10, 409])
  const { id } = await link.order({ recipient_name: 'Мельник Ольга return' })
  await moveParcels(3)
  expect(await link.offered()).toBe(9)
  await moveParcels(1)
  expect(await link.offered()).toBe(10)
  await confirm(id)
  expect(link.stock()).toBe(10)
})

test('a payment that the dropper has reported is not deleted with its order or its link before somebody looks', async () => {
  const link = await newLink({ prepay_required: true, ...CARD })
  const { id } = await link.order({ manual_ttn: '20450000333344' })
  const remove = async () => [
    (await dropper(`DELETE ${link.page}/orders/${id}`)).status,
    (await owner(`DELETE ${link.own}`)).status,
  ]
  await dropper(`POST ${link.page}/orders/${id}/paid`)
  expect(await remove()).toEqual([409, 409])
  await confirm(id)
  // Whose goods have not left either.
  expect(await remove()).toEqual([409, 409])
  await finishParcels()
  expect(await remove()).toEqual([409, 200])
})

async function pack(id: number) {
  const { url } = (await owner('POST /api/dropper-orders/pick-link', { ids: [id] })).body
  return dropper(`POST /api${url}`, { packed: { [id]: true } })
}
test.each([
  ['whose money the seller has', confirm],
  ['that is packed', pack],
])('a dropper deletes no order %s: he writes to the supplier', async (_name, happen) => {
  const link = await newLink({})
  const { id } = await link.order({ manual_ttn: '20450000555566' })
  expect((await happen(id)).status).toBe(200)
  const refused = await dropper(`DELETE ${link.page}/orders/${id}`)
  expect([refused.status, refused.body.detail]).toEqual([409, expect.stringContaining('напишіть постачальнику')])
})

const site = async () => ({ 'x-api-key': (await owner('POST /api/shops/1/api-key')).body.api_key })
/** How many pieces each place tells of, or would sell. */
const PLACES: Record<string, (sku: string) => Promise<number>> = {
  'the public shop': async (sku) => {
    const { body } = await dropper('GET /api/storefront/dropped')
    return body.items.find((item: { name_uk: string }) => item.name_uk === sku).qty
  },
  'another dropper': async (sku) => {
    const other = (await owner('POST /api/dropper-links', { name: 'Інший', sku_list: [sku] })).body
    return (await dropper(`GET /api/drop/${other.token}`)).body.items[0].qty
  },
  'the seller’s site': async (sku) =>
    (await dropper(`GET /api/external/stock?sku=${sku}`, undefined, await site())).body.items[0].qty,
  'the price list for marketplaces': async (sku) => {
    const { url } = (await owner('GET /api/catalog-feed/link')).body
    const { text } = await dropper(`GET ${new URL(url).pathname}`)
    return Number(text.split(`id="${sku}"`)[1]?.match(/quantity_in_stock>(\d+)</)?.[1])
  },
}
test.each(Object.entries(PLACES))('%s offers nothing that a dropper’s order waits for', async (_name, offeredAt) => {
  const link = await newLink({ prepay_required: true, ...CARD })
  await owner('POST /api/manual/products', { shop_id: 1, name_uk: link.sku, sku: link.sku, price: 300 })
  await owner('POST /api/manual/storefront', { slug: 'dropped' }, { 'x-active-shop-id': '1' })
  expect(await offeredAt(link.sku)).toBe(10)
  await link.order({ qty: 7, manual_ttn: '20450000777788' })
  expect(await offeredAt(link.sku)).toBe(3)
})

const setTo = (sku: string, qty: number) =>
  records.change((open) => {
    setStock(storeOf(open, DEMO_ACCOUNTS.owner), sku, qty, { at: clock.now().toISOString(), source: 'manual_edit' })
  })
test('a payment for a packed parcel is confirmed, whatever others have bought meanwhile', async () => {
  const link = await newLink({})
  const { id } = await link.order({ manual_ttn: '20450000999901' })
  setTo(link.sku, 0)
  expect((await confirm(id)).status).toBe(409)
  await pack(id)
  expect((await confirm(id)).status).toBe(200)
})
test('a payment is not confirmed for goods that others have bought meanwhile', async () => {
  const link = await newLink({ prepay_required: true, ...CARD })
  const { id } = await link.order({ qty: 6, manual_ttn: '20450000999900' })
  setTo(link.sku, 2)
  const refused = await confirm(id)
  expect([refused.status, refused.body.detail]).toEqual([409, expect.stringContaining('лише 2 шт')])
  const [order] = (await dropper(`GET ${link.page}/orders`)).body.orders
  expect([link.stock(), order]).toMatchObject([2, { status: 'awaiting_payment', owner_confirmed: false }])
  setTo(link.sku, 6)
  expect([(await confirm(id)).body.status, link.stock()]).toEqual(['ttn_created', 0])
})

test('earnings, fees and payouts add up on both sides and in the act', async () => {
  const link = await newLink({ ship_mode: 'seller', hold_days: '0', cod_fee_pct: '1,5', refusal_fee: '80' })
  await link.order()
  const refused = await link.order({ recipient_name: 'Мельник Ольга return' })
  expect(await link.money()).toMatchObject({ balance: 0, pending: 600 })
  await finishParcels()
  const balance = 300 - 7.5 - 80
  expect(await link.money()).toMatchObject({ balance, pending: 0, buyout_pct: 50, turnover: 500 })
  for (const value of [true, true, false, false]) {
    await owner(`POST /api/dropper-orders/${refused.id}/supplier-fault`, { value })
    expect((await link.money()).balance).toBe(value ? balance + 80 : balance)
  }

  const request = (amount: number) => dropper(`POST ${link.page}/payout-request`, { amount, card: '' })
  expect([(await request(200)).status, (await request(13)).status]).toEqual([200, 409])
  expect((await owner(`POST ${link.own}/payout`, { amount: 13 })).status).toBe(409)
  const payout_id = (await owner(`GET ${link.own}/ledger`)).body.payouts[0].id
  const pay = () => owner(`POST ${link.own}/payout`, { amount: 200, payout_id })
  expect([(await pay()).status, (await pay()).status]).toEqual([200, 409])
  expect((await owner(`POST ${link.own}/payouts/${payout_id}/reject`, {})).status).toBe(409)

  expect((await dropper(`GET ${link.page}/balance`)).body.balance.balance).toBe(12.5)
  const act = await readTable({ bytes: (await app.inject(`${link.page}/statement.xlsx`)).rawPayload })
  expect(act.find((row) => row[1] === 'Сальдо на кінець')?.[2]).toBe('12.5')
})

test('earnings wait out the hold, and a debt over the limit stops orders', async () => {
  const link = await newLink({ ship_mode: 'seller', debt_limit: '100' })
  await link.order()
  await link.order({ recipient_name: 'Мельник Ольга return' })
  await finishParcels()
  expect(await link.money()).toMatchObject({ balance: -160, pending: 300, blocked: true })
  expect((await link.send()).status).toBe(409)
})

test('a token opens only its own orders, and a switched-off link only to its seller', async () => {
  const [mine, other] = [await newLink({}), await newLink({})]
  const { id } = await mine.order({ manual_ttn: '2045 0000 1111 22' })
  expect((await dropper(`DELETE ${other.page}/orders/${id}`)).status).toBe(404)
  await owner('POST /api/dropper-orders/track')
  expect((await dropper(`DELETE ${mine.page}/orders/${id}`)).status).toBe(409)
  await owner(`PATCH ${mine.own}/toggle`, { is_active: false })
  const answers = await Promise.all([dropper, askAs('new'), owner].map((ask) => ask(`GET ${mine.page}/orders`)))
  expect(answers.map(({ status }) => status)).toEqual([403, 403, 200])
})

test('the storekeeper packs a dropper’s order, not the seller’s own of the same number', async () => {
  const { id, ttn_number } = await (await newLink({ ship_mode: 'seller' })).order()
  const own = () => records.change((open) => storeOf(open, DEMO_ACCOUNTS.owner).order.get(id))
  const before = own()
  const { url } = (await owner('POST /api/dropper-orders/pick-link', { ids: [id] })).body
  const { body } = await dropper(`POST /api${url}`, { packed: { [id]: true } })
  expect(body.orders).toMatchObject([{ ttn: ttn_number, packed: true }])
  expect(own()).toBe(before)
})

test('the feed is well-formed, with the marked-up price and whole picture addresses', async () => {
  const { text } = await dropper(`GET ${(await newLink({})).page}/feed.xml?markup=12.5&plus=20`)
  expect(XMLValidator.validate(text)).toBe(true)
  expect(text).toMatch(/<price>245<\/price>.*<picture>http[^<]+\/cup\.png/)
})

test('what is taken back in January leaves the act of December as it was sent', async () => {
  const link = await newLink({ ship_mode: 'seller', refusal_fee: '80' })
  const { id } = await link.order({ recipient_name: 'Мельник Ольга return' })
  await finishParcels()
  const month = kyivDay(clock.now()).slice(0, 7)
  const actOf = async (month: string) =>
    (await readTable({ bytes: (await app.inject(`${link.page}/statement.xlsx?month=${month}`)).rawPayload }))
      .slice(1, -2)
      .map(([, , sum]) => Number(sum))
  expect(await actOf(month)).toEqual([0, -80, -80])
  const before = clock.ahead()
  clock.setAhead(before + 31 * DAY)
  await owner(`POST /api/dropper-orders/${id}/supplier-fault`, { value: true })
  expect(await actOf(month)).toEqual([0, -80, -80])
  expect(await actOf(kyivDay(clock.now()).slice(0, 7))).toEqual([-80, 80, 0])
  clock.setAhead(before)
})

test('once the last ФОП is deleted, nobody is offered goods any more', async () => {
  const { page } = await newLink(CARD)
  const addressOf = (url: string) => `GET ${new URL(url).pathname}`
  const prices = addressOf((await owner('GET /api/catalog-feed/link')).body.url)
  const epicentr = addressOf((await owner('GET /api/suppliers/outfeeds')).body.epicentr.url)
  const answers = async () => {
    const isOffering = (await dropper(epicentr)).text.includes('available="true"')
    return [(await dropper(`GET ${page}`)).status, (await dropper(prices)).status, isOffering]
  }
  expect(await answers()).toEqual([200, 200, true])
  for (const { id } of (await owner('GET /api/shops')).body.shops) await owner(`DELETE /api/shops/${id}`)
  expect(await answers()).toEqual([403, 404, false])
})
