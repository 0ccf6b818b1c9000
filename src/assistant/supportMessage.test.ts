/*
 * Checks how unlistedOf and settled pair local messages with the server's list. Most cases use
 * photos with one name and no text, which only their ids and states can tell apart.
 */
import { expect, test } from 'vitest'
import {
  type LocalSupportMessage,
  newLocalMessage,
  type SupportMessageRecord,
  settled,
  unlistedOf,
} from './supportMessage'

const ATTACHED = { kind: 'photo', name: 'image.jpg' }
/**
 * With `after` at 10, only a listed id of 11 or more can be a copy.
 */
const written = (id: LocalSupportMessage['id'], state: LocalSupportMessage['state']): LocalSupportMessage => ({
  id,
  state,
  direction: 'in',
  text: '',
  attachment: ATTACHED,
  created_at: '',
  after: 10,
})
const listed = (...ids: number[]) =>
  ids.map((id): SupportMessageRecord => ({ id, direction: 'in', text: '', attachment: ATTACHED, created_at: '' }))

// Each row gives the local states, the listed ids and the local ids left over. In the first, 10 is
// too old and 11 goes to tmp1, because 'sent' is matched before 'failed', so tmp0 stays.
test.each<[string, LocalSupportMessage['state'][], number[], string[]]>([
  ['the copy of the second photo is not the first, which failed', ['failed', 'sent'], [10, 11], ['tmp0']],
  ['nor while the second is on its way', ['failed', 'sending'], [11], ['tmp0']],
  ['a lost answer: both are there', ['failed', 'sent'], [11, 12], []],
  ['an older photo of the same name is no copy', ['failed'], [9, 10], ['tmp0']],
])('%s', (_, states, ids, left) => {
  const locals = states.map((state, index) => written(`tmp${index}`, state))
  expect(unlistedOf(locals, listed(...ids)).map(({ id }) => id)).toEqual(left)
})

test('a photo is known again without its name, and is no text', () => {
  const nameless = listed(11).map((one) => ({ ...one, attachment: { kind: 'photo' } }))
  expect(unlistedOf([written('tmp0', 'sent')], nameless)).toEqual([])
  // The texts are equally empty, but a message without a file can't have a photo for its copy.
  expect(unlistedOf([{ ...written('tmp0', 'sent'), attachment: null }], nameless)).toHaveLength(1)
})

test('what was written before the list has come is none of its older messages', () => {
  // No list is known yet, so `after` is infinity and id 7 doesn't match, though the words are the
  // same.
  const hello = newLocalMessage('Добрий день', undefined, undefined)
  const [older] = listed(7)
  expect(unlistedOf([hello], [{ ...older, text: hello.text, attachment: null } as SupportMessageRecord])).toEqual([
    hello,
  ])
})

test('what failed stays when the list comes again, and goes once it has come late', () => {
  // Here 11 is used up by tmp1, and tmp0's `after` rises from 10 to 11. The same list can't claim
  // tmp0 the next time, but 12 can.
  const left = settled([written('tmp0', 'failed'), written('tmp1', 'sent')], listed(11))
  expect(unlistedOf(left, listed(11))).toHaveLength(1)
  expect(unlistedOf(left, listed(11, 12))).toEqual([])
})
