import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { LineInput } from './LineEditor'

test.each([
  ['≈12', 'decimal', true],
  ['12,5', 'decimal', false],
  ['', 'decimal', false],
  ['шт', 'text', false],
] as const)('a line with "%s" in a %s field keeps its form from being sent: %s', (value, inputMode, isKept) => {
  const drawn = renderToStaticMarkup(createElement(LineInput, { label: 'Кількість', value, inputMode, onChange() {} }))
  expect(drawn.includes('data-unreadable')).toBe(isKept)
})
