/*
 * Pins how sums and accent colours are written: no-break spaces between thousands, a true minus
 * sign before the currency sign, and the dollar form for a currency other than UAH.
 */
import { expect, test } from 'vitest'
import { accentCssVars } from './accent'
import { adsFormatMoney } from './adsFormat'

test.each([
  [null, 'UAH', '—'],
  [-0.4, 'UAH', '0\u00a0₴'],
  [-12_500.4, 'UAH', '−12\u00a0500\u00a0₴'],
  [-12.5, 'USD', '−$12,50'],
  [100, 'EUR', '$100,00'],
])('%s %s reads %s', (sum, currency, text) => expect(adsFormatMoney(sum, currency)).toBe(text))

test.each([
  ['b6e356', '#C7F95C', '#000000'],
  ['no colour', '#C7F95C', '#000000'],
  ['#000', '#999999', '#FFFFFF'],
  ['#0000FF', '#7373ff', '#FFFFFF'],
])('the accent %s is written as %s and carries the ink %s', (color, text, ink) =>
  expect(accentCssVars(color)).toMatchObject({ '--ah-accent-text': text, '--ah-accent-ink': ink }),
)
