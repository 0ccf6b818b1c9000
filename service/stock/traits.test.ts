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
  ['a line of several sizes', ['J|Джинси|синій|S, M, L|5'], ['J|Джинси, синій|5']],
])('%s', (_what, lines, goods) => {
  const listed = lines.map((line) => {
    const [sku = '', name = '', color = '', size = '', qty] = line.split('|')
    return { sku, name, color, size, qty: Number(qty) }
  })
  expect(toldApart(listed).map(({ sku, name, qty }) => `${sku}|${name}|${qty}`)).toEqual(goods)
})
