import { createHmac } from 'node:crypto'
import { expect, test } from 'vitest'
import { channelOf } from '@/core/vocab/channels'
import { clock } from '../core/clock'
import { MINUTE } from '../core/days'
import { commonOf } from '../core/facts'
import type { OrderFacts } from '../orders/orderFacts'
import { startTestService } from '../testService'
import type { IntegratorOrder } from './records'
import { sharedStatus } from './statuses'

const { records, askAs, askAsStranger, inStore, forgetDroppers } = startTestService()
forgetDroppers()
const owner = askAs('owner')
const SKU = 'TK-450'

const wait = (minutes: number) => clock.setAhead(clock.ahead() + minutes * MINUTE)

async function newKey() {
  const { body } = await owner('POST /api/api-keys', { name: 'BAS', scopes: 'write' })
  return (address: string, sent?: unknown, headers = {}) =>
    askAsStranger(address.replace(' ', ' /api/v1'), sent, { authorization: `Bearer ${body.key}`, ...headers })
}

const letters = () =>
  records
    .change((open) =>
      commonOf(open)
        .letter.all()
        .filter(({ kind }) => kind === 'webhook'),
    )
    .toSorted((a, b) => a.id - b.id)

/** An accounting program that follows the page's recipe. */
class Program {
  readonly orders = new Map<string, IntegratorOrder>()
  #newest = clock.now().toISOString()
  #batch = 0
  readonly #ask: Awaited<ReturnType<typeof newKey>>
  constructor(ask: Awaited<ReturnType<typeof newKey>>) {
    this.#ask = ask
  }

