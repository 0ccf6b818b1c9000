import type { ManualProductBody } from '@/catalogue/manualProduct'
import { DEFAULT_PRICING_RULES } from '@/catalogue/pricingRules'
import type { Store } from '../core/facts'
import { commonBeside } from '../core/facts'
import type { Seed } from '../core/seed'
import { GOODS, goodPicture } from '../demo/goods'
import { addCard } from '../stock/cardLinks'
import { ensureRow, recountKit } from '../stock/stockFacts'
import { addFeed, fetchFeed, offerKey } from './feedFacts'
import { advancePublications, startPublication } from './publications'
import { saveProduct } from './saveProduct'
import { changeStorefront, moveStorefront } from './storefrontFacts'

type OwnGood = [
  sku: string,
  name: string,
  price: number,
  cost: number,
  stock: number | Record<string, number>,
  looks: string[],
]

/** `looks`: the demo goods whose pictures they borrow. */
const OWN_GOODS: OwnGood[] = [
  ['DIM-DSH', 'Дошка для подачі з дуба, ручна робота', 780, 340, 7, ['DSH-38']],
  ['DIM-RSH', 'Рушник лляний з вишивкою «Калина»', 420, 175, 0, ['RSH-LN']],
  ['DIM-KSH', 'Кошик із лози для пікніка', 950, 430, 6, ['KSH-45']],
  ['DIM-CHY', 'Чайник керамічний «Опішня» 900 мл', 890, 390, 9, ['ZVR-800']],
  ['DIM-SHP', 'Шапка з альпаки, ручне вʼязання', 690, 280, { '54–56': 6, '57–59': 8 }, ['SHP-YEL', 'SHP-BLU']],
  [
    'DIM-FTB',
    'Футболка з принтом «Дім там, де ти»',
    590,
    230,
    { S: 6, M: 12, L: 9, XL: 0 },
    ['FTB-NAV-M', 'FTB-WHT-M'],
  ],
  ['DIM-PLD', 'Плед вовняний «Гуцульський» 140×200 см', 2450, 1280, 8, ['PLD-WIN', 'PLD-GRN', 'PLD-BGE']],
  ['DIM-SVCH', 'Свічка з бджолиного воску «Смерека»', 320, 115, 24, ['SVCH-HVO', 'SVCH-VAN']],
  ['DIM-HUD', 'Худі з вишитим тризубом, зелене', 1490, 720, { S: 0, M: 7, L: 6 }, ['HUD-GRN-M', 'HUD-BGE-M']],
  ['DIM-VSH', 'Сорочка вишита «Борщівська», льон', 2890, 1450, { S: 6, M: 7, L: 6 }, ['VSH-M']],
]

function productOf([sku, name_uk, price, cost_price, stock, looks]: OwnGood): ManualProductBody {
  const sizes = typeof stock === 'number' ? [] : Object.entries(stock)
  return {
    shop_id: 1,
    name_uk,
    name_ru: null,
    sku: sizes.length > 0 ? null : sku,
    price,
    cost_price,
    qty: typeof stock === 'number' ? stock : 0,
    description: 'Зроблено в Україні невеликою партією. Пакуємо в подарункову коробку.',
    images: looks.map(goodPicture),
    variations: sizes.map(([size, qty]) => ({ size, sku: `${sku}-${size.slice(0, 2)}`, price: null, cost_price, qty })),
  }
}

function addKit(store: Store, sku: string, name: string, price: number, parts: Record<string, number>, at: string) {
  const components = Object.entries(parts).map(([part, qty]) => ({ sku: part, qty }))
  const image_url = store.stock.get(components[0]?.sku ?? '')?.image_url ?? ''
  ensureRow(store, sku, { name, price, image_url, category: 'Текстиль і дім' })
  recountKit(store, store.kit.put({ id: sku, components }), at)
}

/** Cards of the second Prom cabinet, typed in by hand: the site's article that they stand for, their own, their name. */
const STRAY_CARDS = [
  ['NZH-6', '', 'Набір кухонних ножів на підставці, 6 предметів'],
  ['GRL-28', 'grl28', 'Сковорідка гриль з чавуну, 28 см'],
  ['ZVR-800', '', 'Заварник скляний з фільтром 800 мл'],
  ['PDSH-M', '', 'Ортопедична подушка з памʼяттю 60×40'],
  ['FRM-12', 'F-0412', 'Силіконова форма на 12 кексів'],
  ['KLM-50', '', 'Килимок у ванну мʼякий 50×80'],
  ['KSH-45', '', 'Кошик плетений з кришкою 45 л'],
] as const

function addSite(store: Store, at: string) {
  for (const { sku, name, price } of GOODS.filter(({ shop, weight }) => shop === 1 && weight <= 2)) {
    const known = { price, image_url: goodPicture(sku), qty: store.stock.get(sku)?.qty ?? 0 }
    addCard(store, { ...known, shop_id: 1, marketplace: 'horoshop', sku, name }, at)
    for (const [, article, title] of STRAY_CARDS.filter(([like]) => like === sku))
      addCard(store, { ...known, shop_id: 3, marketplace: 'prom', sku: article, name: title, qty: 6 }, at)
  }
}

function addSuppliers(store: Store, now: Date, earlier: string) {
  const at = now.toISOString()
  const add = (name: string, url: string, markup_pct: number) =>
    fetchFeed(
      store,
      addFeed(store, { ...DEFAULT_PRICING_RULES, round_to: '9', name, url, markup_pct }, earlier),
      false,
      earlier,
    )
  const main = add('Опт-Центр Україна', 'https://opt.example.com/dim/price.xml', 45)
  const offers = [1001, 1002, 1004].map((id) => offerKey(main.id, id))
  startPublication(store, { feed: main.id, market: 'prom', shop_id: 1, offers }, earlier)
  advancePublications({ store, common: commonBeside(store), now, at })
  for (const id of [1002, 1005, 1006]) {
    const offer = store.supplierOffer.get(offerKey(main.id, id))
    if (offer) store.supplierOffer.put({ ...offer, on_epicentr: true })
  }
  fetchFeed(store, main, false, at)
  add('Global Import', 'https://usd.example.com/dim/price.csv', 60)
  fetchFeed(store, add('Торговий дім «Поділля»', 'https://unstable.example.com/dim/price.xlsx', 35), false, at)
}

export const catalogueSeed: Seed = {
  name: 'catalogue',
  version: 1,
  accounts: ['owner'],
  run: ({ store, now, ago }) => {
    const saver = { store, at: ago(9), seesCosts: true, need: () => {}, mayUse: () => true }
    for (const good of OWN_GOODS) saveProduct(saver, productOf(good))
    moveStorefront(store, 1, 'dim-kovalchuk')
    changeStorefront(store, 1, { tg_channel: '@dim_kovalchuk' })
    addKit(
      store,
      'NABIR-VECHIR',
      'Набір «Теплий вечір»: плед і дві свічки',
      2890,
      { 'DIM-PLD': 1, 'DIM-SVCH': 2 },
      ago(8),
    )
    addKit(store, 'NABIR-CHAI', 'Набір для чаювання: чайник і дошка', 1550, { 'DIM-CHY': 1, 'DIM-DSH': 1 }, ago(8))
    addSite(store, ago(6))
    addSuppliers(store, now, ago(1))
  },
}
