import { normKey } from '@/core/format'
import { DROPSHIP_DEFAULTS } from '@/dropship/dropper'
import type { Store } from '../core/facts'
import { attempt } from '../core/refusal'
import { seal } from '../core/secrets'
import type { Seed } from '../core/seed'
import { visibleRows } from '../stock/stockFacts'
import { npCityByName, usualBranch } from '../waybills/npDirectory'
import { balanceOf, book, payOut, requestPayout } from './balanceFacts'
import { addLink, type DropperLinkFacts, dropperPrice, type LinkSettings } from './linkFacts'
import { confirmOrder, placeOrder, reportPaid } from './orderFacts'
import { moveDueParcels, setSupplierFault } from './parcelFacts'

const BUYERS = [
  ['Савченко Ірина', 'Львів'],
  ['Мороз Андрій', 'Одеса'],
  ['Кравець Наталія', 'Київ'],
  ['Лисенко Богдан', 'Дніпро'],
  ['Гуменюк Софія', 'Харків'],
  ['Павлюк Тарас', 'Київ'],
  ['Руденко Вікторія', 'Біла Церква'],
  ['Остапчук Максим', 'Львів'],
  ['Данилюк Христина', 'Одеса'],
  ['Яремчук Олег', 'Харків'],
  ['Білоус Дарина', 'Дніпро'],
] as const

/** How far an order came. `failed`: Nova Poshta refused its waybill; `returned`: the buyer refused the parcel. */
type Fate = 'new' | 'reported' | 'sent' | 'failed' | 'returned' | 'our_fault'

interface DemoDropper {
  settings: Partial<LinkSettings> & { name: string }
  /** Days ago, oldest first; `sent` unless another fate is named. */
  orders: readonly (number | readonly [number, Fate])[]
}

const DROPPERS: readonly DemoDropper[] = [
  {
    settings: { name: 'Марина · Instagram', ship_mode: 'seller', cod_fee_pct: 0.5 },
    orders: [40, 34, 29, [25, 'returned'], 21, 17, 14, [12, 'our_fault'], 11, 6, 4, 2, 1, [0.1, 'new']],
  },
  {
    settings: { name: 'Затишний дім', prepay_required: true },
    orders: [
      33,
      27,
      20,
      [15, 'returned'],
      9,
      5,
      2,
      [1.1, 'failed'],
      [0.9, 'reported'],
      [0.1, 'reported'],
      [0.05, 'new'],
    ],
  },
  {
    settings: { name: 'Тарас · TikTok', ship_mode: 'seller', seller_prepay: 50, refusal_fee: 190 },
    orders: [[22, 'returned'], [13, 'returned'], [8, 'returned'], 5, [4.1, 'returned'], [3.9, 'returned']],
  },
  { settings: { name: 'Оптовик Поділля' }, orders: [38, 31, 26, 23, [19, 'returned'], 16, 12, 10, [9, 'failed']] },
]

function branchIn(town: string, number: number) {
  const city = npCityByName(town)
  return { city_ref: city?.ref ?? '', warehouse_ref: (city && usualBranch(city, number)?.ref) ?? '' }
}

function demoLink(store: Store, { settings }: DemoDropper, place: number): DropperLinkFacts {
  const plenty = visibleRows(store)
    .filter(
      ({ id, qty, price, weight_kg }) => (qty ?? 0) >= 25 && price > 0 && (weight_kg ?? 0) < 5 && !store.kit.get(id),
    )
    .sort((one, other) => one.id.localeCompare(other.id))
  const goods = plenty.filter((_, index) => (index + place) % 2 === 0).slice(-8)
  const shop = store.shop.all().find(({ iban }) => iban)
  const link = addLink(store, {
    ...DROPSHIP_DEFAULTS,
    prepay_required: false,
    sku_list: goods.map(({ id }) => id),
    prices: Object.fromEntries(goods.map(({ id, price }) => [normKey(id), Math.ceil((price * 0.75) / 5) * 5])),
    pay_iban: shop?.iban ?? '',
    pay_card: '',
    pay_recipient: shop?.legal_name ?? '',
    pay_code: shop?.edrpou ?? '',
    ...settings,
  })
  if (link.ship_mode === 'seller') return link
  return store.dropperLink.put({ ...link, sender: { key: seal('demo'), ...branchIn('Львів', 3) } })
}

