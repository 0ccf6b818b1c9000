import { expect, test } from 'vitest'
import { toldApart } from './fileSizes'
import { hasSameTraits, renamed } from './traits'

test.each([
  ['Сукня Флора чорна, S', 'Сукня Флора чорна', false],
  ['Сукня Флора чорна, S', 'Сукня Флора чорна, М', false], // a Cyrillic "М"
  ['Сукня Флора чорна, M', 'Платье Флора черное М', true],
  ['Худі сіре XL', 'Худі графітове XL', false],
  ['Термокухоль 450 мл', 'Термокухоль, 450мл', true],
  ['Худі 2XL', 'Худі ХХL', true],
  ['Худі 2XL', 'Худі 2, XL', false],
  ['Серветка синтетична, Redmi', 'Серветки', true],
])('%s and %s have the same size, colour and numbers: %s', (one, other, isSame) => {
  expect(hasSameTraits(one, other)).toBe(isSame)
})

test.each([
  ['Кардиган Осінь сірий, M', 'Кардиган Осінь сірий', 'Кардиган Осінь сірий, M'],
  ['Кардиган · L', 'Кардиган Осінь', 'Кардиган Осінь, L'],
  ['Шкарпетки 36-38', 'Шкарпетки вовняні', 'Шкарпетки вовняні, 36-38'],
  ['Джинси, чорний, M', 'Джинси Бейсік чорні', 'Джинси Бейсік чорні, M'],
  ['Кошик', 'Кошик плетений', 'Кошик плетений'],
  ['Павербанк 10000', 'Павербанк 20000', 'Павербанк 20000'],
  ['Сукня Флора чорна, S', 'Сукня Флора синя', 'Сукня Флора синя, S'],
])('%s, called "%s" by a later file, is "%s"', (before, told, name) => {
  expect(renamed(before, told)).toBe(name)
})

