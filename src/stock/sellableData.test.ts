import { expect, test } from 'vitest'
import { sellableText } from './sellableData'

test.each([
  ['', 'Відерце пляжне, жовте · 5 шт'],
  ['vdr', 'Відерце пляжне, жовте · 5 шт'],
  ['пляжне, ж', 'Відерце пляжне, жовте · 5 шт'],
  ['відерце жовте', 'Відерце пляжне, жовте · 5 шт · відерце жовте'],
])('a suggestion holds the typed text, or the browser would hide it: "%s"', (typed, text) => {
  expect(sellableText({ sku: 'VDR-YEL', name: 'Відерце пляжне, жовте', qty: 5 }, typed)).toBe(text)
})
