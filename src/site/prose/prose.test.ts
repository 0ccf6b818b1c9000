/*
 * Checks the whole path from source text to HTML through `Prose`: headings with anchors, marks
 * inside list items, code that keeps its blank lines and dashes, and escaped tags.
 */
import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { Prose } from './Prose'

test.each([
  ['## Ключ {#keys}', '<h2 id="keys">Ключ</h2>'],
  ['- **а** і `*б*`\n- [в](/blog/)', '<ul><li><b>а</b> і <code>*б*</code></li><li><a href="/blog/">в</a></li></ul>'],
  ['```\n- один\n\n<два>\n```\n\nдалі', '<pre tabindex="0">- один\n\n&lt;два&gt;</pre><p>далі</p>'],
  ['<script>', '<p>&lt;script&gt;</p>'],
])('%j', (source, page) => expect(renderToStaticMarkup(createElement(Prose, { source }))).toBe(page))
