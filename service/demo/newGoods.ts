import type { Hue, Shape } from './pictures'

type Look = readonly [code: string, words: string, hue: Hue]

interface Range {
  sku: string
  /** "…" stands for the words of the look. */
  name: string
  category: string
  price: number
  cost: number
  kg: number
  shape: Shape
  looks: readonly Look[]
  sizes?: readonly string[]
}

const CASE_LOOKS: Look[] = [
  ['BLK', 'чорний', 'black'],
  ['BLU', 'синій', 218],
  ['PNK', 'рожевий', 335],
  ['OLV', 'оливковий', 80],
  ['WHT', 'білий', 'white'],
]
const phoneCases = (code: string, model: string): Range => ({
  sku: `CHL-${code}`,
  name: `Чохол силіконовий для ${model}, …`,
  category: 'Гаджети й зарядки',
  price: 269,
  cost: 62.25,
  kg: 0.05,
  shape: 'phoneCase',
  looks: CASE_LOOKS,
})

const RANGES: Range[] = [
  {
    sku: 'FTB',
    name: 'Футболка бавовняна унісекс, …',
    category: 'Одяг',
    price: 469,
    cost: 192,
    kg: 0.2,
    shape: 'shirt',
    looks: [
      ['BLK', 'чорна', 'black'],
      ['WHT', 'біла', 'white'],
      ['NAV', 'темно-синя', 225],
      ['WIN', 'бордова', 350],
    ],
    sizes: ['S', 'M', 'L', 'XL'],
  },
  {
    sku: 'HUD',
    name: 'Худі оверсайз з начосом, …',
    category: 'Одяг',
    price: 1190,
    cost: 586,
    kg: 0.7,
    shape: 'hoodie',
    looks: [
      ['BGE', 'бежеве', 36],
      ['GRN', 'зелене', 150],
      ['GRF', 'графітове', 'graphite'],
    ],
    sizes: ['S', 'M', 'L', 'XL'],
  },
  phoneCases('16', 'iPhone 16'),
  phoneCases('16P', 'iPhone 16 Pro'),
  phoneCases('S24', 'Samsung Galaxy S24'),
  phoneCases('RN13', 'Redmi Note 13'),
  {
    sku: 'SVCH',
    name: 'Свічка соєва «…» у склі 200 г',
    category: 'Текстиль і дім',
    price: 289,
    cost: 108,
    kg: 0.4,
    shape: 'candle',
    looks: [
      ['VAN', 'Ваніль', 44],
      ['HVO', 'Хвоя', 150],
      ['MAN', 'Мандарин', 26],
      ['GLN', 'Глінтвейн', 352],
      ['KAV', 'Кава', 20],
    ],
  },
  {
    sku: 'PLD',
    name: 'Плед вʼязаний 130×170 см, …',
    category: 'Текстиль і дім',
    price: 1090,
    cost: 512,
    kg: 1.3,
    shape: 'blanket',
    looks: [
      ['MLK', 'молочний', 'white'],
      ['BGE', 'бежевий', 36],
      ['GRN', 'зелений', 150],
      ['WIN', 'бордовий', 350],
    ],
  },
  {
    sku: 'TK-750',
    name: 'Термос «Говерла» 750 мл, …',
    category: 'Посуд і кухня',
    price: 799,
    cost: 374,
    kg: 0.5,
    shape: 'thermos',
    looks: CASE_LOOKS,
  },
  {
    sku: 'SHP',
    name: 'Шапка-біні з мериносу, …',
    category: 'Одяг',
    price: 549,
    cost: 231,
    kg: 0.1,
    shape: 'hat',
    looks: [
      ['BLK', 'чорна', 'black'],
      ['YEL', 'жовта', 46],
      ['BLU', 'блакитна', 200],
      ['PNK', 'рожева', 335],
    ],
  },
  {
    sku: 'MSK',
    name: 'Маска для обличчя «…» 100 мл',
    category: 'Спорт і догляд',
    price: 249,
    cost: 97,
    kg: 0.12,
    shape: 'tube',
    looks: [
      ['ALO', 'Алое', 130],
      ['OBL', 'Обліпиха', 32],
      ['TRO', 'Троянда', 340],
    ],
  },
  {
    sku: 'VDR',
    name: 'Відерце пляжне з лопаткою, …',
    category: 'Дитячі товари',
    price: 159,
    cost: 64,
    kg: 0.3,
    shape: 'bucket',
    looks: [
      ['YEL', 'жовте', 46],
      ['BLU', 'блакитне', 200],
      ['RED', 'червоне', 4],
    ],
  },
]

/** The owner's goods that nobody has ordered yet: the season's new ranges, and what was left of the summer. */
export const NEW_GOODS = RANGES.flatMap(({ looks, sizes = [''], ...range }) =>
  looks.flatMap(([code, words, hue]) =>
    sizes.map((size) => ({
      ...range,
      range: range.sku,
      sku: [range.sku, code, size].filter(Boolean).join('-'),
      name: [range.name.replace('…', words), size].filter(Boolean).join(', '),
      hue,
    })),
  ),
)
