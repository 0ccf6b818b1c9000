/*
 * Pins down how the line markup is read, mostly at its edges, and that the documents admit to
 * being templates.
 */
import { expect, test } from 'vitest'
import { LEGAL_DOCUMENTS } from '../legalDocuments'
import { boldPieces, readLine } from './markup'

test.each([
  ['### 4.1. Назва', 'h3', '4.1. Назва'],
  ['## **Назва**', 'h2', '**Назва**'],
  ['#### Назва', 'paragraph', '#### Назва'],
  ['#Назва', 'paragraph', '#Назва'],
  ['- пункт', 'item', 'пункт'],
  ['   ', 'gap', ''],
])('the line "%s" is a %s', (line, kind, text) => expect(readLine(line)).toEqual({ kind, text }))

// Brackets stand for bold. A lone asterisk inside keeps the pattern from matching, yet the whole
// line is still bold by its two ends.
test.each([
  ['**раз** два', '[раз] два'],
  ['раз ** два', 'раз ** два'],
  ['**раз*два**', '[раз*два]'],
  ['**', '[]'],
])('"%s" is bold as "%s"', (line, shown) => {
  expect(
    boldPieces(line)
      .map(({ text, isBold }) => (isBold ? `[${text}]` : text))
      .join(''),
  ).toBe(shown)
})

test('without an operator both documents say that they are templates', () => {
  for (const { content } of Object.values(LEGAL_DOCUMENTS)) expect(content).toContain('Шаблон: реквізити оператора')
})
