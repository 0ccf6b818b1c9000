import { expect, test } from 'vitest'
import type { ManualProductRecord } from '@/catalogue/manualProduct'
import type { BatchRecord } from '@/stock/stock'
import { clock } from '../core/clock'
import { kyivDay } from '../core/days'
import { choices, FIRST_LIFE, LIVES, type Pick } from '../lives'
import { changeStatus } from '../orders/orderFacts'
import { startTestService } from '../testService'
import { piecesIn } from './batchFacts'
import { cardsOf } from './cardFacts'
import { addCard } from './cardLinks'
import { kitsAvailable } from './kitFacts'
import { ensureRow, setStock } from './stockFacts'

// Goods are bought, sold, counted, written off, put into kits and given other articles, in any order. After each step the
// stock holds what lies on the shelf. More lives than these: `LIVES=500 LIFE=1000 npx vitest run goodsLife`.

const STEPS = 18

const service = startTestService()
const { inStore } = service
const ask = service.askAs('owner')

type Goods = 'tea' | 'mug' | 'box'
type Pieces = Partial<Record<Goods, number>>
interface Shelf {
  pieces: Record<Goods, number>
  /** The article that the goods have by now. */
  articles: Record<Goods, string>
  kit: string
  inKit: Pieces | null
  sold: { id: number; took: Pieces }[]
  /** The box is an own product of two ФОПи; this one is changed. */
  productId: number
}
const times = (pieces: Pieces, count: number): Pieces =>
  Object.fromEntries(Object.entries(pieces).map(([goods, qty]) => [goods, qty * count]))
function move({ pieces }: Shelf, moved: Pieces, sign: 1 | -1) {
  for (const [goods, qty] of Object.entries(moved)) pieces[goods as Goods] += sign * qty
}

async function begin(life: number): Promise<Shelf> {
  const articles = { tea: `tea${life}`, mug: `mug${life}`, box: `box${life}` }
  inStore((store, at) => {
    const card = { shop_id: 1, price: 90 }
    for (const marketplace of ['prom', 'rozetka'])
      addCard(store, { ...card, marketplace, sku: articles.tea, name: 'Чай', qty: 10 }, at)
    addCard(store, { ...card, marketplace: 'prom', sku: articles.mug, name: 'Чашка', qty: 4 }, at)
  })
  const box = { name_uk: 'Коробка', sku: articles.box, qty: 2, price: 100, cost_price: 40 }
  const productId = (await ask('POST /api/manual/products', box)).body.id
  await ask('POST /api/manual/products', { ...box, shop_id: 2, price: 120 })
  return { pieces: { tea: 10, mug: 4, box: 2 }, articles, kit: `kit${life}`, inKit: null, sold: [], productId }
}

/** Changes the shelf too, unless it is refused. */
type Step = (shelf: Shelf, goods: Goods, pick: Pick) => Promise<unknown>

async function tried(address: string, body?: unknown) {
  const answer = await ask(address, body)
  expect(answer.status, `${address}: ${answer.text.slice(0, 300)}`).toBeLessThan(500)
  return answer.status < 400 ? answer : null
}
const arriving =
  (address: string, bodyOf: (sku: string, qty: number) => object): Step =>
  async (shelf, goods, pick) => {
    const qty = pick([1, 2, 3])
    if (await tried(address, bodyOf(shelf.articles[goods], qty))) move(shelf, { [goods]: qty }, 1)
  }
async function sell(shelf: Shelf, sku: string, qty: number, took: Pieces) {
  const answer = await tried('POST /api/manual/orders', { items: [{ sku, qty, price: 90 }] })
  if (!answer) return
  shelf.sold.push({ id: answer.body.id, took })
  move(shelf, took, -1)
}

async function changeBox({ productId, articles }: Shelf, changes: object) {
  const products: ManualProductRecord[] = (await ask('GET /api/manual/products')).body.items
  const product = { ...products.find(({ id }) => id === productId), ...changes }
  const isChanged = await tried(`PATCH /api/manual/products/${productId}`, product)
  if (isChanged && product.sku) articles.box = product.sku
  return isChanged
}

