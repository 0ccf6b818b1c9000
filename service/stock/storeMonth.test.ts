import { expect, test } from 'vitest'
import type { MasterStockRecord } from '@/stock/stock'
import { clock } from '../core/clock'
import { addDays, DAY, kyivDay } from '../core/days'
import { sumOf } from '../core/money'
import { choices, FIRST_LIFE, LIVES, type Pick } from '../lives'
import { goodsCost } from '../orders/orderEconomics'
import { startTestService } from '../testService'

// A store room works for a month: deliveries, sales, parcels that leave or come back, counts, goods that expire. Each
// evening the free pieces, the shelf and its worth are those of a storekeeper who writes down every box himself.

const DAYS = 30
const HOUR = DAY / 24

const service = startTestService()
const { inStore } = service
let ask = service.askAs('owner')
const orderOf = (id: number) => inStore((store) => store.order.get(id)) ?? expect.fail(`Order ${id} is gone`)
async function done(address: string, body?: unknown) {
  const answer = await ask(address, body)
  expect(answer.status, `${address}: ${answer.text.slice(0, 300)}`).toBe(200)
  return answer.body
}
const today = () => kyivDay(clock.now())

/** What came at once, and of it what is free to be sold. */
interface Box {
  sku: string
  cost: number
  until: string | null
  free: number
}
interface Sale {
  id: number
  took: { box: Box; qty: number }[]
  /** Where its pieces are. */
  place: 'shelf' | 'away' | 'taken back'
}
interface Room {
  dated: string
  boxes: Box[]
  sales: Sale[]
}
const isExpired = ({ until }: Box) => until !== null && until < today()
const freeOf = ({ boxes }: Room, sku: string) => sumOf(boxes, (box) => (box.sku === sku ? box.free : 0))
const soldOnShelf = ({ sales }: Room, sku: string) =>
  sumOf(sales, ({ place, took }) =>
    place === 'shelf' ? sumOf(took, ({ box, qty }) => (box.sku === sku ? qty : 0)) : 0,
  )

/** The oldest box first, yet of dated goods what expires first; what has expired is sold last, and thrown away first. */
function take({ boxes }: Room, sku: string, pieces: number, isSold: boolean): Sale['took'] {
  const rank = (box: Box) => `${isExpired(box) === isSold ? 1 : 0}${box.until ?? ''}`
  const took: Sale['took'] = []
  let left = pieces
  for (const box of boxes.filter((one) => one.sku === sku).sort((a, b) => rank(a).localeCompare(rank(b)))) {
    const qty = Math.min(left, box.free)
    if (qty === 0) continue
    box.free -= qty
    left -= qty
    took.push({ box, qty })
  }
  return took
}
function putBack(sale: Sale) {
  sale.place = 'taken back'
  for (const { box, qty } of sale.took) box.free += qty
}

/** Something happens to these goods, where it can. */
type Job = (room: Room, sku: string, pick: Pick) => Promise<unknown> | undefined

async function sell(room: Room, sku: string, qty: number, ending: object) {
  const took = take(room, sku, qty, true)
  const order = { items: [{ sku, qty, price: 500 }], ...ending }
  const { id } = await done('POST /api/manual/orders', order)
  room.sales.push({ id, took, place: 'instant' in ending ? 'away' : 'shelf' })
}
const BUYER = {
  customer: { first_name: 'Ольга', last_name: 'Гай', phone: '+380501234567' },
  np_place: { city_name: 'Львів', warehouse_name: 'Відділення №2' },
}
const AT_COUNTER = { instant: true, pos: true, payment_option: 'Готівка (каса)' }

const JOBS: Record<string, Job> = {
  deliver: async ({ boxes, dated }, sku, pick) => {
    const [qty, cost, until] = [pick([2, 5]), pick([90, 120.5]), sku === dated ? addDays(today(), pick([5, 40])) : null]
    const expiry_rows = until && [{ qty, expires_at: until }]
    await done('POST /api/master-stock/batch', { sku, qty, cost_price: cost, expiry_rows })
    boxes.push({ sku, cost, until, free: qty })
  },
  scan: ({ boxes, dated }, sku, pick) => {
    if (sku === dated) return undefined
    const qty = pick([1, 4])
    boxes.push({ sku, cost: 110, until: null, free: qty })
    return done('POST /api/scan/intake', { items: [{ sku, qty, unit_cost: 110 }] })
  },
  /** A part of what was announced comes. */
  announce: async ({ boxes, dated }, sku) => {
    if (sku === dated) return
    await done('POST /api/incoming', { sku, qty: 6, unit_cost: 105 })
    const [{ id }] = await done('GET /api/incoming')
    await done(`POST /api/incoming/${id}/receive`, { qty: 4 })
    boxes.push({ sku, cost: 105, until: null, free: 4 })
  },
  sell: (room, sku, pick) =>
    freeOf(room, sku) < 3 ? undefined : sell(room, sku, pick([1, 2, 3]), pick([BUYER, BUYER, AT_COUNTER])),
  cancel: ({ sales }) => {
    const sale = sales.find(({ place }) => place === 'shelf')
    if (!sale) return undefined
    putBack(sale)
    return done(`PATCH /api/orders/${sale.id}/status`, { status: 'canceled', reason: 'another' })
  },
  send: async ({ sales }, _sku, pick) => {
    const sale = sales.find(({ id, place }) => place === 'shelf' && !orderOf(id).ttn)
    if (!sale) return
    const crm_note = pick([null, 'comesback'])
    inStore((store) => store.order.where('id', sale.id).map((order) => store.order.put({ ...order, crm_note })))
    await done(`POST /api/orders/${sale.id}/np-auto`)
    await ask(`GET /api/np/print-pdf?ttns=${orderOf(sale.id).ttn}`)
  },
  giveBack: ({ sales }) => {
    const isWithBuyer = ({ parcel, is_handed_over }: ReturnType<typeof orderOf>) =>
      is_handed_over || parcel?.category === 'delivered'
    const sale = sales.find(({ id, place }) => place === 'away' && isWithBuyer(orderOf(id)))
    if (!sale) return undefined
    putBack(sale)
    return done(`POST /api/orders/${sale.id}/customer-return`, { reason: 'Не підійшло', now: true })
  },
  /** Some are missing, or have expired and are thrown away. */
  count: (room, sku, pick) => {
    const expired = sumOf(room.boxes, (box) => (box.sku === sku && isExpired(box) ? box.free : 0))
    const gone = expired || Math.min(freeOf(room, sku), pick([0, 1]))
    take(room, sku, gone, false)
    return done('POST /api/master-stock/set', { sku, qty: freeOf(room, sku) })
  },
  countAll: (room) => {
    const skus = new Set(room.boxes.map(({ sku }) => sku))
    const lines = [...skus].map((sku) => `${sku};${freeOf(room, sku) + soldOnShelf(room, sku)}`)
    const form = new FormData()
    form.set('counts_shelf', 'true')
    form.set('file', new File([['Артикул;Кількість', ...lines].join('\n')], 'shelf.csv'))
    return done('POST /api/manual/import-file', form)
  },
}

