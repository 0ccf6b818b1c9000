import { afterEach, expect, test, vi } from 'vitest'
import { closeNote, lookAtNote, notesLeft, OtherNote, saveNoteOver, waitingNote } from './noteOver'

afterEach(() => vi.unstubAllGlobals())

test('what was stored without an answer is no colleague’s; what a colleague writes then is', async () => {
  let stored = 'Дзвонити'
  const write = (text: string, begunFrom: string, isAnswered = true) =>
    saveNoteOver({
      key: 'note:1',
      text,
      begunFrom,
      read: async () => stored,
      async save() {
        stored = text
        if (!isAnswered) throw new Error('No answer')
      },
    })
  await expect(write('Дзвонити після', 'Дзвонити', false)).rejects.toThrow('No answer')
  await write('Дзвонити після шостої', 'Дзвонити')
  // Typed on before the field has heard that this is stored.
  await write('Дзвонити після шостої вечора', 'Дзвонити')
  expect(stored).toBe('Дзвонити після шостої вечора')

  stored = 'Не дзвонити'
  await expect(write('Дзвонити після сьомої', 'Дзвонити після шостої вечора')).rejects.toThrow(OtherNote)
  expect(stored).toBe('Не дзвонити')
})

test.each([
  { isSeen: true, onLine: true, isSent: true },
  { isSeen: false, onLine: true, isSent: false },
  { isSeen: true, onLine: false, isSent: false },
])('a page that closes sends or leaves its text: %o', async ({ isSeen, onLine, isSent }) => {
  const storage = {
    getItem: (key: string) => Reflect.get(stored, key) ?? null,
    setItem: (key: string, text: string) => Reflect.set(stored, key, text),
  }
  const stored = Object.assign(Object.create(storage), { kordyx_token: 'token' })
  vi.stubGlobal('localStorage', stored)
  vi.stubGlobal('navigator', { onLine })
  const note = { text: 'Дзвонити', begunFrom: '', title: '', where: '' }
  const key = `note:${isSeen}:${onLine}`
  if (isSeen) await lookAtNote({ key, begunFrom: '', read: async () => null })
  const send = vi.fn()
  closeNote(key, note, send)
  expect(send).toHaveBeenCalledTimes(isSent ? 1 : 0)
  expect(notesLeft()).toEqual(isSent ? [] : [{ key, note }])
})

test('a session that ends while somebody types leaves the text to its writer alone', async () => {
  const stored: Record<string, string> = { kordyx_token: 'own', kordyx_user: '{"id":7}' }
  const storage = {
    getItem: (key: string) => stored[key] ?? null,
    setItem: (key: string, text: string) => Reflect.set(stored, key, text),
  }
  vi.stubGlobal('localStorage', storage)
  vi.stubGlobal('navigator', { onLine: true })
  await lookAtNote({ key: 'note:7', begunFrom: '', read: async () => null })
  delete stored.kordyx_token
  delete stored.kordyx_user
  const send = vi.fn()
  closeNote('note:7', { text: 'Крихке', begunFrom: '', title: '', where: '' }, send)
  expect(send).not.toHaveBeenCalled()
  const left = () => waitingNote('note:7')?.text
  stored.kordyx_user = '{"id":8}'
  expect(left()).toBeUndefined()
  stored.kordyx_user = '{"id":7}'
  expect(left()).toBe('Крихке')
})
