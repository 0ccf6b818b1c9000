/*
 * Checks what outlives the end of a session: the same user finds the unsent reply again, somebody
 * else finds nothing. Every test starts with user 1 signed in under the token `first`, on a fake
 * storage with a draft and the lock switched on.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { SignedIn } from '@/core/session'
import { beginSession, leaveLockedSession, PHONE_FACE, phoneLogout } from './phoneSession'

const signIn = (id: number, token: string) => beginSession({ token, user: { id } } as SignedIn)
const refuse = (token: string) => PHONE_FACE.onSessionRefused?.(token)
function refusedAndBack(id: number) {
  refuse('first')
  return signIn(id, 'second')
}
const OWN = { chat_draft_7: 'Доброго дня', kx_bio_lock: '1' }
let stored: Record<string, string>

beforeEach(async () => {
  // The methods sit on the prototype and the entries on the object itself, so `Object.keys` and
  // comparisons meet only stored data, and a test can swap one method.
  stored = Object.create({
    getItem: (key: string) => stored[key] ?? null,
    setItem: (key: string, value: string) => Object.assign(stored, { [key]: value }),
    removeItem: (key: string) => delete stored[key],
  })
  vi.stubGlobal('localStorage', stored)
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('fetch', async () => Response.json({}))
  await signIn(1, 'first')
  Object.assign(stored, OWN)
})

// `earlier` isn't the current token, so that refusal changes nothing. In the row with somebody
// else, the remembered `1` differs from `2`, and all is cleared before the new session is stored.
test.each([
  ['a refusal', () => refuse('first'), true],
  ['a late refusal of another session', () => refuse('earlier'), true],
  ['a refusal and the same person', () => refusedAndBack(1), true],
  ['a refusal and somebody else', () => refusedAndBack(2), false],
  ['a sign-out', phoneLogout, false],
])('after %s the unsent reply and the lock are there: %s', async (_, end, isThere) => {
  await end()
  expect(Object.keys(OWN).filter((key) => key in stored)).toEqual(isThere ? Object.keys(OWN) : [])
})

test.each([
  [1, 'Доброго дня'],
  [2, undefined],
])('the lock is left for the password, and user %i signs in: the unsent reply is %s', async (id, reply) => {
  // Leaving the lock switches it off, hence `undefined` for `kx_bio_lock` in both rows; only the
  // draft depends on who comes back.
  leaveLockedSession()
  expect(stored).not.toHaveProperty('kordyx_token')
  await signIn(id, 'second')
  expect([stored.chat_draft_7, stored.kx_bio_lock]).toEqual([reply, undefined])
})

test('who signs in where the browser keeps nothing is told why', async () => {
  Object.getPrototypeOf(stored).setItem = () => {
    throw new DOMException('denied', 'SecurityError')
  }
  await expect(signIn(1, 'second')).rejects.toThrow('Браузер не зберігає')
})
