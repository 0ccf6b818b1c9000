import { expect, test, vi } from 'vitest'
import { selectOnEntry } from './selectOnEntry'

const dialog = { closest: () => ({ contains: () => false }) }
test.each([
  ['another field', false, { closest: () => null }, 2],
  ['another window', true, null, 1],
  ['a dialog that came by itself', false, dialog, 1],
])('a figure half typed before %s took the keys is selected only by a new entry', (_, isStillActive, next, times) => {
  const target = Object.assign(new EventTarget(), { select: vi.fn() }) as unknown as HTMLInputElement
  const leave = (activeElement: unknown, relatedTarget: unknown) => {
    vi.stubGlobal('document', { activeElement })
    target.dispatchEvent(Object.assign(new Event('blur'), { relatedTarget }))
  }
  selectOnEntry({ target })
  leave(isStillActive ? target : null, next)
  selectOnEntry({ target })
  expect(target.select).toHaveBeenCalledTimes(times)
  leave(null, null)
  selectOnEntry({ target })
  expect(target.select).toHaveBeenCalledTimes(times + 1)
})
