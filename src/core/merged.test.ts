/*
 * Checks the three-way merge of a form: `opened` is the common start, over which a row lays the
 * user's changes and those of others. Where both changed a field differently, the user's value
 * stays and the field is named as a conflict.
 */
import { expect, test } from 'vitest'
import { merged, mergedList, ownChanges } from './merged'

const opened = { name: 'Чай', price: 100, note: '', box: { length: 10, width: 10 }, sizes: [1, 2] }
type Card = typeof opened

// After the title come the user's changes, the others', the expected outcome and the conflicts. A
// box of 10 by 10 made 20 by 10 here and 10 by 5 there merges to 20 by 5, since records are merged
// field by field.
test.each<[string, Partial<Card>, Partial<Card>, Partial<Card>, string[]]>([
  ['each changed another field', { price: 120 }, { name: 'Кава' }, { price: 120, name: 'Кава' }, []],
  ['both changed one alike', { price: 120 }, { price: 120 }, { price: 120 }, []],
  ['both changed one', { price: 120 }, { price: 90, name: 'Кава' }, { price: 120, name: 'Кава' }, ['price']],
  [
    'each changed another side',
    { box: { length: 20, width: 10 } },
    { box: { length: 10, width: 5 } },
    { box: { length: 20, width: 5 } },
    [],
  ],
  ['a list goes as a whole', { sizes: [1, 3] }, { sizes: [2] }, { sizes: [1, 3] }, ['sizes']],
  ['emptied by the user', { name: '' }, { price: 90 }, { name: '', price: 90 }, []],
  ['saved by the user and trimmed by the server', { name: 'Кава ' }, { name: 'Кава' }, { name: 'Кава ' }, []],
])('%s', (_, own, theirs, both, conflicts) => {
  expect(merged(opened, { ...opened, ...own }, { ...opened, ...theirs })).toEqual({
    value: { ...opened, ...both },
    conflicts,
  })
  // A nested record comes back whole, with its unchanged width beside the changed length.
  expect(ownChanges(opened, { ...opened, ...own })).toEqual(own)
})

test('what is missing, null or empty is no change', () => {
  const answer: { note?: string | null; tags: string[] } = { tags: [] }
  expect(ownChanges(answer, { note: '', tags: [] })).toEqual({})
  // The note was missing and is now null, which reads alike: nobody else has touched it.
  expect(merged(answer, { note: 'Крихке', tags: [] }, { note: null, tags: [] }).conflicts).toEqual([])
})

test('a number and its text are no change, but a code and its digits are', () => {
  // `Number('12.00')` equals 12, while two texts are compared as they stand, so the leading 0
  // counts.
  expect(ownChanges<object>({ sum: '12.00', code: '012' }, { sum: 12, code: '12' })).toEqual({ code: '12' })
})

test('a condition that the user took away does not come back', () => {
  type Rule = { conditions: { city?: string; sum?: number } }
  const [before, typed]: Rule[] = [{ conditions: { city: 'Київ', sum: 5 } }, { conditions: { sum: 5 } }]
  // `toEqual` would let a leftover `city: undefined` pass; the key itself must be gone.
  expect(merged(before as Rule, typed as Rule, { conditions: { city: 'Київ', sum: 7 } }).value).toStrictEqual({
    conditions: { sum: 7 },
  })
})

test.each([
  [['a'], ['a', 'b'], ['a', 'c'], ['a', 'c', 'b']],
  [['a', 'b'], ['b'], ['a', 'b', 'c'], ['b', 'c']],
  [['a'], ['a', 'b'], ['b'], ['b']],
])('%j, of which the user made %j and others %j', (before, typed, now, both) =>
  expect(mergedList(before, typed, now)).toEqual(both),
)
