/*
 * Checks which text `Loaded` shows for each state of a read, rendered to a string without a DOM,
 * so no effects run.
 */
import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { Loaded } from './Loaded'

// Empty data counts as nothing found only when it is neither stale nor loading; rows already there
// are shown even while stale.
test.each([
  [{ data: [] }, 'Нічого не знайдено'],
  [{ data: [], isStale: true }, 'Шукаю'],
  [{ data: [], isLoading: true }, 'Шукаю'],
  [{ data: ['Термос'], isStale: true }, 'Термос'],
])('%j reads "%s"', (answer, text) => {
  const read = { ...answer, mutate: () => {} }
  const texts = { empty: 'Нічого не знайдено', loadingText: 'Шукаю', children: (rows: string[]) => rows.join() }
  expect(renderToStaticMarkup(createElement(Loaded<string[]>, { read, ...texts }))).toContain(text)
})
