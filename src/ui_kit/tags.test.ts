/*
 * Checks that a typed tag is trimmed, cut to 32 signs and not added twice, whatever its letter
 * case.
 */
import { expect, test } from 'vitest'
import { suggestedTags, withTag } from './tags'

const TAGS = ['Подарунок']

test.each([
  ['  терміново ', [...TAGS, 'терміново']],
  ['ПОДАРУНОК', TAGS],
  ['   ', TAGS],
  ['о'.repeat(40), [...TAGS, 'о'.repeat(32)]],
])('"%s" gives %j', (typed, expected) => expect(withTag(TAGS, typed)).toEqual(expected))

test('what is popular is suggested, but not what is there already', () => {
  const popular = ['подарунок', 'VIP', 'опт', 'опт-2', 'a', 'b', 'c', 'd'].map((tag) => ({ tag, count: 1 }))
  const names = (typed: string) => suggestedTags(popular, TAGS, typed).map(({ tag }) => tag)
  // Seven remain once 'подарунок' is left out, and six are the limit: 'd' falls away.
  expect(names('')).toEqual(['VIP', 'опт', 'опт-2', 'a', 'b', 'c'])
  expect(names(' ОПТ ')).toEqual(['опт', 'опт-2'])
})
