import { afterEach, expect, test, vi } from 'vitest'
import { at, declareGaps, orNamed, orNull } from './contract'
import { readOnce, sendJson } from './requests'

interface Toy {
  id: number
  name: string
  price: number
  maker: { town: string } | null
  parts: { label: string }[]
}
declare module './contract' {
  interface Contract {
    'GET /api/toys/:id': { query: { tag?: string; page?: number }; answer: Toy }
    'GET /api/toys/best': { answer: Toy }
    'POST /api/toys/:id': { answer: { notes: string[] } }
  }
}
declareGaps({
  'GET /api/toys/:id': {
    name: ({ id }) => `№ ${id}`,
    price: 0,
    maker: orNull({ town: 'Київ' }),
    parts: orNamed('items', [{ label: '—' }]),
  },
  'POST /api/toys/:id': { notes: [] },
})

const answerWith = (body?: string) => vi.stubGlobal('fetch', async () => new Response(body))
afterEach(() => vi.unstubAllGlobals())

test('an address takes its parts and its query, without what is off', () => {
  expect(at('/api/toys/:id', { id: 'a/b', tag: 'для дому', page: 0 })).toBe(
    '/api/toys/a%2Fb?tag=%D0%B4%D0%BB%D1%8F+%D0%B4%D0%BE%D0%BC%D1%83&page=0',
  )
  expect(at('/api/toys/:id', { id: 7, tag: '' })).toBe('/api/toys/7')
})

test.each([
  [{}, { name: '№ 7', price: 0, maker: null, parts: [] }],
  [
    { name: null, price: null, maker: null, parts: null },
    { name: '№ 7', price: 0, maker: null, parts: [] },
  ],
  [
    { name: '', maker: {}, parts: [{}] },
    { name: '№ 7', price: 0, maker: { town: 'Київ' }, parts: [{ label: '—' }] },
  ],
  [{ items: [{ label: 'х' }, {}] }, { name: '№ 7', price: 0, maker: null, parts: [{ label: 'х' }, { label: '—' }] }],
  [
    { name: 'Кіт', price: 5, parts: [{ label: 'х' }] },
    { name: 'Кіт', price: 5, maker: null, parts: [{ label: 'х' }] },
  ],
])('an answer is completed: %j', async (sent, toy) => {
  answerWith(JSON.stringify({ id: 7, ...sent }))
  expect(await readOnce(at('/api/toys/:id', { id: 7, page: 2 }))).toMatchObject({ id: 7, ...toy })
  expect(await readOnce('/api/toys/best')).toEqual({ id: 7, ...sent })
})

test.each([undefined, 'null', '<html>'])('a write that succeeded is done, whatever it says: %s', async (body) => {
  answerWith(body)
  expect(await sendJson('POST', at('/api/toys/:id', { id: 7 }))).toEqual({ notes: [] })
})
