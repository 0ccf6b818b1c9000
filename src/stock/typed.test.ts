import { expect, test } from 'vitest'
import { parseWhole } from './typed'

test.each([
  ['12 шт', 12],
  ['1 500', 1500],
  ['1\u00a0500', 1500],
  [' -3', -3],
  ['2,9', 2],
  ['шт', null],
  ['', null],
])('%j counts as %j pieces', (text, pieces) => expect(parseWhole(text)).toBe(pieces))
