/*
 * Checks that typed zero is raised to 1, while fractions and wordy text give null.
 */
import { expect, test } from 'vitest'
import { parsePieces } from './wholePieces'

test.each([
  ['350', 350],
  ['1 000', 1000],
  ['12 шт', 12],
  ['0', 1],
  ['0,35', null],
  ['2.5', null],
  ['багато', null],
])('%s is a quantity of %s', (text, pieces) => expect(parsePieces(text)).toBe(pieces))
