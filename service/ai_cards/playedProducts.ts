/*
 * Makes up a scraped product from nothing but a page's address, and names the pictures that
 * illustrate goods. playedPage takes words from the path, looks for a matching entry in
 * KNOWN_PRODUCTS, and otherwise builds a title from those words and leaves price and specs empty.
 * The title goes through shapeOf to a shape, and shapeAddress writes that shape with a hue and a
 * view into a picture address. shapeAt reads such an address back, so the two must keep to one
 * format.
 */
import { type CardCategory, detectCardCategory } from '@/ai_cards/cardCategories'
import type { ScrapedProduct } from '@/ai_cards/productCard'
import { isShape, type Shape } from '../demo/pictures'

interface KnownProduct {
  /**
   * Carries no g flag: test() on a global pattern remembers where it stopped, so a pattern shared
   * between calls could miss a match.
   */
  words: RegExp
  shape: Shape
  title: string
  description: string
  description_ru: string
  price: number
  specs: Record<string, string>
}

/** What the played product pages hold, by a word of their address. */
export const KNOWN_PRODUCTS: readonly KnownProduct[] = [
  {
    words: /hoodie|худі/i,
    shape: 'hoodie',
    title: 'Худі оверсайз на флісі',
    description: 'Тепле худі вільного крою з подвійним капюшоном і кишенею-кенгуру. Тримає форму після прання.',
    description_ru: 'Тёплое худи свободного кроя с двойным капюшоном и карманом-кенгуру. Держит форму после стирки.',
    price: 640,
    specs: {
      Бренд: 'Tepla',
      Колір: 'Синій',
      Матеріал: 'бавовна 80%, поліестер 20%',
      Розміри: 'S–XL',
      Сезон: 'осінь, зима',
    },
  },
  {
    words: /headphones|навушник/i,
    shape: 'headphones',
    title: 'Навушники бездротові Air 5',
    description: 'Накладні навушники з активним шумозаглушенням. Складаються й підключаються до двох пристроїв одразу.',
    description_ru:
      'Накладные наушники с активным шумоподавлением. Складываются и подключаются сразу к двум устройствам.',
    price: 890,
    specs: {
      Бренд: 'Sonika',
      Модель: 'Air 5',
      Колір: 'Синій',
      Автономність: '40 год',
      Вага: '210 г',
      Гарантія: '12 міс',
    },
  },
  {
    words: /thermos|термос/i,
    shape: 'thermos',
    title: 'Термос туристичний 750 мл',
    description: 'Вакуумна колба з подвійними стінками. Кришка слугує чашкою, корок не протікає в рюкзаку.',
    description_ru: 'Вакуумная колба с двойными стенками. Крышка служит чашкой, пробка не протекает в рюкзаке.',
    price: 420,
    specs: {
      Бренд: 'Hoverla',
      Колір: 'Синій',
      Матеріал: 'нержавіюча сталь',
      Обʼєм: '750 мл',
      'Тримає тепло': '18 год',
    },
  },
  {
    words: /lamp|ламп/i,
    shape: 'lamp',
    title: 'Лампа настільна з акумулятором',
    description: 'Три відтінки світла, плавне регулювання яскравості та заряджання від USB-C.',
    description_ru: 'Три оттенка света, плавная регулировка яркости и зарядка от USB-C.',
    price: 510,
    specs: { Потужність: '6 Вт', Автономність: '9 год', Висота: '38 см' },
  },
]

export const CATEGORY_SHAPES: Record<CardCategory, Shape> = {
  all: 'box',
  tech: 'headphones',
  clothes: 'hoodie',
  beauty: 'dropper',
  home: 'pan',
  kids: 'blocks',
  food: 'teapot',
  sport: 'thermos',
  tools: 'screwdrivers',
}

/**
 * The first matching entry wins, so the order of the list decides for a name with words of two
 * products. A name with none of them gets the picture of its category.
 */
export const shapeOf = (name: string): Shape =>
  KNOWN_PRODUCTS.find(({ words }) => words.test(name))?.shape ?? CATEGORY_SHAPES[detectCardCategory(name)]

/**
 * View 0 adds no suffix: lamp with hue 215 gives lamp-215.svg, and view 2 gives lamp-215-2.svg.
 */
export const shapeAddress = (shape: Shape, hue: number, view = 0) =>
  `/api/listing/pictures/${shape}-${hue}${view ? `-${view}` : ''}.svg`

export function shapeAt(address: string): { shape: Shape; hue: number; view: number } | undefined {
  // Accepts a bare file name as well as the full path. A view that is left out reads as 0, and one
  // that is written must be 1 or 2.
  const [, shape = '', hue, view = 0] =
    /(?:^|\/api\/listing\/pictures\/)([a-zA-Z]+)-(\d{1,3})(?:-([12]))?\.svg$/.exec(address) ?? []
  return isShape(shape) ? { shape, hue: Number(hue), view: Number(view) } : undefined
}

function decoded(path: string) {
  try {
    // decodeURIComponent throws on a broken escape such as a lone %, and the raw path still holds
    // words to go by.
    return decodeURIComponent(path)
  } catch {
    return path
  }
}

/** The page behind a link, which is never fetched: a known product, or one named by the link's words. */
export function playedPage(link: URL): ScrapedProduct {
  const path = decoded(link.pathname)
  const source_site = link.hostname.replace(/^www\./, '')
  // "/product/red-vase-1234567.html" leaves "red vase": page words, the extension and numbers of
  // five or more digits go, shorter numbers stay.
  const words = path
    .split(/[^\p{L}\d]+/u)
    .filter((word) => word && !/^(items?|products?|html?|slow|\d{5,})$/i.test(word))
  const name = words.join(' ').slice(0, 100) || `товар із ${source_site}`
  // Tested against the whole decoded path, so a product word counts even where the name was cut at
  // 100 characters.
  const known = KNOWN_PRODUCTS.find((product) => product.words.test(path))
  const title = known?.title ?? name.charAt(0).toUpperCase() + name.slice(1)
  // Price and currency are either both set or both null. A known product's specs are the table's
  // own object, so a caller must not change them in place.
  return {
    source_url: link.href,
    source_site,
    title,
    description: known?.description ?? '',
    images: [shapeAddress(shapeOf(title), 215)],
    price: known?.price ?? null,
    currency: known ? 'UAH' : null,
    specs: known?.specs ?? {},
  }
}
