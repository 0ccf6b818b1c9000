import { afterEach, expect, test, vi } from 'vitest'
import { apiFetcher } from './reads'
import { sendJson } from './requests'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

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
