import { createElement } from 'react'
import { renderToString } from 'react-dom/server'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { declareQuestions } from '../askFirst'
import { onEvent, type Toast } from '../events'
import { ApiError } from './failures'
import { useWrite, type Write, writeGuard } from './useWrite'

let told: string[]
beforeEach(() => {
  told = []
  vi.stubGlobal('window', new EventTarget())
  onEvent('toast', ({ text = '' }) => told.push(text))
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

interface Props {
  reread?: () => Promise<unknown>
  guard?: ReturnType<typeof writeGuard>
  drawn: Write[]
}
function Button({ drawn, ...options }: Props) {
  drawn.push(useWrite({ ...options, notice: 'Не збережено' }))
  return null
}

/** The `write` of one drawing: what guards it must hold before the next one. */
function drawnWrite(reread?: Props['reread'], guard?: Props['guard']) {
  const drawn: Write[] = []
  renderToString(createElement(Button, { reread, guard, drawn }))
  return (drawn[0] as Write).write
}
const failing = (status: number) => () => Promise.reject(new ApiError(status, 'Відмова'))

test('a second press of a row is ignored while its first runs, that of another row is not', async () => {
  const write = drawnWrite()
  const presses = [7, 7, 8].map((key) => write(async () => {}, { key }))
  expect(await Promise.all(presses)).toEqual([true, false, true])
  expect(await write(async () => {}, { key: 7 })).toBe(true)
})

test.each([0, 502, 504, 200])(
  'after a lost answer (%i) nothing is sent until the records are read twice',
  async (status) => {
    vi.useFakeTimers()
    const reread = vi.fn(async () => {})
    const write = drawnWrite(reread)
    const first = write(failing(status))
    // The server may still be at work.
    await vi.advanceTimersByTimeAsync(1_900)
    const send = vi.fn()
    await write(send)
    expect(send).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(100)
    expect(await first).toBe(false)
    expect(reread).toHaveBeenCalledTimes(2)
    expect(told).toEqual([expect.stringContaining('могла виконатися')])
    expect(await write(send)).toBe(true)
  },
)

test.each([409, 502])('a refusal (%i) is told in its own words, without a re-read', async (status) => {
  const reread = vi.fn()
  const detail = 'Відмова'
  await drawnWrite(reread)(() => Promise.reject(new ApiError(status, detail, { detail })))
  expect(reread).not.toHaveBeenCalled()
  expect(told).toEqual(['Відмова'])
})

test.each([
  ['was never sent', [false, false], 0],
  ['may have been sent while the network came back', [false, true], 1],
  ['was sent before the network went', [true, false], 1],
])('without an answer, a write that %s', async (_what, [before, after], questions) => {
  const confirm = vi.fn()
  const device = { onLine: before }
  vi.stubGlobal('confirm', confirm)
  vi.stubGlobal('navigator', device)
  const write = drawnWrite(failing(0))
  await write(() => {
    device.onLine = after
    return failing(0)()
  })
  await write(async () => {})
  expect(confirm).toHaveBeenCalledTimes(questions)
})

test('where the records cannot be read, the write goes again only after a yes', async () => {
  const confirm = vi.fn().mockReturnValueOnce(false).mockReturnValueOnce(true)
  vi.stubGlobal('confirm', confirm)
  const write = drawnWrite(failing(0))
  await write(failing(504))
  expect(told).toEqual([expect.stringContaining('Невідомо')])
  const send = vi.fn()
  expect([await write(send), await write(send), await write(send)]).toEqual([false, true, true])
  expect(confirm).toHaveBeenCalledTimes(2)
})

test('whoever leaves and comes back neither sends a second time meanwhile, nor unasked after a lost answer', async () => {
  const confirm = vi.fn().mockReturnValue(false)
  vi.stubGlobal('confirm', confirm)
  const guard = writeGuard()
  const opened = () => drawnWrite(failing(0), guard)
  const send = vi.fn()
  const first = opened()(failing(504))
  await opened()(send)
  expect(confirm).not.toHaveBeenCalled()
  await first
  await opened()(send)
  expect(confirm).toHaveBeenCalledOnce()
  expect(send).not.toHaveBeenCalled()
})

test('what asks first is sent after a yes alone', async () => {
  const write = drawnWrite()
  const send = vi.fn()
  for (const isWanted of [false, true]) {
    declareQuestions(async () => isWanted)
    expect(await write(send, { asks: { title: 'Видати чек на 329 ₴?', verb: 'Видати' } })).toBe(isWanted)
    expect(send).toHaveBeenCalledTimes(Number(isWanted))
  }
})

test('a way back is offered once, with what was done, also when its button has gone; its failure is told', async () => {
  const notices: Toast[] = []
  onEvent('toast', (toast) => notices.push(toast))
  const write = drawnWrite()
  const back = vi.fn(failing(409))
  await write(async () => 7, { undo: (id) => ({ done: `Правило ${id} видалено`, back }) })
  await vi.waitFor(() => expect(notices).toHaveLength(1))
  expect(notices).toMatchObject([{ ok: true, title: 'Правило 7 видалено', action: { label: 'Скасувати' } }])
  await notices[0]?.action?.run()
  expect(back).toHaveBeenCalledOnce()
  expect(notices[1]).toMatchObject({ ok: false, title: 'Не скасовано', text: 'Відмова' })
})
