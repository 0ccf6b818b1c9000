/*
 * Pins how a shop's name shrinks in three steps: the written-out legal form becomes ФОП, rows drop
 * that too, and narrow rows keep a surname with initials.
 */
import { expect, test } from 'vitest'
import { shopInRow, shortFop, shortShop } from './shopNames'

test.each([
  ['Фізична особа-підприємець Ковальчук О. В.', 'ФОП Ковальчук О. В.', 'Ковальчук О. В.'],
  ['ФІЗИЧНА ОСОБА-ПІДПРИЄМЕЦЬ Гнатюк А. М.', 'ФОП Гнатюк А. М.', 'Гнатюк А. М.'],
  ['Фізична особа – підприємець Лис О. П.', 'ФОП Лис О. П.', 'Лис О. П.'],
  ['Дім Ковальчук', 'Дім Ковальчук', 'Дім Ковальчук'],
])('where «%s» would be cut, it begins with what is its own', (name, short, inRow) => {
  expect([shortFop(name), shopInRow(name)]).toEqual([short, inRow])
})

// Up to eleven signs stay whole. "Дім" is too short for a surname, so that name is cut after nine
// signs, or six before a closing number.
test.each([
  ['ФОП Ковальчук Олена Вікторівна', 'Ковал. О.В.'],
  ['ФОП Ковальчук Марія Вікторівна', 'Ковал. М.В.'],
  ['Дім Ковальчук', 'Дім Ковал…'],
  ['Дім Ковальчук · Prom 2', 'Дім Ко… 2'],
  ['ФОП Ковальчук О. В. · 2', 'Ковал. О.В. 2'],
  ['ФОП Лис О. П.', 'Лис О. П.'],
  ['Демо-магазин', 'Демо-мага…'],
])('a narrow row calls %s "%s"', (name, short) => expect(shortShop(name)).toBe(short))
