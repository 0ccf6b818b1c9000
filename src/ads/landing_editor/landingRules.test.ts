/*
 * Pins down the rules that the landing editor's pure helpers keep: photo references survive a
 * changed list, usage texts name the right blocks, a new block lands before the last order form,
 * and issue paths read as words. Each test is a table of cases run on small made-up blocks.
 */
import { expect, test } from 'vitest'
import type { LandingSection, SectionContent } from '../landingConfig'
import { issueFieldLabel } from './issueFieldLabel'
import { withSection } from './landingBlocks'
import { photoUsageTexts, reorderLandingPhotos } from './landingPhotos'

/**
 * The id equals the type, so two blocks of one type share an id; the helpers tested here don't
 * look at ids.
 */
const block = (type: string, content: SectionContent = {}, enabled = true): LandingSection => ({
  id: type,
  type,
  variant: '',
  enabled,
  tone: null,
  content,
})

// The first case removes b, so the item that showed it is left empty; the second only changes the
// order, so all references stay with new numbers.
test.each([
  [['a', 'c'], { image: 1, images: [1, 0], items: [{}, { image: '/own.png' }], count: 2 }],
  [['c', 'a', 'b'], { image: 0, images: [0, 2, 1], items: [{ image: 2 }, { image: '/own.png' }], count: 2 }],
])('blocks keep their pictures when the photos become %j', (photos, content) => {
  const sections = [
    block('feature', { image: 2, images: [2, 1, 0], items: [{ image: 1 }, { image: '/own.png' }], count: 2 }),
  ]
  const changed = reorderLandingPhotos({ template: 'clean', photos: ['a', 'b', 'c'], sections }, photos)
  // Strict equality matters: a leftover `image: undefined` would pass `toEqual` but fails here.
  expect(changed.sections?.[0]?.content).toStrictEqual(content)
})

// A hidden hero gives its photos no text, and a gallery without a list of its own shows all but
// the first photo.
test.each([
  [
    [block('hero'), block('feature', { image: 1 })],
    ['головне фото', 'галерея вгорі, feature', 'галерея вгорі'],
  ],
  [
    [block('hero', {}, false), block('gallery')],
    ['', 'gallery', 'gallery'],
  ],
  [[block('gallery', { images: [0] })], ['gallery', '', '']],
])('tells where each photo is shown', (sections, texts) => {
  expect(photoUsageTexts({ template: 'clean', photos: ['a', 'b', 'c'], sections })).toEqual(texts)
})

// With two order forms the new block goes before the last one; an added order form goes to the
// very end.
test.each([
  ['hero order_form faq order_form', 'specs', 'hero order_form faq specs order_form'],
  ['order_form faq', 'order_form', 'order_form faq order_form'],
  ['hero', 'faq', 'hero faq'],
])('into "%s" comes %s', (before, added, after) => {
  const sections = withSection(
    before.split(' ').map((type) => block(type)),
    block(added),
  )
  expect(sections.map(({ type }) => type).join(' ')).toBe(after)
})

test.each([
  ['items.2.text', 'Пункт 3 → Текст'],
  ['0.own', 'own'],
  ['', ''],
])('the field "%s" is called "%s"', (path, label) => expect(issueFieldLabel(path)).toBe(label))
