import { expect, test } from 'vitest'
import { shopInRow, shortFop } from './shopNames'

test.each([
  ['Фізична особа-підприємець Ковальчук О. В.', 'ФОП Ковальчук О. В.', 'Ковальчук О. В.'],
  ['ФІЗИЧНА ОСОБА-ПІДПРИЄМЕЦЬ Гнатюк А. М.', 'ФОП Гнатюк А. М.', 'Гнатюк А. М.'],
  ['Дім Ковальчук', 'Дім Ковальчук', 'Дім Ковальчук'],
])('where «%s» would be cut, it begins with what is its own', (name, short, inRow) => {
  expect([shortFop(name), shopInRow(name)]).toEqual([short, inRow])
})
