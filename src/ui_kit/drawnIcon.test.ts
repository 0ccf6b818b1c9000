/*
 * Renders an icon made by `drawnIcon` and the `Square` of lucide-react with the same props, and
 * expects the same markup from both.
 */
import { type LucideProps, Square } from 'lucide-react'
import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { drawnIcon } from './drawnIcon'

const BuiltSquare = drawnIcon([['rect', { width: '18', height: '18', x: '3', y: '3', rx: '2' }]])
/**
 * Leaves out `xmlns` and `class`, then sorts the tags and attributes, so that their order doesn't
 * count.
 */
const partsOf = (icon: React.ReactElement) =>
  renderToStaticMarkup(icon)
    .replace(/ (xmlns|class)="[^"]*"/g, '')
    .match(/[\w-]+="[^"]*"|[<>/\w]+/g)
    ?.sort()

test.each<Omit<LucideProps, 'ref'>>([
  {},
  { size: 16, strokeWidth: 1.5, color: 'red', fill: 'currentColor', style: { opacity: 0.5 } },
  { 'aria-label': 'Зупинити', role: 'img' },
  { 'aria-hidden': true, size: '1em' },
])('a built icon is drawn like the one of the package: %o', (props) => {
  expect(partsOf(createElement(BuiltSquare, props))).toEqual(partsOf(createElement(Square, props)))
})