  async readOrders() {
    const since = new Date(Date.parse(this.#newest) - 10 * MINUTE).toISOString()
    let cursor: string | null = ''
    while (cursor !== null) {
      const { body } = await this.#ask(`GET /orders?limit=3&updated_since=${since}${cursor && `&cursor=${cursor}`}`)
      for (const order of body.data as IntegratorOrder[]) {
        this.orders.set([order.marketplace, order.id, order.shop_id].join(), order)
        if (order.updated_at > this.#newest) this.#newest = order.updated_at
      }
      cursor = body.next_cursor
    }
  }

  /** Goods have come in. Whatever is no answer is asked again with the same number. */
  async receive(pieces: number, note: string) {
    const headers = { 'idempotency-key': `batch-${++this.#batch}` }
    const send = () => this.#ask('POST /stock', { items: [{ sku: SKU, delta: pieces, note }] }, headers)
    while ((await send()).status !== 200);
  }
}

const soldPieces = (order: OrderFacts) =>
  order.stock_deducted ? order.lines.reduce((sum, line) => sum + (line.sku === SKU ? line.quantity : 0), 0) : 0

test('a day of exchange misses nothing and doubles nothing', { timeout: 120_000 }, async () => {
  const ask = await newKey()
  await ask('POST /webhooks', { url: 'https://example.com/kordyx', events: ['order.created'] })
  const state = () =>
    inStore(({ order, stock }) => ({
      ids: new Set(order.all().map(({ id }) => id)),
      left: stock.get(SKU)?.qty ?? 0,
      sold: order.all().reduce((sum, one) => sum + soldPieces(one), 0),
    }))
  const before = state()
  const begun = clock.now().toISOString()
  const program = new Program(ask)
  const { body: list } = await owner('GET /api/orders/list?marketplace=prom&period=30d&status=pending&page_size=60')
  const waiting: number[] = list.items.map(({ id }: { id: number }) => id)
  for (let round = 0; round < 288; round++) {
    wait(5)
    if (round % 12 === 0) await owner('POST /api/sync/all')
    const id = round % 7 === 0 && waiting.pop()
    if (id) await owner(`PATCH /api/orders/${id}/status`, { status: 'received' })
    if (round % 36 === 0) await program.receive(2, round % 72 === 0 ? 'timeout' : 'прихід')
    await program.readOrders()
  }

  const after = state()
  const changed = inStore(({ order }) => order.all().filter((one) => one.date_modified > begun))
  const keyOf = (one: OrderFacts) => [channelOf(one.marketplace), one.order_id, one.shop_id].join()
  const isKnown = (one: OrderFacts) => program.orders.get(keyOf(one))?.status === sharedStatus(one)
  expect(changed.length).toBeGreaterThan(30)
  expect(changed.filter((one) => !isKnown(one))).toEqual([])
  expect(after.left).toBe(before.left + 8 * 2 - (after.sold - before.sold))

  const arrived = inStore(({ order }) =>
    order
      .all()
      .filter(({ id }) => !before.ids.has(id))
      .map(({ order_id }) => order_id),
  )
  const told = letters().map(({ text }) => JSON.parse(text.split('\n\n')[1] ?? '').data.id)
  expect(told.toSorted()).toEqual(arrived.toSorted())
})

test('an event is signed, and tried seven times where nobody takes it', async () => {
  const ask = await newKey()
  for (const { id } of (await ask('GET /webhooks')).body.data) await ask(`DELETE /webhooks/${id}`)
  // The parcels on their way would change the status of further orders.
  inStore(({ parcelTrip }) => parcelTrip.all().forEach(({ id }) => void parcelTrip.remove(id)))
  const { data } = (await ask('POST /webhooks', { url: 'https://example.com/refused' })).body
  const order = inStore((store) =>
    store.order.all().find((one) => one.marketplace === 'prom' && one.status === 'received'),
  )
  const seen = letters().length
  await owner(`PATCH /api/orders/${order?.id}/status`, { status: 'delivered' })
  wait(24 * 60)
  await ask('GET /me')
  const sent = letters().slice(seen)
  const [first] = sent
  const minutesAfter = sent.map(({ sent_at }) => (Date.parse(sent_at) - Date.parse(first?.sent_at ?? '')) / MINUTE)
  expect(minutesAfter).toEqual([0, 1, 6, 21, 81, 261, 981])
  expect(new Set(sent.map(({ text }) => text)).size).toBe(1)
  const [headers = '', body = ''] = first?.text.split('\n\n') ?? []
  expect(headers).toContain(`sha256=${createHmac('sha256', data.secret).update(body).digest('hex')}`)
  expect(JSON.parse(body)).toMatchObject({
    event: 'order.status_changed',
    data: { id: order?.order_id, status: 'done' },
  })

  const known = await ask('GET /webhooks')
  expect(known.body.data).toMatchObject([
    { failed_attempts: 7, last_success_at: null, last_error: 'Приймач відповів 500' },
  ])
  expect(known.text).not.toContain(data.secret)
  expect((await ask(`POST /webhooks/${data.id}/test`)).body.data).toMatchObject({ event: 'ping', delivered: false })
})

test.each([
  'http://example.com/hook',
  'https://localhost/hook',
  'https://kordyx/hook',
  'https://127.1/hook',
  'https://0x7f000001/hook',
  'https://192.168.0.7/hook',
  'https://169.254.169.254/latest',
  'https://[::1]/hook',
  'https://[::ffff:10.0.0.1]/hook',
  'https://printer.local/hook',
  'https://me:secret@example.com/hook',
  'ftp',
])('%s gets no webhook', async (url) => {
  const answer = await (await newKey())('POST /webhooks', { url })
  expect([answer.status, answer.body.error?.code]).toEqual([422, 'validation_error'])
})

test('who has lost his key is told of nothing more', async () => {
  const revoke = async () => {
    const { items } = (await owner('GET /api/api-keys')).body
    for (const { id } of items) await owner(`DELETE /api/api-keys/${id}`)
  }
  await revoke()
  await (await newKey())('POST /webhooks', { url: 'https://example.com/former' })
  await revoke()
  expect((await (await newKey())('GET /webhooks')).body.data).toEqual([])
})

test('an account has five webhooks at most', async () => {
  const ask = await newKey()
  const statuses: number[] = []
  for (let count = 0; count < 6; count++)
    statuses.push((await ask('POST /webhooks', { url: 'https://example.com/' })).status)
  expect(statuses.at(-1)).toBe(422)
  expect((await ask('GET /webhooks')).body.data).toHaveLength(5)
})
