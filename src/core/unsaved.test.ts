/*
 * Drives the module's real state with a stubbed window and document. Kept texts count as unsaved
 * until they are dropped or their loss is accepted; as that state outlives a test, each one ends
 * with nothing unsaved.
 */
import { createElement } from 'react'
import { renderToString } from 'react-dom/server'
import { expect, test, vi } from 'vitest'
import { forgetKept, readKept, writeKept } from './kept'
import { hasUnsaved, mayReload } from './unsaved'
import { useKeptText } from './useKeptText'

test('work that would end with the page is asked about before a reload', () => {
  const page = { confirm: () => false, __kxBusy: 1 }
  vi.stubGlobal('window', page)
  vi.stubGlobal('document', { activeElement: null })
  // The check of the focused field uses instanceof, which throws if this name is undefined, even
  // with nothing focused.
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
  writeKept('reply:7', 'Добрий день')
  expect([mayReload(), hasUnsaved()]).toEqual([false, true])
  // A refusal holds until a queued microtask clears it; this callback runs after that one, so the
  // next call asks again.
  return Promise.resolve().then(() => {
    confirm.mockReturnValue(true)
    // The browser has nothing left to ask about.
    expect([mayReload(), hasUnsaved()]).toEqual([true, false])
    forgetKept()
    expect(readKept('reply:7')).toBeUndefined()
  })
})

const BLANK = { name: '', color: 'blue' }
type Change = ReturnType<typeof useKeptText<typeof BLANK>>[1]
function StatusForm({ drawn }: { drawn: Change[] }) {
  drawn.push(useKeptText('status', BLANK, ({ name }) => name !== '')[1])
  return null
}

test('a colour or a date that is chosen beside a text waits only with the text', () => {
  const drawn: Change[] = []
  renderToString(createElement(StatusForm, { drawn }))
  // The form is drawn once, so later changes go through an old setter: it must start from the kept
  // value or its ref, not from what was drawn.
  const change = (part: Partial<typeof BLANK>) => drawn[0]?.((now) => ({ ...now, ...part }))
  change({ color: 'red' })
  expect(hasUnsaved()).toBe(false)
  change({ name: 'Пакуємо', color: 'red' })
  expect([hasUnsaved(), readKept('status')]).toEqual([true, { name: 'Пакуємо', color: 'red' }])
  // Without a name the form isn't begun: its start replaces the kept value, and red stays only as
  // the form's own choice.
  change({ name: '' })
  expect(hasUnsaved()).toBe(false)
})
