import { afterEach, expect, test, vi } from 'vitest'
import { having } from '../merged'
import { unlessStored } from './freshReads'
import { sendJson } from './requests'

declare module './contract' {
  interface Contract {
    'GET /api/switches': { answer: { rows: { id: number; on: boolean }[] } }
    'PATCH /api/switches': { body: { id: number; on: boolean } }
  }
}

afterEach(() => vi.unstubAllGlobals())

const lost = () => Promise.reject(new TypeError('Failed to fetch'))
const refused = () => Response.json({ detail: 'Відмова' }, { status: 409 })
const overloaded = () => new Response('<h1>Gateway Time-out</h1>', { status: 504 })
const knownAs = (on: boolean) => () => Response.json({ rows: [{ id: 7, on }] })

test.each([
  ['is stored, its answer being lost: no failure', lost, knownAs(true), null],
  ['is stored, while the gateway gave up: no failure', overloaded, knownAs(true), null],
  ['never arrived: a failure', lost, knownAs(false), 'Сервер не відповідає'],
  ['may be stored, and nothing tells: a failure', lost, lost, 'Сервер не відповідає'],
  ['is refused, though a colleague has chosen the same: a failure', refused, knownAs(true), 'Відмова'],
])('a choice that %s', async (_what, write, read, failure) => {
  vi.stubGlobal('window', {})
  vi.stubGlobal('fetch', async (_address: string, { method }: RequestInit = {}) =>
    method === 'PATCH' ? write() : read(),
  )
  const chosen = { id: 7, on: true }
  const saved = sendJson('PATCH', '/api/switches', chosen).catch(
    unlessStored('/api/switches', ({ rows }) => rows.some(having(chosen))),
  )
  await (failure ? expect(saved).rejects.toThrow(failure) : expect(saved).resolves.not.toThrow())
})
