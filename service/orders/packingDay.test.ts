import { expect, test, vi } from 'vitest'
import type { ChangedMeanwhile } from '@/core/seen'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import type { OrderDetail } from '@/orders/order'
import type { PickMarks, PickPageRecord } from '@/orders/pickList'
import { type Boxes, boxOf, checkPacked, isUnchecked, parcelsOnPage } from '@/orders/pickPage/boxes'
import { countMarks, NO_MARKS, withMarks, withoutSent } from '@/orders/pickPage/marks'
import { hasSameOrders, ordersToPack, type PickedParcel, withOrder } from '@/stock/scan/pickedParcel'
import { clock } from '../core/clock'
import { faultsOfLives, type Pick } from '../lives'
import { startTestService } from '../testService'
import { markLabelsPrinted, type OrderFacts } from './orderFacts'

// Two packers with scanners, two with the storekeeper's link on their phones, and the owner, who cancels, joins and readdresses
// meanwhile. The test keeps its own account of the boxes. More lives: `LIVES=500 LIFE=1000`.

const { askAs, askAsStranger, inStore } = startTestService()
const ask = askAs('owner')
const orderOf = (id: number) => inStore((store) => store.order.get(id)) ?? expect.fail('the order is gone')
const isOpen = (order: OrderFacts) => !isCanceledStatus(order.status)

// Where the packers' browsers find themselves.
vi.stubGlobal('window', new EventTarget())
vi.stubGlobal('location', new URL('http://localhost/'))
vi.stubGlobal('fetch', async (address: string, { method = 'GET', body }: RequestInit = {}) => {
  const answer = await ask(`${method} ${address}`, body ? JSON.parse(String(body)) : undefined)
  return Response.json(answer.body, { status: answer.status })
})

/** What stands among the packed ones: the number on its label, none until that is printed, and whose goods lie in it. */
interface Box {
  ttn: string
  orders: number[]
}
interface Day {
  ids: readonly number[]
  pile: Box[]
  faults: string[]
}
interface Person {
  act: (day: Day, pick: Pick) => Promise<string | null>
  /** Ends what he has begun, as told. */
  end: (day: Day) => Promise<void>
}

/** Somebody takes this box for finished, and nothing has told him otherwise. */
function putDown(day: Day, box: Box, laidIn: readonly number[] = []) {
  // What stood there for these orders is opened again.
  const others = day.pile.filter(({ orders }) => !orders.some((id) => box.orders.includes(id)))
  // Its label may have come later than the goods.
  const there = others.find((one) => laidIn.some((id) => one.orders.includes(id)) && ['', box.ttn].includes(one.ttn))
  if (laidIn.length > 0 && !there) day.faults.push(`no box of ${box.ttn} is there to lay ${box.orders} into`)
  const orders = [...(there?.orders ?? []), ...box.orders]
  day.pile = [...others.filter((one) => one !== there), { ttn: labelFor(box.ttn), orders }]
}
const labelFor = (ttn: string) => (inStore((store) => store.order.find('ttn', ttn))?.ttn_printed ? ttn : '')
const isPackedBySomebody = (ids: readonly number[]) => ids.some((id) => orderOf(id).packed_at)

