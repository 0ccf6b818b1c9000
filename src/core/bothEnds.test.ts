import { expect, test } from 'vitest'
import { bothEnds } from './bothEnds'

test('two sizes of the same goods stay apart when their name is cut', () => {
  const [small, large] = ['S', 'XL'].map((size) => bothEnds(`Сорочка вишита «Борщівська», льон, розмір ${size}`, 25))
  expect(small).toBe('Сорочка виши…он, розмір S')
  expect(large).not.toBe(small)
  expect(bothEnds('Плед', 25)).toBe('Плед')
})
