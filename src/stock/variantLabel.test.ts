import { expect, test } from 'vitest'
import { parseVariantLabel } from './variantLabel'

test.each([
  ['Футболка чорна XL', 'чорна · XL'],
  ['Футболка xl', 'XL'],
  ['Футболка біла з чорним', 'біла з чорним'],
  ['Чохол синій / червоний', 'синій / червоний'],
  ['Сукня, синя, 42/44', 'синя · 42/44'],
  ['Футболка XL, чорна', 'XL · чорна'],
  ['Худі oversize чорне L', 'чорне · L'],
  ['Футболка (чорна) XL', 'XL'],
  ['Джинси W32L34', 'W32L34'],
  ['Кепка ONE-SIZE', 'ONE-SIZE'],
  ['Шапка з чорним', 'чорним'],
  ['Кепка one size', null],
  ['Кросівки 61', null],
  ['Набір 3 шт', null],
  ['XL', null],
  [undefined, null],
])('%s has the variant %s', (name, label) => expect(parseVariantLabel(name)).toBe(label))
