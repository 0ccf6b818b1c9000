import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { storeOf } from '../core/facts'
import { linkCard } from '../stock/cardLinks'
import { ensureRow, setStock } from '../stock/stockFacts'
import { startTestService } from '../testService'

// The page at /api/ is what integrators copy from: each of its examples is sent as it stands there.

const { records, askAs, askAsStranger } = startTestService()
const page = readFileSync(new URL('../../src/site/reference/integratorApi.md', import.meta.url), 'utf8')

/** The goods and the order that the examples name, as they are before them. */
records.change((open) => {
  const store = storeOf(open, DEMO_ACCOUNTS.owner)
  const at = clock.now().toISOString()
  for (const [sku, qty] of [
    ['TS-001', 14],
    ['BAG-02', 3],
  ] as const) {
    ensureRow(store, sku, { name: sku })
    setStock(store, sku, qty, { at, source: 'manual_edit' })
  }
  for (const card of store.listing.where('sku', 'CHL-15').slice(0, 2)) linkCard(store, card, 'BAG-02', at)
  const order = store.order
    .all()
    .find((one) => one.marketplace === 'prom' && one.shop_id === 1 && one.status === 'received' && !one.ttn)
  if (order) store.order.put({ ...order, order_id: '371204586' })
})

interface Example {
  address: string
  headers: Record<string, string>
  body: unknown
  answer: unknown
}

/** A part of the page: the request of its `curl` line, else of its heading, and the answer that it shows. */
function exampleIn(part: string): Example {
  const [heading = ''] = part.split('\n')
  const blocks = [...part.matchAll(/```\n([\s\S]*?)```/g)].map(([, code = '']) => code)
  const curl = blocks.find((code) => code.startsWith('curl'))?.replaceAll('\\\n', '') ?? ''
  const [method = '', path = ''] = heading.split(' ')
  const sample = blocks.find((code) => code.startsWith('{'))
  const sent = /-d '(.*)'/.exec(curl)?.[1]
  return {
    address: `${/-X (\w+)/.exec(curl)?.[1] ?? (curl ? 'GET' : method)} ${/\{\{origin\}\}([^\s"]+)/.exec(curl)?.[1] ?? path}`,
    headers: Object.fromEntries([...curl.matchAll(/-H "([\w-]+): ([^"]*)"/g)].map(([, name, value]) => [name, value])),
    body: sent && JSON.parse(sent),
    answer: sample && JSON.parse(sample),
  }
}
const examples = page
  .split(/\n(?:::: |## |:::\n)/)
  .filter((part) => part.includes('curl') || (part.startsWith('GET ') && part.includes('```')))
  .map(exampleIn)

/** Every field with the kind of its value; of a list, its first item. Null and an empty list say nothing of a kind. */
function formOf(value: unknown): unknown {
  if (Array.isArray(value)) return value.length > 0 ? [formOf(value[0])] : expect.any(Array)
  if (typeof value !== 'object' || value === null) return value === null ? expect.anything() : typeof value
  return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, formOf(part)]))
}

test('the page has nine examples', () => expect(examples).toHaveLength(9))

test.each(examples)('$address answers as the page says', async ({ address, headers, body, answer }) => {
  const { body: made } = await askAs('owner')('POST /api/api-keys', { name: 'BAS', scopes: 'write' })
  const sent = { authorization: `Bearer ${made.key}`, ...headers, Authorization: `Bearer ${made.key}` }
  const got = await askAsStranger(address, body, sent)
  expect(got.status).toBe(200)
  const isForeseen = /^POST .*(status|stock|cost)$/.test(address)
  if (isForeseen) expect(got.body).toEqual(answer)
  else if (answer) expect(formOf(got.body)).toEqual(formOf(answer))
})
