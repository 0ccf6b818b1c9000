/*
 * Tests what happens to a field as it is entered or pasted into, by calling the listeners
 * directly. The stubbed `window` gathers them in `heard` by the name of their event, so it must be
 * there before `selectFigures` and `cleanPasted` register.
 */
import { expect, test, vi } from 'vitest'
import { selectFigures } from './fieldEntry'
import { cleanPasted } from './pasted'

type Handle = (event: object) => void
const heard: Record<string, Handle> = {}
/**
 * A real `EventTarget`, since `selectFigures` adds its blur listener to the field itself. It has
 * no `type`, so `inputMode` or `data-replaced` decides.
 */
class Field extends EventTarget {
  select = vi.fn()
  constructor(
    readonly value = '1',
    readonly inputMode = 'numeric',
    readonly dataset: { replaced?: string } = {},
  ) {
    super()
  }
}
vi.stubGlobal('HTMLInputElement', Field)
vi.stubGlobal('window', { addEventListener: (name: string, handle: Handle) => (heard[name] = handle) })
selectFigures()
cleanPasted()
const enter = (event: { target: EventTarget }) => heard.focusin?.(event)

test.each([
  ['a price', new Field('1 200,50', 'decimal'), 1],
  ['a card’s number', new Field('4149 4390 1234 5678'), 0],
  ['a name', new Field('Чашка', 'text'), 0],
  ['a picked name', new Field('Чашка', '', { replaced: 'true' }), 1],
  ['half a figure that was kept', new Field('12', 'numeric', { replaced: 'false' }), 0],
])('%s in a field that is entered', (_, field, times) => {
  enter({ target: field })
  expect(field.select).toHaveBeenCalledTimes(times)
})

const dialog = { closest: () => ({ contains: () => false }) }
test.each([
  ['another field', false, { closest: () => null }, 2],
  ['another window', true, null, 1],
  ['a dialog that came by itself', false, dialog, 1],
])('a figure half typed before %s took the keys is selected only by a new entry', (_, isStillActive, next, times) => {
  const target = new Field()
  const leave = (activeElement: unknown, relatedTarget: unknown) => {
    // The blur listener compares the field with `activeElement`, so this is set before the event
    // goes out.
    vi.stubGlobal('document', { activeElement })
    target.dispatchEvent(Object.assign(new Event('blur'), { relatedTarget }))
  }
  enter({ target })
  leave(isStillActive ? target : null, next)
  enter({ target })
  expect(target.select).toHaveBeenCalledTimes(times)
  // This time the field is left for good. The entry before has used up any mark of an
  // interruption, so the next one selects again.
  leave(null, null)
  enter({ target })
  expect(target.select).toHaveBeenCalledTimes(times + 1)
})

test.each([
  ['\u202a+380 67 123 45 67\u202c', ['insertText', false, '+380 67 123 45 67']],
  ['Чорнии\u0306', ['insertText', false, 'Чорний']],
  ['Дякую 👩‍👧', undefined],
])('of the pasted %j only what can be seen goes in', (text, inserted) => {
  const execCommand = vi.fn(() => true)
  const preventDefault = vi.fn()
  vi.stubGlobal('document', { execCommand })
  heard.paste?.({ clipboardData: { getData: () => text }, preventDefault })
  expect(execCommand.mock.calls).toEqual(inserted ? [inserted] : [])
  // The browser's own paste is held back just when cleaned text goes in; the emoji is left to the
  // browser.
  expect(preventDefault).toHaveBeenCalledTimes(execCommand.mock.calls.length)
})
