import { preload } from 'swr'
import { afterEach, expect, test, vi } from 'vitest'
import { fetchFile } from '../files'
import { declareGaps } from './contract'
import { isUnanswered } from './failures'
import { apiFetcher, beginsWith, readAhead, refreshKeys } from './reads'
import { sendJson } from './requests'

declare module './contract' {
  interface Contract {
    'POST /api/things': object
    'GET /api/early': { answer: { rows: { name: string }[] } }
  }
}

// The cache reads ahead only in a browser, and looks but once whether this is one.
vi.hoisted(() => vi.stubGlobal('window', {}))

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test.each([
  ['/api/users', '/api/users', true],
  ['/api/users', '/api/users/7', true],
  ['/api/users', '/api/users?page=2', true],
  ['/api/users', '/api/users-profit', false],
  ['/api/orders/1', '/api/orders/12', false],
  ['/api/dropper-', '/api/dropper-links', true],
])('a write to %s refreshes %s: %s', (prefix, key, is) => expect(beginsWith(key, [prefix])).toBe(is))

test('reads that begin together share one answer, but never across a write', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  let writes = 0
  vi.stubGlobal('window', {})
  vi.stubGlobal('fetch', async (_address: string, { method }: RequestInit) => {
    if (method === 'POST') writes++
    return Response.json({ writes })
  })
  const first = apiFetcher('/api/things')
  expect(apiFetcher('/api/things')).toBe(first)
  await sendJson('POST', '/api/things')
  expect(await apiFetcher('/api/things')).toEqual({ writes: 1 })
})

test('a refresh that a later one has overtaken ends with that one: until then the screen shows the old record', async () => {
  vi.stubGlobal('window', {})
  const answers: (() => void)[] = []
  vi.stubGlobal('fetch', () => new Promise((resolve) => answers.push(() => resolve(Response.json({})))))
  const rest = () => new Promise((resolve) => setTimeout(resolve, 5))
  const isOver = vi.fn()
  void apiFetcher('/api/orders')
  void refreshKeys('/api/orders').then(isOver)
  await rest()
  void apiFetcher('/api/orders')
  answers[0]?.()
  await rest()
  expect(isOver).not.toHaveBeenCalled()
  answers[1]?.()
  await rest()
  expect(isOver).toHaveBeenCalled()
})

test.each([
  ['a record', () => sendJson('POST', '/api/things')],
  ['a file', () => fetchFile('/api/things', { method: 'POST' })],
])('an answer with %s that breaks off on its way leaves open what became of the write', async (_what, send) => {
  vi.stubGlobal('window', {})
  const broken = new ReadableStream({ start: (stream) => stream.error(new TypeError('network error')) })
  vi.stubGlobal('fetch', async () => new Response(broken))
  const problem = await send().catch((problem) => problem)
  expect(isUnanswered(problem)).toBe(true)
})

test.each([
  ['read', () => apiFetcher('/api/things')],
  ['write', () => sendJson('POST', '/api/things')],
])('a %s that nobody ever answers ends all the same, as one whose answer was lost', async (_what, ask) => {
  vi.useFakeTimers()
  vi.stubGlobal('window', {})
  const inTime = vi.spyOn(AbortSignal, 'timeout').mockImplementation((ms) => {
    const limit = new AbortController()
    setTimeout(() => limit.abort(new DOMException('Too late', 'TimeoutError')), ms)
    return limit.signal
  })
  vi.stubGlobal('fetch', (_address: string, { signal }: RequestInit) => {
    return new Promise((_answer, fail) => signal?.addEventListener('abort', () => fail(signal.reason)))
  })
  const problem = ask().catch((problem) => problem)
  await vi.advanceTimersByTimeAsync(90_000)
  expect(isUnanswered(await Promise.race([problem, 'still waiting']))).toBe(true)
  inTime.mockRestore()
})

test('a page that another ФОП or a new build would load anew waits for the file it has asked for', async () => {
  const page = { __kxBusy: 0 }
  vi.stubGlobal('window', page)
  vi.stubGlobal('fetch', async () => new Response('1;2'))
  const asked = fetchFile('/api/export/stock')
  expect(page.__kxBusy).toBe(1)
  await asked
  expect(page.__kxBusy).toBe(0)
})

test('an answer that was read ahead lacks nothing for its first reader, though its contract came later', async () => {
  vi.stubGlobal('window', {})
  vi.stubGlobal('fetch', async () => Response.json({ rows: [{ id: 7 }] }))
  await readAhead('/api/early')
  declareGaps({ 'GET /api/early': { rows: [{ name: '' }] } })
  const known = await preload('/api/early', apiFetcher<{ rows: object[] }>)
  expect(known.rows).toEqual([{ id: 7, name: '' }])
  // Another contract that comes later would else have all rows drawn anew.
  const [row] = known.rows
  declareGaps({})
  expect(known.rows[0]).toBe(row)
})
