import { expect, test, vi } from 'vitest'
import { forgetKept, isAnythingUnsaved, keep, keptAt, mayReload } from './unsaved'

test('work that would end with the page is asked about before a reload', () => {
  const page = { confirm: () => false, __kxBusy: 1 }
  vi.stubGlobal('window', page)
  vi.stubGlobal('document', { activeElement: null })
  vi.stubGlobal('HTMLElement', class {})
  expect(mayReload()).toBe(false)
  page.__kxBusy = 0
  expect(mayReload()).toBe(true)
})

test('a reload asks once, and whoever stays keeps what is typed', () => {
  const confirm = vi.fn(() => false)
  vi.stubGlobal('window', { addEventListener() {}, removeEventListener() {}, confirm })
  vi.stubGlobal('document', { activeElement: null })
  vi.stubGlobal('HTMLElement', class {})
  expect(mayReload()).toBe(true)
  expect(confirm).not.toHaveBeenCalled()
  keep('reply:7', 'Добрий день')
  expect([mayReload(), isAnythingUnsaved()]).toEqual([false, true])
  return Promise.resolve().then(() => {
    confirm.mockReturnValue(true)
    // The browser has nothing left to ask about.
    expect([mayReload(), isAnythingUnsaved()]).toEqual([true, false])
    forgetKept()
    expect(keptAt('reply:7')).toBeUndefined()
  })
})