const STEPS_OF_GOODS: Record<string, Step> = {
  sell: (shelf, goods, pick) => {
    const qty = pick([1, 2, 3])
    return sell(shelf, shelf.articles[goods], qty, { [goods]: qty })
  },
  sellKit: async (shelf, _goods, pick) => {
    const qty = pick([1, 2])
    if (shelf.inKit) await sell(shelf, shelf.kit, qty, times(shelf.inKit, qty))
  },
  cancel: async (shelf, _goods, pick) => {
    if (shelf.sold.length === 0) return
    const order = pick(shelf.sold)
    shelf.sold = shelf.sold.filter((one) => one !== order)
    inStore((store, at) => store.order.where('id', order.id).map((one) => changeStatus(store, one, 'canceled', at)))
    move(shelf, order.took, 1)
  },
  count: async ({ pieces, articles }, goods, pick) => {
    const qty = pick([0, 3, 8])
    if (await tried('POST /api/master-stock/set', { sku: articles[goods], qty })) pieces[goods] = qty
  },
  buy: arriving('POST /api/master-stock/batch', (sku, qty) => ({ sku, qty, cost_price: 33.33 })),
  scan: arriving('POST /api/scan/intake', (sku, qty) => ({ items: [{ sku, qty }] })),
  receive: arriving('POST /api/accounting/receipts', (sku, qty) => ({
    supplier_name: 'Тест',
    doc_date: kyivDay(clock.now()),
    lines: [{ sku, qty, unit_cost: 50 }],
  })),
  writeOff: async (shelf, goods) => {
    const [batch]: BatchRecord[] = (await ask(`GET /api/batches?sku=${shelf.articles[goods]}`)).body
    if (batch && (await tried(`POST /api/batches/${batch.id}/write-off`, { qty: 1 }))) move(shelf, { [goods]: 1 }, -1)
  },
  spread: async ({ pieces, articles }, goods) => {
    const batches = [{ qty: pieces[goods], unit_cost: 5 }]
    if (pieces[goods] > 0) await tried('POST /api/master-stock/seed-batches', { sku: articles[goods], batches })
  },
  makeKit: async (shelf, _goods, pick) => {
    const inKit = pick<Pieces>([{ tea: 2, box: 1 }, { mug: 1 }, { tea: 1, mug: 1, box: 2 }])
    const components = Object.entries(inKit).map(([goods, qty]) => ({ sku: shelf.articles[goods as Goods], qty }))
    if (await tried(`${shelf.inKit ? 'PUT' : 'POST'} /api/product-kits`, { sku: shelf.kit, components }))
      shelf.inKit = inKit
  },
  rename: (shelf, _goods, pick) => changeBox(shelf, { sku: `box${shelf.productId}${pick(['', '-2', '-3'])}` }),
  /** Pieces lie under that article already, or are owed. */
  takeArticle: async (shelf, _goods, pick) => {
    const [sku, qty] = [`left${shelf.productId}-${pick([1, 2, 3, 4, 5])}`, pick([-2, 0, 4])]
    const isTaken = inStore((store, at) => {
      if (store.stock.get(sku)) return true
      setStock(store, ensureRow(store, sku).id, qty, { at, source: 'api' })
      return false
    })
    if (!isTaken && (await changeBox(shelf, { sku }))) move(shelf, { box: qty }, 1)
  },
  /** Somebody takes the cup's card for one of the tea, and soon sees it. */
  mistake: async ({ articles }, _goods, pick) => {
    const [card] = inStore((store) => cardsOf(store, articles.mug))
    const tie = (master_sku: string) => tried('POST /api/sku-links', { master_sku, cards: [card] })
    await tie(pick([articles.tea, articles.box]))
    const isHome = pick([true, false]) && (await tie(articles.mug))
    if (!isHome) await tried(`DELETE /api/sku-links/1/prom/${card?.product_id}`)
  },
  /** For a while the box has sizes. */
  sizes: async (shelf, _goods, pick) => {
    const { pieces, articles } = shelf
    if (pieces.box < 0) return
    const small = Math.floor(pieces.box / 2)
    const variations = [
      { size: 'S', sku: `${articles.box}-S`, qty: small },
      { size: 'M', sku: `${articles.box}-M`, qty: pieces.box - small },
    ]
    if (!(await changeBox(shelf, { variations }))) return
    // What was sold before had none: it comes back to the article that it was sold under.
    shelf.sold = shelf.sold.filter(({ took }) => !took.box)
    for (const { sku } of variations) {
      const qty = pick([1, 2])
      await sell(shelf, sku, qty, { box: qty })
    }
    // A kit goes on naming the article without sizes.
    const sku = shelf.inKit?.box ? articles.box : pick([articles.box, `${articles.box}-S`])
    await changeBox(shelf, { variations: [], sku })
  },
}

function expectStockToBeRight({ pieces, articles, kit }: Shelf, steps: readonly string[]) {
  inStore((store) => {
    const rows = Object.values(articles).map((sku) => store.stock.get(sku) ?? expect.fail(`${sku} is gone`))
    expect(Object.fromEntries(rows.map(({ id, qty }) => [id, qty])), steps.join(', ')).toEqual(
      Object.fromEntries(Object.entries(articles).map(([goods, sku]) => [sku, pieces[goods as Goods]])),
    )
    for (const { id, qty, batches } of rows) {
      const told = `${id} after ${steps.join(', ')}`
      expect(piecesIn(batches), told).toBeLessThanOrEqual(Math.max(0, qty ?? 0))
      for (const card of cardsOf(store, id)) expect(card.qty, told).toBe(Math.max(0, qty ?? 0))
      expect(
        store.ledger.where('sku', id).reduce((sum, { delta }) => sum + delta, 0),
        told,
      ).toBe(qty)
    }
    const made = store.kit.get(kit)
    if (made) expect(store.stock.get(kit)?.qty, steps.join(', ')).toBe(kitsAvailable(store, made))
  })
}

test.each(Array.from({ length: LIVES }, (_, place) => FIRST_LIFE + place))(
  'goods live through life %d',
  async (life) => {
    const pick = choices(life)
    const shelf = await begin(life)
    const steps: string[] = []
    while (steps.length < STEPS) {
      const name = pick(Object.keys(STEPS_OF_GOODS))
      const goods = pick<Goods>(['tea', 'mug', 'box'])
      steps.push(`${name} ${goods}`)
      await STEPS_OF_GOODS[name]?.(shelf, goods, pick)
      expectStockToBeRight(shelf, steps)
    }
  },
)
