/*
 * Checks that the answers to GET routes do not tell members what their rights hide. One sale with
 * a marked cost and a marked buyer is put into the owner's store, and each address is read as the
 * owner first. Where the owner's answer holds a mark, the member who must not see it asks the same
 * address. The closing count proves that the marks did turn up, since a walk that finds nothing
 * would pass as well.
 */
import { expect, test } from 'vitest'
import { DEFAULT_ACTIONS, MEMBER_SECTIONS } from '@/core/access'
import type { MemberPermissions } from '@/core/session'
import { writeToBuyer } from '../conversations/chatFacts'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { storeOf } from '../core/facts'
import { ROUTES } from '../modules'
import { arriveOrder, BY_NOVA_POSHTA } from '../orders/orderFacts'
import { addCard } from '../stock/cardLinks'
import { receiveBatch } from '../stock/purchases'
import { ensureRow } from '../stock/stockFacts'
import { startTestService } from '../testService'
import { nameOf } from './routeAddresses'

// Every route that reads is asked here: a new route that tells too much is found by being there.

const { records, askAs, addMember } = startTestService()
/**
 * Full rights, from which each entry of HIDDEN takes something away, so that a leak points at that
 * one limit.
 */
const ALL: MemberPermissions = {
  sections: [...MEMBER_SECTIONS],
  actions: [...DEFAULT_ACTIONS, 'settings', 'finance'],
  bank: true,
}
/**
 * The marks are sought as plain text in whole answers, so they must be values that nothing else
 * holds. A sum such as 2 × 9173.31 = 18346.62 does not count as telling the cost.
 */
const COST = 9173.31
const BUYER = 'Недоторканна'
const SKU = 'MARKED-1'

/** What stands in no answer to these members. */
const HIDDEN: { kind: string; sign: string; member: MemberPermissions }[] = [
  { kind: 'a cost', sign: String(COST), member: { ...ALL, hidden_fields: ['cogs'] } },
  { kind: 'a buyer of a closed ФОП', sign: BUYER, member: { ...ALL, shops: [2] } },
  { kind: 'a buyer', sign: BUYER, member: { ...ALL, sections: ['catalog', 'production', 'automations'], actions: [] } },
]

/** That buyer has ordered goods of that cost twice, and sent the first ones back. Gives the keys of all that it has made. */
async function sellMarked() {
  const owner = askAs('owner')
  const keys = records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    const at = clock.now().toISOString()
    ensureRow(store, SKU, { cost_price: COST })
    addCard(store, { shop_id: 1, marketplace: 'prom', sku: SKU, name: 'Ліхтар', price: 20_000, qty: null }, at)
    receiveBatch(store, SKU, [{ qty: 9, unit_cost: COST }], { at, source: 'manual_edit' })
    const order = {
      ...{ marketplace: 'prom', shop_id: 1, status: 'received', client_first_name: 'Олена', client_last_name: BUYER },
      ...{ phone: '+380671119998', ...BY_NOVA_POSHTA, delivery_address: 'Київ, відділення №2' },
      payment_option_name: 'Оплата на рахунок',
      lines: [{ sku: SKU, name: 'Ліхтар', price: 20_000, quantity: 1 }],
    }
    const [sent, waiting] = [arriveOrder(store, order, at), arriveOrder(store, order, at)]
    // The places matter: the first key is the order to be sent and the fourth the customer. The
    // final 1 is the shop used above.
    return [sent.id, waiting.id, SKU, sent.customer_id, writeToBuyer(store, sent, 'Вітаємо', at).id, 1]
  })
  const [sent] = keys
  // The steps run one after the other on the first order only, so the second stays as it arrived.
  // A refused step fails here, under its own name, and not later as a missing mark.
  for (const step of ['np-auto', 'mark-paid', 'fiscal-receipt', 'customer-return'])
    expect((await owner(`POST /api/orders/${sent}/${step}`, { now: true })).status, step).toBeLessThan(300)
  const task = { title: 'Передзвонити', linked_type: 'customer', linked_id: keys[3], linked_label: BUYER }
  return [...keys, (await owner('POST /api/tasks', task)).body.id]
}

test('no member reads what is hidden from them', async () => {
  const keys = await sellMarked()
  const asks = HIDDEN.map(({ kind, sign, member }, place) => {
    addMember(`reader-${place}`, member)
    return { kind, sign, ask: askAs(`reader-${place}`) }
  })
  const owner = askAs('owner')
  const found = new Set<string>()
  const told = new Set<string>()
  async function tryOut(address: string, name: string) {
    const { text } = await owner(address)
    for (const { kind, sign, ask } of asks) {
      // Where even the owner does not see the mark there is nothing to hide, so the member is not
      // asked.
      if (!text.includes(sign)) continue
      told.add(`${name} ${kind}`)
      if ((await ask(address)).text.includes(sign)) found.add(`${name} tells ${kind}`)
    }
  }
  for (const one of ROUTES) {
    if (one.method !== 'GET' || one.isPublic || one.url.startsWith('/api/admin/')) continue
    // Each key is tried in each route, whatever kind of record it belongs to. With seven keys and
    // two queries, a route with a key and a query is read at 14 addresses.
    for (const key of one.url.includes(':') ? keys : [''])
      for (const query of one.query ? ['', `?period=all&marketplace=all&sku=${SKU}`] : [''])
        await tryOut(nameOf(one).replace(/:\w+/g, String(key)) + query, nameOf(one))
  }
  expect([...found]).toEqual([])
  // At least 26 pairs of route and kind must show a mark to the owner. Lowering this number
  // weakens the test above it.
  expect(told.size, 'places where the owner reads it').toBeGreaterThan(25)
}, 300_000)