/** With a scanner, in a browser of his own. */
async function packer(): Promise<Person> {
  vi.resetModules()
  const { packOrder } = await import('@/orders/orderWrites')
  const { lookInside } = await import('@/stock/scan/pickedParcel')
  const { rereadOrder } = await import('@/orders/orderData')
  let parcel: PickedParcel | undefined

  async function open(id: number) {
    const order = await rereadOrder(id)
    if (order.packed_at || isCanceledStatus(order.status)) return null
    parcel = await lookInside({ seen: [order], laidIn: [] })
    return `opens ${id}`
  }
  async function press(day: Day) {
    if (!parcel) return null
    const now = await lookInside(parcel)
    if (!hasSameOrders(now, parcel)) {
      parcel = now
      return 'hears of other orders'
    }
    const box = { ttn: parcel.seen[0].ttn, orders: ordersToPack(parcel).map(({ id }) => id) }
    const laidIn = parcel.laidIn.map(({ id }) => id)
    const packedBefore = parcel.seen.flatMap(({ id, packed_at }) => (packed_at ? id : []))
    if (box.orders.length === 0) {
      parcel = undefined
      return 'gives up'
    }
    const isTwice = isPackedBySomebody(box.orders.filter((id) => !packedBefore.includes(id)))
    for (const one of ordersToPack(parcel))
      try {
        await packOrder(one)
        parcel = withOrder(parcel, { ...one, packed_at: 'now' })
      } catch (problem) {
        if ((problem as Error).name !== 'Error' || !('now' in (problem as ChangedMeanwhile))) throw problem
        parcel = withOrder(parcel, (problem as ChangedMeanwhile<OrderDetail>).now)
        return `hears: ${(problem as Error).message.slice(48, 130)}`
      }
    parcel = undefined
    if (isTwice) day.faults.push(`${box.orders} is packed twice, and nobody is told`)
    putDown(day, box, laidIn)
    return `packs ${box.orders} as ${box.ttn}`
  }
  return {
    act: (day, pick) => (parcel ? press(day) : open(pick(day.ids))),
    async end(day) {
      for (let tries = 0; parcel && tries < 9; tries++) await press(day)
    },
  }
}

/** With the storekeeper's link on a phone. */
function storekeeper(address: string): Person {
  let list: PickPageRecord | undefined
  let marks: PickMarks = NO_MARKS
  let boxes: Boxes = {}
  const begun = new Set<number>()
  const waiting: { box: Box; laidIn: number[] }[] = []

  async function exchange(day: Day): Promise<string> {
    if (!isUnchecked(marks, boxes) && countMarks(marks) > 0) {
      const isTwice = waiting.find(({ box }) => isPackedBySomebody(box.orders))
      if (isTwice) day.faults.push(`${isTwice.box.orders} is packed twice, and no phone is told`)
      list = (await askAsStranger(`POST ${address}`, marks)).body as PickPageRecord
      marks = withoutSent(marks, marks)
      for (const { box, laidIn } of waiting.splice(0)) putDown(day, box, laidIn)
      return 'sends'
    }
    const now: PickPageRecord = (await askAsStranger(`GET ${address}`)).body
    list = now
    if (countMarks(marks) === 0) return 'looks'
    const found = checkPacked(now.orders, marks, boxes)
    boxes = found.boxes
    marks = withoutSent(marks, { packed: found.refused, taken: {} })
    const refused = waiting.filter(({ box }) => box.orders.some((id) => found.refused[id]))
    for (const one of refused) waiting.splice(waiting.indexOf(one), 1)
    for (const one of found.beaten) begun.add(one)
    return countMarks(marks) > 0 ? exchange(day) : 'hears that others were faster'
  }
  function press(pick: Pick) {
    if (!list) return null
    const { orders } = withMarks(list, marks)
    const parcel = pick(parcelsOnPage(orders, begun, boxes))
    if (parcel.packed || parcel.canceled) return null
    const inBox = orders.flatMap(({ id, packed }) => (packed && parcel.orders.includes(id) ? id : []))
    const toPack = parcel.orders.filter((id) => !inBox.includes(id))
    boxes = { ...boxes, ...Object.fromEntries(parcel.orders.map((id) => [id, boxOf(parcel)])) }
    marks = { ...marks, packed: { ...marks.packed, ...Object.fromEntries(toPack.map((id) => [id, true])) } }
    waiting.push({ box: { ttn: parcel.ttn, orders: toPack }, laidIn: inBox })
    return `presses ${toPack}`
  }
  return {
    act: (day, pick) => pick([() => exchange(day), () => press(pick)])() as Promise<string>,
    end: async (day) => void (await exchange(day)),
  }
}

type Step = (order: OrderFacts, other: OrderFacts) => Promise<string | null>
const asking =
  (what: string, address: string, body?: object): Step =>
  async ({ id }) =>
    (await ask(address.replace(':id', String(id)), body)).status < 400 ? `${what} ${id}` : null
