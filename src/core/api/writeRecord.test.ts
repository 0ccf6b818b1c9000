import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { toggled } from '../collections'
import { ApiError } from './failures'
import { knownToUser } from './ownEdits'
import { saveChoice } from './saveChoice'
import { untilWritten, writeBeside, writeRecord } from './writeRecord'

/** A server that keeps a text in its own words. */
let stored: { text: string; paid: boolean }
let answers: 'all' | 'none'
let sent: string[]
let key = 'note:0'
beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('window', new EventTarget())
  stored = { text: '', paid: false }
  answers = 'all'
  sent = []
  key = `note:${Number(key.slice(5)) + 1}`
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const record = () => ({ key, read: async () => ({ ...stored }) })
const send = async ({ text }: { text: string }) => {
  sent.push(text)
  await vi.advanceTimersByTimeAsync(100)
  stored.text = text.toLowerCase()
  if (answers === 'none') throw new ApiError(0, 'No answer')
}
const type = (text: string) => writeRecord(record(), { make: (now) => ({ ...now, text }), send })

test('what the server has made of the user’s own text is his own; what a colleague writes then is not', async () => {
  const seen = { ...stored }
  await type('Крихке')
  expect(knownToUser(key, seen, stored)).toEqual(stored)
  expect(knownToUser(key, { text: 'Крихке', paid: false }, stored)).toEqual(stored)
  stored.text = 'не відправляти'
  expect(knownToUser(key, seen, stored).text).toBe('')
})

test('a colleague who takes the user’s last write back is no user', async () => {
  await type('перше')
  await type('друге')
  const seen = { ...stored }
  stored.text = 'перше'
  expect(knownToUser(key, seen, stored).text).toBe('друге')
})

test('what a write has changed beside what it was asked for is the user’s own too', async () => {
  const seen = { ...stored }
  await writeRecord(record(), {
    async send() {
      stored.paid = true
    },
  })
  expect(knownToUser(key, seen, stored)).toEqual(stored)
})

test('writes go one after the other, and one that would change nothing does not go', async () => {
  await Promise.all([type('а'), type('б'), type('б'), type(' б ')])
  expect(sent).toEqual(['а', 'б'])
  expect(stored.text).toBe('б')
})

test('what needs the record as it is waits; a refusal holds nobody up', async () => {
  const refused = writeRecord(record(), { send: () => Promise.reject(new ApiError(400, 'Ні')) })
  const next = type('в')
  await expect(refused).rejects.toThrow('Ні')
  await untilWritten('note:')
  expect(stored.text).toBe('в')
  await next
})

test('a carrier waits for the writes before him and holds up none; his refusal takes back nothing of theirs', async () => {
  const seen = { ...stored }
  const first = type('а')
  let refuse = () => {}
  const asked = writeBeside(`carrier:${key}`, record(), {
    send({ text }) {
      sent.push(`carrier: ${text}`)
      return new Promise((_, reject) => {
        refuse = () => reject(new ApiError(400, 'Ні'))
      })
    },
  })
  await first
  await vi.waitFor(() => expect(sent).toEqual(['а', 'carrier: а']))
  await type('б')
  await untilWritten(key)
  refuse()
  await expect(asked).rejects.toThrow('Ні')
  expect(knownToUser(key, seen, stored).text).toBe('б')
})

test('after a lost answer the record tells whether it was done', async () => {
  answers = 'none'
  await expect(type('мале')).resolves.toBeUndefined()
  const lost = writeRecord(record(), {
    make: (now) => ({ ...now, text: 'ні' }),
    send: () => Promise.reject(new ApiError(0, 'No answer')),
  })
  const told = expect(lost).rejects.toThrow('No answer')
  await vi.advanceTimersByTimeAsync(2_000)
  await told
})

test('a write ends though nothing can be read after it, and no list is waited for', async () => {
  let isRead = false
  const hanging = {
    key,
    read: () => (isRead ? new Promise<never>(() => {}) : Promise.resolve({ ...stored })),
    refresh: () => new Promise(() => {}),
  }
  const end = vi.fn()
  const send = async () => {
    isRead = true
  }
  void writeRecord(hanging, { send }).then(end)
  await vi.advanceTimersByTimeAsync(9_000)
  expect(end).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1_000)
  expect(end).toHaveBeenCalled()
})

test('what was chosen while an earlier choice was on its way goes whole, and a colleague’s tag stays', async () => {
  let tags: string[] = []
  const went: string[][] = []
  let pressed: Promise<void>[] = []
  async function save(chosen: { tags: string[] }) {
    went.push(chosen.tags)
    if (went.length === 1) pressed = ['передзвонити', 'готово'].map(press)
    tags = chosen.tags
  }
  const press = (tag: string) =>
    saveChoice({ key, read: async () => ({ tags }) }, { tags }, (shown) => ({ tags: toggled(shown.tags, tag) }), save, [
      'tags',
    ])
  await Promise.all(['важливо', 'готово'].map(press))
  await Promise.all(pressed)
  expect(went).toEqual([
    ['важливо', 'готово'],
    ['важливо', 'передзвонити'],
  ])
  const last = press('важливо')
  tags = [...tags, 'опт']
  await last
  expect(tags).toEqual(['передзвонити', 'опт'])
})