/** What has expired before it was sent stays here, and good pieces go into the parcel. */
function replaceExpired(room: Room, sale: Sale) {
  for (const part of sale.took.filter(({ box }) => isExpired(box))) {
    const good = { ...room, boxes: room.boxes.filter((box) => !isExpired(box)) }
    const fresh = take(good, part.box.sku, part.qty, true)
    const pieces = sumOf(fresh, ({ qty }) => qty)
    part.qty -= pieces
    part.box.free += pieces
    sale.took.push(...fresh)
  }
}

/** The carrier has taken some parcels along, and brought others back. */
async function followParcels(room: Room) {
  const { sales } = room
  await done('GET /api/orders/summary')
  for (const sale of sales) {
    const { parcel, ttn } = orderOf(sale.id)
    if (sale.place === 'shelf' && (!parcel || parcel.category === 'created')) replaceExpired(room, sale)
    if (sale.place === 'taken back' || !ttn || parcel?.category === 'created') continue
    if (parcel?.label === 'Повернення отримано відправником') putBack(sale)
    else sale.place = 'away'
  }
}

test.each(Array.from({ length: Math.ceil(LIVES / 30) }, (_, place) => FIRST_LIFE + place))(
  'a store room is in order each evening of month %d',
  async (life) => {
    // The last month's session has ended.
    ask = service.askAs('owner')
    const pick = choices(life)
    const skus = ['lamp', 'vase', 'tea'].map((name) => `${name}-${life}`)
    const room: Room = { dated: skus[2] ?? '', boxes: [], sales: [] }
    for (const [place, sku] of skus.entries()) {
      const cost = 100 + place
      await done('POST /api/manual/products', { name_uk: sku, sku, qty: 20, price: 500, cost_price: cost })
      room.boxes.push({ sku, cost, until: null, free: 20 })
    }
    await done(`PATCH /api/master-stock/${room.dated}/expiry`, { track_expiry: true })

    for (let day = 1; day <= DAYS; day++) {
      const jobs: string[] = []
      for (let hour = 0; hour < 5; hour++) {
        clock.setAhead(clock.ahead() + 1.1 * HOUR)
        await followParcels(room)
        const [name, sku] = [pick(Object.keys(JOBS)), pick(skus)]
        jobs.push(`${name} ${sku}`)
        await JOBS[name]?.(room, sku, pick)
      }
      clock.setAhead(clock.ahead() + DAY - 5.5 * HOUR)
      await followParcels(room)
      const { items } = await done(`GET /api/master-stock?search=-${life}&page_size=200`)
      const rows: MasterStockRecord[] = items.filter(({ sku }: MasterStockRecord) => skus.includes(sku))
      const told = rows.map(({ sku, qty, to_send_qty = 0, stock_value, expired_qty }) => [
        sku,
        { free: qty, shelf: (qty ?? 0) + to_send_qty, worth: Math.round(stock_value ?? 0), expired: expired_qty },
      ])
      const noted = skus.map((sku) => {
        const boxes = room.boxes.filter((box) => box.sku === sku)
        const free = freeOf(room, sku)
        const worth = Math.round(sumOf(boxes, (box) => box.free * box.cost))
        const expired = sumOf(boxes, (box) => (isExpired(box) ? box.free : 0))
        return [sku, { free, shelf: free + soldOnShelf(room, sku), worth, expired }]
      })
      expect(Object.fromEntries(told), `day ${day}: ${jobs.join(', ')}`).toEqual(Object.fromEntries(noted))
      const sold = room.sales.filter(({ place }) => place !== 'taken back')
      const costs = inStore((store) => sold.map(({ id }) => [id, goodsCost(store, orderOf(id))]))
      const paid = sold.map(({ id, took }) => [id, sumOf(took, ({ box, qty }) => box.cost * qty)])
      expect(costs, `day ${day}: ${jobs.join(', ')}`).toEqual(paid)
    }
  },
  120_000,
)