const printLabel: Step = async ({ id, ttn }) => {
  if (!ttn) return null
  inStore((store, at) => markLabelsPrinted(store, [ttn], at))
  return `prints ${id}`
}
const join: Step = (order, { id, ttn }) =>
  ttn && ttn !== order.ttn
    ? asking(`joins ${id} with`, 'PATCH /api/orders/:id/ttn', { ttn })(order, order)
    : Promise.resolve(null)
const OWNER: Step[] = [
  join,
  printLabel,
  printLabel,
  asking('makes the waybill of', 'POST /api/orders/:id/np-auto'),
  asking('makes the waybill of', 'POST /api/orders/:id/np-auto'),
  asking('takes the waybill off', 'DELETE /api/orders/:id/ttn'),
  (order, other) =>
    isOpen(order)
      ? asking('cancels', 'PATCH /api/orders/:id/status', { status: 'canceled' })(order, other)
      : asking('restores', 'PATCH /api/orders/:id/status', { status: 'received' })(order, other),
]
const owner: Person = {
  act: ({ ids }, pick) => pick(OWNER)(orderOf(pick(ids)), orderOf(pick(ids))),
  end: async () => {},
}

/** Whatever counts as packed is there, under its number, with all that belongs into it and nothing else. */
function wrongBoxes({ ids, pile }: Day): string[] {
  return ids.map(orderOf).flatMap((order) => {
    if (!order.packed_at || !isOpen(order)) return []
    const inside = ids.map(orderOf).filter((one) => one.id === order.id || (order.ttn && one.ttn === order.ttn))
    const wanted = inside.filter(isOpen)
    // The rest is still to come, and the lists say so.
    const there = wanted.filter(({ packed_at }) => packed_at).map(({ id }) => id)
    const found = pile.filter(({ orders }) => orders.includes(order.id))
    const [box] = found
    if (!box || found.length > 1) return [`${order.id} lies in ${found.length} boxes`]
    const isRight = box.orders.toSorted().join() === there.toSorted().join()
    if (!isRight) return [`the box of ${order.id} has ${box.orders} in place of ${there}`]
    return box.ttn && box.ttn !== order.ttn ? [`the box of ${order.id} bears ${box.ttn} in place of ${order.ttn}`] : []
  })
}

async function enter(phone: string): Promise<number> {
  const customer = { first_name: 'Олена', last_name: 'Ткач', phone }
  const sale = { shop_id: 1, items: [{ sku: 'TK-450', qty: 1, price: 500 }], address: 'Київ, відділення №2' }
  return (await ask('POST /api/manual/orders', { ...sale, payment_option: 'Накладений платіж', customer })).body.id
}

async function live(life: number, pick: Pick): Promise<string | null> {
  clock.restart()
  const phones = [1, 1, 2, 2].map((buyer) => `+38067${7_000_000 + life * 10 + buyer}`)
  const ids: number[] = []
  for (const phone of phones) ids.push(await enter(phone))
  const link = await ask('POST /api/pick-links', { orders: ids.map((id) => ({ id, marketplace: 'manual' })) })
  const address = new URL(link.body.url).pathname.replace('/pick/', '/api/pick/')
  const day: Day = { ids, pile: [], faults: [] }
  const people: [string, Person][] = [
    ['owner', owner],
    ['packer 1', await packer()],
    ['packer 2', await packer()],
    ['phone 1', storekeeper(address)],
    ['phone 2', storekeeper(address)],
  ]
  const story: string[] = []
  const tell = (faults: string[]) =>
    `life ${life} (${ids}):\n  ${[...story, ...faults.map((one) => `! ${one}`)].join('\n  ')}`
  for (let steps = 0; steps < 40; steps++) {
    const [name, person] = pick(people)
    const step = await person.act(day, pick)
    if (step) story.push(`${name} ${step}`)
    const faults = [...day.faults, ...wrongBoxes(day)]
    if (faults.length > 0) return tell(faults)
  }
  for (const [name, person] of people) {
    story.push(`${name} ends`)
    await person.end(day)
    const faults = [...day.faults, ...wrongBoxes(day)]
    if (faults.length > 0) return tell(faults)
  }
  return null
}

test('each box is packed once, with what belongs into it, or somebody is told', async () => {
  expect(await faultsOfLives(live)).toBe('')
}, 600_000)
