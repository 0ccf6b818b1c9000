import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { commonBeside, type Store, storeOf } from './facts'
import { remembering, rememberingLast } from './remembered'
import { type Collection, Records } from './store'

interface Order {
  id: number
  shop_id: number
  note?: string
}
interface Shelf {
  order: Collection<Order>
  shop: Collection<{ id: number; name: string }>
  card: Collection<{ id: string; order: number; price: number }>
}
const shelf = (store: Store) => store as unknown as Shelf

const folder = mkdtempSync(path.join(tmpdir(), 'kordyx-remembered-'))
const records = new Records(path.join(folder, 'test.db'), { now: Date.now })
afterAll(() => {
  records.close()
  rmSync(folder, { recursive: true })
})
const change = <R>(work: (store: Store) => R) => records.change((open) => work(storeOf(open, 1)))

let reckoned: number[] = []
const tell = (store: Store, { id, shop_id }: Order) => {
  reckoned.push(id)
  const { shop, card } = shelf(store)
  return [`${id} ${shop.get(shop_id)?.name} ${card.where('order', id).map(({ price }) => price)}`]
}
const remembered = remembering(tell)
/** Which orders were reckoned anew. */
function look(store: Store) {
  reckoned = []
  const orders = shelf(store).order.all()
  const told = remembered(store, orders)
  const anew = [...reckoned]
  expect(told).toEqual(orders.flatMap((one) => tell(store, one)))
  return anew
}

test('only what a change concerns is reckoned anew, and nothing old is ever told', () => {
  change((store) => {
    const { order, shop, card } = shelf(store)
    for (const id of [1, 2, 3]) order.put({ id, shop_id: id === 3 ? 20 : 10 })
    shop.put({ id: 10, name: 'Перший' })
    card.put({ id: 'a', order: 1, price: 100 })
  })
  const steps: [(shelf: Shelf) => unknown, number[]][] = [
    [() => {}, [1, 2, 3]],
    [() => {}, []],
    [({ order }) => order.put({ id: 2, shop_id: 10, note: 'x' }), [2]],
    [({ shop }) => shop.put({ id: 20, name: 'Другий' }), [3]],
    [({ card }) => card.put({ id: 'a', order: 1, price: 90 }), [1]],
    // Into the view of another order, and out of it.
    [({ card }) => card.put({ id: 'a', order: 2, price: 90 }), [1, 2]],
    [({ card }) => card.remove('a'), [2]],
    [({ order }) => order.remove(1), []],
    [({ order }) => order.put({ id: 1, shop_id: 20 }), [1]],
  ]
  for (const [step, anew] of steps) {
    change((store) => step(shelf(store)))
    expect(change(look)).toEqual(anew)
  }
})

test('what a refused request has seen of its own writes is forgotten', () => {
  const refused = () =>
    change((store) => {
      shelf(store).shop.put({ id: 20, name: 'Ніколи' })
      expect(look(store)).toEqual([3, 1])
      throw new Error('refused')
    })
  expect(refused).toThrow('refused')
  expect(change(look)).toEqual([3, 1])
})

test('who writes while he reckons fails at once', () => {
  const writing = remembering((store, one: Order) => [shelf(store).order.put(one)])
  expect(() => change((store) => writing(store, shelf(store).order.all()))).toThrow('not a function')
})

test('the last answer holds until something else is asked or anything behind it has changed', () => {
  const common = (store: Store) => shelf(commonBeside(store) as unknown as Store)
  let turns = 0
  const names = rememberingLast((store, word: string) => {
    turns++
    return [shelf(store), common(store)].flatMap(({ shop }) => shop.all().map(({ name }) => word + name))
  })
  const steps: [string, (store: Store) => unknown, number][] = [
    ['a', () => {}, 1],
    ['a', (store) => shelf(store).order.put({ id: 9, shop_id: 10 }), 0],
    ['b', () => {}, 1],
    ['b', (store) => shelf(store).shop.put({ id: 10, name: 'Інший' }), 1],
    ['b', (store) => common(store).shop.put({ id: 1, name: 'Спільний' }), 1],
    ['b', () => {}, 0],
  ]
  for (const [word, step, anew] of steps) {
    turns = 0
    // Within the change that writes, and after it.
    const within = change((store) => {
      step(store)
      return names(store, word)
    })
    expect(turns).toBe(anew)
    expect(change((store) => names(store, word))).toEqual(within)
  }
  expect(change((store) => names(store, ''))).toEqual(expect.arrayContaining(['Інший', 'Спільний']))
  expect(records.change((open) => names(storeOf(open, 2), ''))).toEqual(['Спільний'])
})
