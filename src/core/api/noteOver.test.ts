import { expect, test } from 'vitest'
import { OtherNote, saveNoteOver } from './noteOver'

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
  expect(stored).toBe('Дзвонити після шостої')

  stored = 'Не дзвонити'
  await expect(write('Дзвонити після сьомої', 'Дзвонити після шостої')).rejects.toThrow(OtherNote)
  expect(stored).toBe('Не дзвонити')
})
