import { expect, test } from 'vitest'
import { csv } from './csv'

test.each([
  [1200.5, '1200,5'],
  ['=HYPERLINK("x")', `"'=HYPERLINK(""x"")"`],
  ['@cmd', "'@cmd"],
  ['+380671234567', '+380671234567'],
  ['+1+cmd', "'+1+cmd"],
  ['Ножі; вилки', '"Ножі; вилки"'],
  [null, ''],
])('%s is written as %s', (value, text) => expect(csv([{ a: value }])).toBe(`\uFEFFa\r\n${text}\r\n`))
