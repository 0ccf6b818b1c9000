/*
 * Checks that writeListing can be fed its own result without piling up text or repeating title
 * parts, and that its search words don't break off at a preposition.
 */
import { expect, test } from 'vitest'
import { KNOWN_PRODUCTS } from './playedProducts'
import { writeListing } from './playedWriter'

test.each([
  ...KNOWN_PRODUCTS,
  { title: 'Термос 0.75 л', description: '', specs: {} },
  { title: 'Ваза', description: 'Ваза з глини.\n\nЛіпили руками.\nМатеріал: глина\nВисота: 30 см', specs: {} },
])('the text about «$title» that is written anew from a draft holds the old one once', (product) => {
  const first = writeListing(product, 1)
  for (const title of first.title_variants) {
    const again = writeListing({ ...first, title }, 1)
    // Drops the opening sentence, which repeats the title and so differs between variants; what
    // follows it has to be identical.
    const prose = (text: string) => text.slice(text.indexOf('. ') + 2)
    expect(prose(again.description)).toBe(prose(first.description))
    expect(again.title_variants[0]).toBe(title)
    for (const variant of again.title_variants) {
      // Variants join their parts with a comma and a space, so a part added twice makes the set
      // smaller than the list.
      const parts = variant.split(', ')
      expect(new Set(parts).size, variant).toBe(parts.length)
    }
  }
})

test('search words end with no preposition', () => {
  const { keywords } = writeListing({ title: 'Крем для обличчя з ніацинамідом', description: '', specs: {} })
  expect(keywords).toContain('купити крем для обличчя')
  expect(keywords).not.toContain('крем для')
})
