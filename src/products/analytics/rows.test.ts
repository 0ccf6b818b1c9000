/*
 * Renders the name cell of a decision row to static markup for an item whose own marketplace is an
 * empty string, so the marketplace in the context alone decides whether the competitor count
 * appears.
 */
import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import type { ProductDecisionRecord } from '../decision'
import { NameCell, type RowContext } from './decisionCells'

test.each([
  ['prom', true],
  ['rozetka', false],
])('goods that name no marketplace are of the tab’s: on %s they show competitors: %s', (marketplace, isShown) => {
  const item = { marketplace: '', name: 'Ніж', dup_names: [], quantity_in_stock: 1, competitors: { count: 3 } }
  const row = { item: item as unknown as ProductDecisionRecord, context: { marketplace } as RowContext }
  expect(renderToStaticMarkup(createElement(NameCell, row)).includes('3 конк')).toBe(isShown)
})
