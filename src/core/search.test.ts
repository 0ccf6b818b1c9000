import { expect, test } from 'vitest'
import { matches, typedNumber } from './search'

const BUYER = ['Тарас Шевченко', '+380684964662', null, '20455143183642']
test.each<[search: string, text: string | readonly unknown[], isFound: boolean]>([
  ['', 'Лис', true],
  // Words in any order, as people dictate them.
  ['Шевченко.  Тарас.', 'Тарас Шевченко', true],
  ['шевченко, тарас 0684964662', BUYER, true],
  ['Олена Лис (101)', 'Олена Лис', false],
  // Signs that look or read alike.
  ['ТОВ "Лис"', 'ТОВ «Лис»', true],
  ['вязана', "Шапка в'язана", true],
  ['Мʼята', 'Мята', true],
  ['54-56', 'Шапка 54–56', true],
  ['40x30', 'Коробка 40×30 см', true],
  ['40х30', 'Коробка 40 × 30 см', true],
  ['140*200', 'Плед 140x200', true],
  ['Вікторія', 'Вiкторiя Лис', true],
  ['Сергій', 'Cepгiй', true],
  ['ХL', 'Футболка XL', true],
  ['FTB-BLK-М', 'FTB-BLK-M', true],
  ['FTB–BLK–M', 'FTB-BLK-M', true],
  ['FTB_BLK_M', 'FTB-BLK-M', true],
  ['кх-12с', 'KX-12C чорний', true],
  ['№12', 'Відділення 12', true],
  ['гудзик', 'Ґудзик', true],
  ['зерна', 'Кофе, зёрна', true],
  // Words that some join and others don't.
  ['wifi розетка', 'Смарт-розетка Wi-Fi', true],
  ['Wi-Fi', 'Роутер WiFi 6', true],
  ['вебкамера', 'Веб-камера', true],
  ['каса', 'Маска сатинова', false],
  // A unit behind its number.
  ['кошик 45л', 'Кошик плетений 45 л', true],
  ['1.5м', 'Кабель 1,5 м', true],
  ['45л', 'Лампа 45 Вт', false],
  // A single letter is a size or an initial.
  ['футболка M', 'Футболка FTB-BLK-M', true],
  ['футболка L', 'Футболка FTB-BLK-XL', false],
  ['Шевченко Т.', BUYER, true],
  ['Шевченко К.', BUYER, false],
  // The numbers of parts, whatever joints the price list has.
  ['0986452041', 'Фільтр 0 986 452 041', true],
  ['0 986 452 041', 'Фільтр 0986452041', true],
  ['W712/75', 'Фільтр W 712/75', true],
  ['06a115561b', '06A 115 561 B', true],
  ['ОС47', 'Фільтр OC 47', true],
  ['06a115561c', '06A 115 561 B', false],
  // Short ones would stand together by chance, and two texts aren't one number.
  ['1,5', 'Пляшка 5 л, 1 шт', false],
  ['1,5', 'Шуруп 15 мм', false],
  ['1,5', 'Олива 1.5 л', true],
  ['12345', ['Чашка 12', '345'], false],
  // Phones and waybills among words and with any joints.
  ['тел. 0684964662', BUYER, true],
  ['Тарас 068-496-46-62', BUYER, true],
  ['Іван 068-496-46-62', BUYER, false],
  ['068/4964662', BUYER, true],
  ['+38 (068) 496-46-62', ['0684964662'], true],
  ['8 068 496 46 62', ['068 496 46 62'], true],
  ['ТТН 20455143183642', BUYER, true],
  ['2045 5143 1836 42', BUYER, true],
  ['298794147 068 496 46 62', ['298794147', ...BUYER], true],
  ['0684964663', BUYER, false],
  // Its groups alone may stand anywhere.
  ['068 496 46 62', ['068 Київ 62', '496-46'], false],
  ['телефон 12', 'Чохол 12', false],
])('the search "%s" finds %j: %s', (search, text, isFound) => expect(matches(search, ...[text].flat())).toBe(isFound))

test.each([
  ['067 123-45-67', '0671234567'],
  ['067/123.45.67', '0671234567'],
  ['№ 204518', '204518'],
  ['замовлення 298794147', '298794147'],
  ['номер замовлення: 298794147', '298794147'],
  ['ТТН: 20455143183642', '20455143183642'],
  ['Плед 200', ''],
])('"%s" is the number "%s"', (typed, number) => expect(typedNumber(typed)).toBe(number))
