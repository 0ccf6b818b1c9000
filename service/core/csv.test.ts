import { expect, test } from 'vitest'
import { csv } from './csv'

test.each([
  [1200.5, '1200,5'],
  ['=HYPERLINK("x")', `"'=HYPERLINK(""x"")"`],
  ['@cmd', "'@cmd"],
  ['+380671234567', '="+380671234567"'],
  ['0593116392134', '="0593116392134"'],
  ['20456303163848', '="20456303163848"'],
  ['+38 (067) 123', '+38 (067) 123'],
  ['481', '481'],
  ['+1+cmd', "'+1+cmd"],
  ['Ножі; вилки', '"Ножі; вилки"'],
  [null, ''],
])('%s is written as %s', (value, text) => expect(csv([{ a: value }])).toBe(`\uFEFFa\r\n${text}\r\n`))