function replayOrder(store: Store, link: DropperLinkFacts, fate: Fate, turn: number, at: string) {
  const [name, town] = BUYERS[turn % BUYERS.length] ?? BUYERS[0]
  const skus = [turn, turn + 3]
    .slice(0, turn % 5 ? 1 : 2)
    .flatMap((one) => link.sku_list[one % link.sku_list.length] ?? [])
  const sum = skus.reduce((all, sku) => all + (dropperPrice(link, sku) ?? 0), 0)
  const word = { failed: ' refused', returned: ' return', our_fault: ' return' }[fate as string] ?? ''
  const asked = {
    items: skus.map((sku) => ({ sku, qty: 1 })),
    recipient_name: name + word,
    recipient_phone: `38067${4_120_000 + turn * 1_373}`,
    ...branchIn(town, 1 + (turn % 4)),
    cod_amount: Math.ceil((sum * 1.4) / 10) * 10,
    manual_ttn: '',
  }
  const order = placeOrder(store, link, asked, at)
  if (fate === 'new') return order
  const reported = reportPaid(store, order, at)
  return fate === 'reported' || order.status === 'error' ? reported : confirmOrder(store, reported, at)
}

export const dropperSeed: Seed = {
  name: 'dropper',
  version: 3,
  accounts: ['owner', 'demo'],
  after: ['shops', 'orders', 'cards', 'purchases'],
  run({ name, store, ago }) {
    const droppers = name === 'owner' ? DROPPERS : DROPPERS.slice(0, 1)
    const links = droppers.map((dropper, place) => demoLink(store, dropper, place))
    const history = droppers
      .flatMap(({ orders }, place) =>
        orders.map((one) => ({ place, story: typeof one === 'number' ? ([one, 'sent'] as const) : one })),
      )
      .sort((one, other) => other.story[0] - one.story[0])

    const ourFaults: number[] = []
    for (const [turn, { place, story }] of history.entries()) {
      const [days, fate] = story
      const link = links[place]
      if (!link?.sku_list.length) continue
      moveDueParcels({ store, at: ago(days) })
      // A dropper over his limit is refused here as anywhere.
      const { done } = attempt(() => replayOrder(store, link, fate, turn, ago(days)))
      if (done && fate === 'our_fault') ourFaults.push(done.id)
    }
    moveDueParcels({ store, at: ago(0) })

    // The words that steered the carrier have done their work.
    for (const order of store.dropperOrder.all()) {
      const recipient_name = order.recipient_name.replace(/ (refused|return)$/, '')
      const waybill = order.waybill && { ...order.waybill, to: { ...order.waybill.to, name: recipient_name } }
      const plain = store.dropperOrder.put({ ...order, recipient_name, waybill })
      if (ourFaults.includes(order.id)) setSupplierFault(store, plain, true, ago(8))
    }

    const [first, , , last] = links
    if (last) store.dropperLink.put({ ...last, is_active: false })
    if (!first) return
    const payable = (days: number) => Math.floor(balanceOf(store, first, ago(days)).balance)
    if (payable(20) > 0) payOut(store, first, { amount: payable(20), note: 'На картку monobank' }, ago(20))
    book(store, { link: first.id, kind: 'adjustment', amount: 100, note: 'Бонус за відеоогляд' }, ago(7))
    if (payable(0) > 1) requestPayout(store, first, Math.floor(payable(0) / 2), '4441 1144 2233 7788', ago(0))
  },
}
