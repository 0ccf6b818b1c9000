/*
 * Pins down four rules by plain input and output: which category a product name falls into, how
 * pasted text becomes table rows, which photos outlive the restoring of a draft, and which shop is
 * proposed first for publishing. Each function gets all it needs as arguments, so the cases share
 * nothing but the small shop fixtures.
 */
import { expect, test } from 'vitest'
import type { ShopRecord } from '@/core/shop'
import { withDraftPhotos } from './builder/builderState'
import { detectCardCategory } from './cardCategories'
import { tableRows } from './images/tableTexts'
import type { ListingDraftRecord } from './listingDraft'
import type { BuilderPhoto } from './productCard'
import { startingPromShop } from './publish/publishParts'

// The word has to match, not just a run of letters: "Крем для рук" is beauty, while "Кремовий"
// only begins alike and stays in `all`. Capitals make no difference, and a missing name also ends
// in `all`.
test.each([
  ['Кремовий чохол', 'all'],
  ['Крем для рук', 'beauty'],
  ['Дитячий велосипед', 'kids'],
  ['Гідродриль', 'all'],
  ['ФУТБОЛКА чоловіча', 'clothes'],
  ['Туш', 'all'],
  [undefined, 'all'],
])('%s belongs to %s', (name, category) => expect(detectCardCategory(name)).toBe(category))

test('a table is cut at semicolons, tabs and wide gaps', () => {
  // The doubled semicolon yields no empty cell, and the line holding one space yields no row.
  expect(tableRows('Матеріал;;сталь\n \nРозмір  S\tM')).toEqual([
    ['Матеріал', 'сталь'],
    ['Розмір', 'S', 'M'],
  ])
})

test('a restored card keeps its tasks and the picture that its draft has not seen', () => {
  const main: BuilderPhoto = { source: 'a', kind: 'generated', task: 'main' }
  const late: BuilderPhoto = { source: 'b', kind: 'generated', task: 'use', isUnsaved: true }
  // The draft lists only `a`. `removed` is absent from it and not unsaved, so it goes; `b` is
  // absent too, but its `isUnsaved` keeps it.
  const known: BuilderPhoto[] = [main, { source: 'removed', kind: 'web' }, late]
  expect(withDraftPhotos(known, ['a'], (photo) => photo.isUnsaved)).toEqual([main, late])
})

const SHOPS = [1, 2, 3].map((id) => ({ id }) as ShopRecord)
/**
 * With shop 2 taken, moving on gives 1, the first free shop, and not the 3 passed as last
 * argument. That 3 is the answer when one of the drafts has not been published yet.
 */
const published = { status: 'published', published_shop_id: 2 }
test.each([
  { drafts: [published], toOtherShop: false, shop: 2 },
  { drafts: [{ ...published, status: 'failed' }], toOtherShop: false, shop: 2 },
  { drafts: [published], toOtherShop: true, shop: 1 },
  { drafts: [{ ...published, prom_shops: [1, 2] }], toOtherShop: true, shop: 3 },
  { drafts: [published, { status: 'draft' }], toOtherShop: false, shop: 3 },
])('the goods $drafts go to the shop $shop, to another one: $toOtherShop', ({ drafts, toOtherShop, shop }) =>
  expect(startingPromShop(drafts as ListingDraftRecord[], SHOPS, toOtherShop, 3)).toBe(shop),
)