test.each([
  [
    'sizes with articles of their own',
    ['J-1|Джинси|Чорний|M|5', 'J-2|Джинси|Чорний|L|6'],
    ['J-1|Джинси, чорний, M|5', 'J-2|Джинси, чорний, L|6'],
  ],
  [
    'one article for all, and a line that adds them up',
    ['J|Джинси|||11', 'J|Джинси|чорний|M|5', 'J|Джинси|синій|M|6'],
    ['J-chornyi-M|Джинси, чорний, M|5', 'J-synii-M|Джинси, синій, M|6'],
  ],
  [
    'sizes in the names alone',
    ['S|Шкарпетки 36-38, теплі|||5', 'S|Шкарпетки 39-41, теплі|||6'],
    ['S-36-38|Шкарпетки теплі, 36-38|5', 'S-39-41|Шкарпетки теплі, 39-41|6'],
  ],
  [
    'volumes in the names',
    ['K|Крем 50 мл|||5', 'K|Крем 75 мл|||6'],
    ['K-50-ml|Крем, 50 мл|5', 'K-75-ml|Крем, 75 мл|6'],
  ],
  [
    'a colour in the names of its sizes',
    ['K|Кофта чорна|чорний|S|5', 'K|Кофта біла|білий|S|6'],
    ['K-chornyi-S|Кофта, чорний, S|5', 'K-bilyi-S|Кофта, білий, S|6'],
  ],
  [
    'colours in the names, and sizes in a column',
    ['K|Кофта чорна||S|5', 'K|Кофта біла||S|6'],
    ['K-chorna-S|Кофта, чорна, S|5', 'K-bila-S|Кофта, біла, S|6'],
  ],
  [
    'both colours in the name of the model',
    ['K|Кофта чорно-біла|чорний|S|5', 'K|Кофта чорно-біла|білий|S|6'],
    ['K-chornyi-S|Кофта чорно-біла, чорний, S|5', 'K-bilyi-S|Кофта чорно-біла, білий, S|6'],
  ],
  ['two warehouses', ['J|Джинси||M|5', 'J|Джинси||M|6'], ['J|Джинси, M|5', 'J|Джинси, M|6']],
  [
    'colour and size in one column',
    ['J|Джинси||Чорний, M|5', 'J|Джинси||Меланж, єдиний|6'],
    ['J-chornyi-M|Джинси, чорний, M|5', 'J-melanzh-iedynyi|Джинси, меланж, єдиний|6'],
  ],
  [
    "children's sizes in the names",
    ['B|Боді 1-2 роки|меланж||5', 'B|Боді 5-6 років|меланж||6'],
    ['B-1-2-roky|Боді, меланж, 1-2 роки|5', 'B-5-6-rokiv|Боді, меланж, 5-6 років|6'],
  ],
  [
    'Cyrillic sizes and shades in the names',
    ['H|Худі марсала Л|||5', 'H|Худі марсала ХЛ|||6', 'H|Худі мокко ХЛ|||7'],
    ['H-marsala-L|Худі, марсала, Л|5', 'H-marsala-KHL|Худі, марсала, ХЛ|6', 'H-mokko-KHL|Худі, мокко, ХЛ|7'],
  ],
  [
    'models of a phone in the names',
    ['C|Чохол iPhone 13|чорний||5', 'C|Чохол iPhone 13 Pro|чорний||6', 'C|Чохол iPhone 13 Pro Max|чорний||7'],
    [
      'C-13|Чохол iPhone, чорний, 13|5',
      'C-13-Pro|Чохол iPhone, чорний, 13 Pro|6',
      'C-13-Pro-Max|Чохол iPhone, чорний, 13 Pro Max|7',
    ],
  ],
  [
    'plain words in the names',
    ['P|Комплект Бязь полуторний|||5', 'P|Комплект Бязь євро|||6'],
    ['P-polutornyi|Комплект Бязь, полуторний|5', 'P-ievro|Комплект Бязь, євро|6'],
  ],
  [
    'units that all names have',
    ['Z|Зошит 12 арк. клітинка|||5', 'Z|Зошит 18 арк. клітинка|||6'],
    ['Z-12-ark.|Зошит клітинка, 12 арк.|5', 'Z-18-ark.|Зошит клітинка, 18 арк.|6'],
  ],
  [
    'prints in the names, and sizes in a column',
    ['F|Сукня троянди||S|5', 'F|Сукня троянди||M|6', 'F|Сукня маки||S|7'],
    ['F-troiandy-S|Сукня, троянди S|5', 'F-troiandy-M|Сукня, троянди M|6', 'F-maky-S|Сукня, маки S|7'],
  ],
  [
    'other names beside sizes in a column',
    ['F|Сукня Флора||S|5', 'F|Сукня Флора нова||M|6'],
    ['F-S|Сукня Флора, S|5', 'F-M|Сукня Флора, M|6'],
  ],
  [
    'the same in two warehouses, typed in two ways',
    ['T|Чайник електричний 1,7 л|||5', 'T|Чайник ел. 1.7л|||1', 'T|Чайник електричний 2 л|||2'],
    ['T-1-7-l|Чайник електричний, 1,7 л|5', 'T-1-7-l|Чайник електричний, 1,7 л|1', 'T-2-l|Чайник електричний, 2 л|2'],
  ],
  [
    'a remark in one of the names',
    ['R|Термос 1 л|||5', 'R|Термос 1 л (вітрина)|||1'],
    ['R|Термос 1 л|5', 'R|Термос 1 л (вітрина)|1'],
  ],
  [
    'names that share nothing',
    ['Q|Ковдра зимова|||4', 'Q|Одеяло зимнее|||5'],
    ['Q|Ковдра зимова|4', 'Q|Одеяло зимнее|5'],
  ],
  [
    'a name that says less than the others',
    ['L|Плед|||5', 'L|Плед дитячий|||1'],
    ['L-bez-rozmiru|Плед, без розміру|5', 'L-dytiachyi|Плед, дитячий|1'],
  ],
  ['glasses', ['G|Окуляри +1,5|||5', 'G|Окуляри -1,5|||4'], ['G-+1-5|Окуляри, +1,5|5', 'G--1-5|Окуляри, -1,5|4']],
  ['a line of several sizes', ['J|Джинси|синій|S, M, L|5'], ['J|Джинси, синій|5']],
])('%s', (_what, lines, goods) => {
  const listed = lines.map((line) => {
    const [sku = '', name = '', color = '', size = '', qty] = line.split('|')
    return { sku, name, color, size, qty: Number(qty) }
  })
  expect(toldApart(listed).map(({ sku, name, qty }) => `${sku}|${name}|${qty}`)).toEqual(goods)
})
