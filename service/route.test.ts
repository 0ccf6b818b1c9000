import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import fastify from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { addAccount } from './accounts'
import { file } from './answers'
import { commonOf } from './facts'
import { refuse, route, serve } from './route'
import { newSession } from './sessions'
import { Records } from './store'
import { readUploads } from './uploads'

const folder = mkdtempSync(path.join(tmpdir(), 'kordyx-route-'))
const records = new Records(path.join(folder, 'test.db'), { now: Date.now })
const app = fastify()
readUploads(app)
serve(app, records, [
  route(
    'POST /api/pictures',
    ({ upload }) => {
      const { name, type, bytes } = upload.file('picture') ?? refuse(400, 'Немає файлу')
      return { name, type, size: bytes.length, note: upload.fields.note }
    },
    { maxMb: 0.001 },
  ),
  route('GET /api/invoice', ({ common, user }) => {
    common.account.put({ ...user, full_name: 'Після файлу' })
    const name = () => records.change((open) => commonOf(open).account.get(user.id)?.full_name ?? '')
    return file({ name: 'Рахунок "№5".txt', type: 'text/plain; charset=utf-8', bytes: async () => name() })
  }),
  route('POST /api/refused', ({ common, user }) => {
    common.account.put({ ...user, full_name: 'Не має лишитись' })
    return refuse(409, 'Ні')
  }),
])

let headers: { authorization: string }
beforeAll(() => {
  const token = records.change((open) => {
    const common = commonOf(open)
    const { id } = addAccount(common, { email: 'A@b.test', full_name: 'Олена' }, new Date())
    return newSession(common, id, new Date(), { ip: '', user_agent: '' })
  })
  headers = { authorization: `Bearer ${token}` }
})
afterAll(async () => {
  await app.close()
  records.close()
  rmSync(folder, { recursive: true })
})

test('a form brings its file and fields, up to the size that the route allows', async () => {
  const send = async (size: number) => {
    const form = new FormData()
    form.set('note', 'для картки')
    form.set('picture', new File(['x'.repeat(size)], 'Фото товару.png', { type: 'image/png' }))
    const body = new Response(form)
    return app.inject({
      method: 'POST',
      url: '/api/pictures',
      headers: { ...headers, 'content-type': body.headers.get('content-type') ?? '' },
      payload: Buffer.from(await body.arrayBuffer()),
    })
  }
  expect((await send(100)).json()).toEqual({
    name: 'Фото товару.png',
    type: 'image/png',
    size: 100,
    note: 'для картки',
  })
  expect((await send(2000)).statusCode).toBe(413)
})

test('a file is made after the writes have taken effect, and keeps its Ukrainian name', async () => {
  const answer = await app.inject({ url: '/api/invoice', headers })
  expect(answer.body).toBe('Після файлу')
  const [, exact = ''] = /filename\*=UTF-8''(\S+)/.exec(String(answer.headers['content-disposition'])) ?? []
  expect(decodeURIComponent(exact)).toBe('Рахунок "№5".txt')
})

test('a refused request leaves nothing behind', async () => {
  const answer = await app.inject({ method: 'POST', url: '/api/refused', headers })
  expect([answer.statusCode, answer.json()]).toEqual([409, { detail: 'Ні' }])
  expect(
    records.change((open) =>
      commonOf(open)
        .account.all()
        .map((one) => one.full_name),
    ),
  ).not.toContain('Не має лишитись')
})
