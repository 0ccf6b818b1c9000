/*
 * Checks how the size and line limit of a label's name are chosen, and how the number of copies is
 * bounded.
 */
import { expect, test } from 'vitest'
import { fitLabelFont, labelCopies } from './barcodeLabels'

/** Every letter is half as wide as the text is high. */
const measure = (text: string, size: number) => text.length * size * 0.5

// In the third case three words need three lines: at 1.36 that takes 4.08 of the 4 allowed, at
// 1.32 only 3.96, so 1.32 wins.
test.each([
  ['two short words stay large', 'Чашка біла', 40, 2, [2, 0]],
  ['no name', '', 40, 2, [2, 0]],
  ['a little too long: smaller', `${'а'.repeat(19)} `.repeat(3), 20, 2, [1.32, 0]],
  ['one word wider than the label wraps inside itself', 'а'.repeat(50), 20, 2, [1.6, 0]],
  ['never fits: the smallest size and three lines', 'слово '.repeat(60), 20, 2, [1.2, 3]],
  ['on a tall label six lines', 'слово '.repeat(60), 20, 4, [1.2, 6]],
] as const)('%s', (_, text, width, lines, [size, limit]) => {
  const [fitted, lineLimit] = fitLabelFont(text, width, 2, lines, measure)
  expect([+fitted.toFixed(2), lineLimit]).toEqual([size, limit])
})

test.each([
  [2.9, 2],
  [0, 1],
  [-5, 1],
  [Number.NaN, 1],
  [500, 200],
])('%s copies give %s labels', (asked, printed) => expect(labelCopies(asked)).toBe(printed))
