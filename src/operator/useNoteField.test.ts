import { type ChangeEvent, createElement } from 'react'
import { renderToString } from 'react-dom/server'
import { afterEach, expect, test, vi } from 'vitest'
import { useNoteField } from './useNoteField'

afterEach(() => vi.unstubAllGlobals())

interface Props {
  record: string
  stored: string
  save: () => Promise<unknown>
  drawn: ReturnType<typeof useNoteField>[]
}
function Row({ record, stored, save, drawn }: Props) {
  drawn.push(useNoteField(record, stored, { read: async () => stored, save }))
  return null
}
/** The field as it is when its row comes onto the screen. */
function fieldOver(stored: string, record: string, save: Props['save']) {
  const drawn: Props['drawn'] = []
  renderToString(createElement(Row, { record, stored, save, drawn }))
  return (drawn[0] as Props['drawn'][0]).field
}

test.each([
  { meanwhile: 'Новий', saves: 1 },
  { meanwhile: 'Просить рахунок', saves: 0 },
])('a text that waited for its row is saved only over the note that it was typed over: %o', async (row) => {
  vi.stubGlobal('window', new EventTarget())
  const save = vi.fn(async () => {})
  const target = { value: 'Дзвонив, зайнято' }
  fieldOver('Новий', row.meanwhile, save).onChange({ target } as ChangeEvent<HTMLInputElement>)
  const field = fieldOver(row.meanwhile, row.meanwhile, save)
  expect(field.value).toBe('Дзвонив, зайнято')
  field.onBlur()
  await new Promise((done) => setTimeout(done))
  expect(save).toHaveBeenCalledTimes(row.saves)
})
