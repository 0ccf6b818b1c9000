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
  ['Кардиган · L', 'Кардиган Осінь', 'Кардиган · L'],
  ['Джинси, чорний, M', 'Джинси Бейсік чорні', 'Джинси, чорний, M'],
  ['Кошик', 'Кошик плетений', 'Кошик плетений'],
  ['Павербанк 10000', 'Павербанк 20000', 'Павербанк 20000'],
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
    ['S-36-38-tepli|Шкарпетки, 36-38 теплі|5', 'S-39-41-tepli|Шкарпетки, 39-41 теплі|6'],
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
    ['J-chornyi-M|Джинси, Чорний, M|5', 'J-melanzh-iedynyi|Джинси, Меланж, єдиний|6'],
  ],
  [
    "children's sizes in the names",
    ['B|Боді 1-2 роки|меланж||5', 'B|Боді 5-6 років|меланж||6'],
    ['B-1-2-roky-melanzh|Боді, 1-2 роки, меланж|5', 'B-5-6-rokiv-melanzh|Боді, 5-6 років, меланж|6'],
  ],
  [
    'Cyrillic sizes and shades in the names',
    ['H|Худі марсала Л|||5', 'H|Худі марсала ХЛ|||6', 'H|Худі мокко ХЛ|||7'],
    ['H-marsala-L|Худі, марсала Л|5', 'H-marsala-KHL|Худі, марсала ХЛ|6', 'H-mokko-KHL|Худі, мокко ХЛ|7'],
  ],
  [
    'models of a phone in the names',
    ['C|Чохол iPhone 13|чорний||5', 'C|Чохол iPhone 13 Pro|чорний||6', 'C|Чохол iPhone 13 Pro Max|чорний||7'],
    [
      'C-13-chornyi|Чохол iPhone, 13, чорний|5',
      'C-13-Pro-chornyi|Чохол iPhone, 13 Pro, чорний|6',
      'C-13-Pro-Max-chornyi|Чохол iPhone, 13 Pro Max, чорний|7',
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
    ['Z-12-ark.-klitynka|Зошит, 12 арк. клітинка|5', 'Z-18-ark.-klitynka|Зошит, 18 арк. клітинка|6'],
  ],
  [
    'prints in the names, and sizes in a column',
    ['F|Сукня троянди||S|5', 'F|Сукня троянди||M|6', 'F|Сукня маки||S|7'],
    ['F-troiandy-S|Сукня, троянди, S|5', 'F-troiandy-M|Сукня, троянди, M|6', 'F-maky-S|Сукня, маки, S|7'],
  ],
  [
    'other names beside sizes in a column',
    ['F|Сукня Флора||S|5', 'F|Сукня Флора нова||M|6'],
    ['F-S|Сукня Флора, S|5', 'F-M|Сукня Флора, M|6'],
  ],
  [
    'the same in two warehouses, typed in two ways',
    ['T|Чайник електричний 1,7 л|||5', 'T|Чайник ел. 1,7 л|||1'],
    ['T-elektrychnyi-1-7-l|Чайник, електричний 1,7 л|5', 'T-el.-1-7-l|Чайник, ел. 1,7 л|1'],
  ],
  [
    'a size that only the name tells, beside a column of the others',
    ['T|Топ|чорний|S|5', 'T|Топ XL|чорний||6'],
    ['T-chornyi-S|Топ, чорний, S|5', 'T-XL-chornyi|Топ, XL, чорний|6'],
  ],
  [
    'brackets, and the colour first',
    ['M|Сумка (чорна)|||5', 'M|Сумка (біла)|||1', 'K|Чорна сумка шопер|||5', 'K|Біла сумка шопер|||1'],
    ['M-chorna|Сумка, чорна|5', 'M-bila|Сумка, біла|1', 'K-chorna|сумка шопер, Чорна|5', 'K-bila|сумка шопер, Біла|1'],
  ],
  [
    'a name that says less than the others, with as many pieces',
    ['L|Плед|||1', 'L|Плед дитячий|||1'],
    ['L-bez-rozmiru|Плед, без розміру|1', 'L-dytiachyi|Плед, дитячий|1'],
  ],
  [
    'a name that says less than the others',
    ['L|Плед|||5', 'L|Плед дитячий|||1'],
    ['L-bez-rozmiru|Плед, без розміру|5', 'L-dytiachyi|Плед, дитячий|1'],
  ],
  ['glasses', ['G|Окуляри +1,5|||5', 'G|Окуляри -1,5|||4'], ['G-+1-5|Окуляри, +1,5|5', 'G--1-5|Окуляри, -1,5|4']],
  ['a line of several sizes', ['J|Джинси|синій|S, M, L|5'], ['J|Джинси, синій, S, M, L|5']],
])('%s', (_what, lines, goods) => {
  const listed = lines.map((line) => {
    const [sku = '', name = '', color = '', size = '', qty] = line.split('|')
    return { sku, name, color, size, qty: Number(qty) }
  })
  expect(toldApart(listed).map(({ sku, name, qty }) => `${sku}|${name}|${qty}`)).toEqual(goods)
})
