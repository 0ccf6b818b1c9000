import type { CategoryRecord, PromGroupRecord } from '@/catalogue/marketCategories'
import { matches } from '@/core/search'
import { type RouteCall, refuse } from '../core/route'
import { shopUnheardText } from '../shops/cabinets'
import { meantShop, shopRecord } from '../shops/shopFacts'

export type CategoryMarket = 'prom' | 'rozetka'

/** Each category with the beginnings of the words that lead to it. */
const TREE: Record<string, Record<string, string>> = {
  'Дім і сад': {
    'Термоси й термокухлі': 'термо',
    'Кухонний посуд': 'посуд кухн сковор контейнер заварн форма дошк',
    'Кухонні ножі': 'нож ніж',
    'Пледи й покривала': 'плед покрив',
    'Домашній текстиль': 'текстил постіл подуш рушник',
    'Свічки й аромати для дому': 'свіч аромат',
    'Зберігання речей': 'органайзер кошик',
    'Світильники й ліхтарі': 'світл ламп ліхтар гірлянд',
  },
  Електроніка: {
    Павербанки: 'павербанк повербанк акумулятор',
    'Зарядні пристрої й кабелі': 'заряд кабел перехідник хаб',
    'Навушники й колонки': 'навушник колонк акустик',
    'Чохли й скло для телефонів': 'чох скло тримач',
    'Компʼютерна периферія': 'миш клавіатур',
    'Розумний дім': 'смарт розетк',
  },
  'Одяг і взуття': {
    'Футболки й майки': 'футболк майк одяг',
    'Худі й світшоти': 'худі світшот',
    Вишиванки: 'вишиванк',
    'Шапки, рукавиці, шкарпетки': 'шапк рукавиц шкарпет',
    'Сумки й рюкзаки': 'сумк рюкзак шопер',
    Взуття: 'взутт кросівк черевик',
  },
  'Дитячі товари': {
    'Розвивальні іграшки': 'дитяч іграш пазл конструктор бізіборд ляльк відерц',
    'Товари для творчості': 'фарб творч',
  },
  'Спорт і відпочинок': { 'Фітнес і йога': 'спорт йог еспандер фітнес', 'Пляшки для води': 'пляшк' },
  'Краса і здоровʼя': {
    'Догляд за обличчям і тілом': 'крем маск догляд косметик',
    'Догляд за волоссям': 'волос шампун',
    Парфумерія: 'парфум одеколон',
    'Декоративна косметика': 'помад туш тональн пудр макіяж',
    'Манікюр і педикюр': 'нігт манікюр педикюр гель-лак',
  },
  'Інструмент і авто': { 'Ручний інструмент': 'інструмент викрут', Автотовари: 'авто компресор трос' },
  Зоотовари: { 'Товари для котів і собак': 'кота собак лежак нашийник' },
}
const FIRST_IDS: Record<CategoryMarket, number> = { prom: 14_000, rozetka: 4_620_000 }

const entriesOf = (market: CategoryMarket) =>
  Object.entries(TREE).flatMap(([section, names], branch) =>
    Object.entries(names).map(([name, stems], leaf) => ({
      record: { id: FIRST_IDS[market] + (branch + 1) * 100 + leaf + 1, name, path: `${section} › ${name}` },
      stems: stems.split(' '),
    })),
  )
const CATEGORIES = { prom: entriesOf('prom'), rozetka: entriesOf('rozetka') }

export const categoryById = (market: CategoryMarket, id: number | undefined): CategoryRecord | undefined =>
  CATEGORIES[market].find(({ record }) => record.id === id)?.record

/** The category that the first telling word of a name leads to. */
export function suggestCategory(market: CategoryMarket, text: string): CategoryRecord | null {
  for (const word of text.toLowerCase().split(/[^\p{L}]+/u)) {
    const found = CATEGORIES[market].find(({ stems }) => stems.some((stem) => word.startsWith(stem)))
    if (found) return found.record
  }
  return null
}

/** By a part of their names, or by the name of goods that belong there. */
export function searchCategories(market: CategoryMarket, search: string): CategoryRecord[] {
  const found = CATEGORIES[market].filter(({ record, stems }) => matches(search, record.path, ...stems))
  const suggested = found.length === 0 && suggestCategory(market, search)
  return suggested ? [suggested] : found.map(({ record }) => record)
}

const COLOURLESS = new Set(['Догляд за обличчям і тілом', 'Догляд за волоссям', 'Парфумерія'])
export const hasColour = (name: string, category = suggestCategory('prom', name)) =>
  !category || !COLOURLESS.has(category.name)

const GROUPS = ['Новинки', 'Для дому', 'Гаджети', 'Одяг', 'Дітям', 'Розпродаж']

/** The sections of a shop's site at Prom. */
export function promGroups(shopId: number): PromGroupRecord[] {
  const root = { id: shopId * 1_000, name: 'Усі товари', parent_id: null }
  return [root, ...GROUPS.map((name, place) => ({ id: root.id + place + 1, name, parent_id: root.id }))]
}

const NO_TOKEN = { prom: 'У цього магазину немає API-токена Prom', rozetka: 'Цей магазин не підключено до Rozetka' }

/** The shop that goods are published to. */
export function marketShop(call: RouteCall, market: CategoryMarket, id: number | null | undefined) {
  const shop = meantShop(call, id)
  if (!shopRecord(shop)[`has_${market}`]) refuse(400, NO_TOKEN[market])
  const text = shopUnheardText(call.store, { shop_id: shop.id, marketplace: market })
  return text ? refuse(409, text) : shop
}
