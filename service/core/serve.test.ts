/*
 * Sends requests through the real serving code with `app.inject`, over a database and a file
 * folder in a temporary directory. The setup builds small routes, one event listener and one
 * outside form, then signs up a first account whose headers most requests carry. The tests share
 * the app, the records and that account, and run in order. What one test writes is therefore still
 * there for the next: those on the log either count the entries beforehand or rely on the log
 * being empty so far.
 */
import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import fastify from 'fastify'
import { afterAll, expect, test, vi } from 'vitest'
import { addAccount } from './accounts'
import { logAction } from './actionLog'
import { askAi } from './ai'
import { file } from './answers'
import type { Due } from './due'
import { emit, hearWith, on, replaying } from './events'
import { commonOf, storeOf } from './facts'
import { field } from './fields'
import { fileRoutes, openFiles, removeFile, saveFile } from './files'
import { outsideForm, outsideRoutes } from './outside'
import { refuse } from './refusal'
import { route } from './route'
import { refusalFor, serve } from './serve'
import { newSession } from './sessions'
import { Records } from './store'
import { readTable } from './tables'
import { readUploads } from './uploads'

/**
 * Declaration merging adds the event for this program's types, so that `on` and `emit` check its
 * name and that it brings `who`.
 */
declare module './events' {
  interface Events {
    'test.knock': { who: string }
  }
}

const folder = mkdtempSync(path.join(tmpdir(), 'kordyx-route-'))
const records = new Records(path.join(folder, 'test.db'), { now: Date.now })
/**
 * Runs once before the first upload, and again whenever a test wants to see which stored bytes
 * outlive their record.
 */
const clearFiles = () => records.change((open) => openFiles(folder, commonOf(open)))
clearFiles()

// The listener writes to the log first and refuses afterwards. The order matters: only an entry
// that was already written can show that a refusal takes it back.
hearWith([
  on('test.knock', ({ store, who, at }) => {
    logAction(store, 'door', `Стукає ${who}`, at)
    if (who === 'вовк') refuse(409, 'Вовкам не відчиняємо')
  }),
])

/**
 * The form raises the same event as the route `/api/knock`, so a refusal by the listener has to
 * reach a visitor's page as well.
 */
const knock = outsideForm({
  key: 'knock',
  title: 'Стук',
  button: 'Постукати',
  fields: { who: { label: 'Хто' } },
  act: ({ store, values, at }) => {
    emit(store, 'test.knock', values, at)
    return 'Відчинено'
  },
})

/**
 * Each route tries one feature of `serve`. The limits of the first are tiny, so that short texts
 * can pass them: 0.002 MB for the whole request is 2097 bytes, and the file itself may have about
 * half of that.
 */
const routes = [
  route(
    'POST /api/pictures',
    { right: 'member', body: { readers: field.oneOf(['public', 'member']) }, maxMb: 0.002 },
    ({ store, upload, body, at }) =>
      saveFile(store, upload.needFile(), { accept: ['image'], maxMb: 0.001, readers: body.readers }, at),
  ),
  route(
    'POST /api/table',
    { right: 'member', prepare: ({ upload }) => readTable(upload.needFile()) },
    ({ prepared }) => prepared,
  ),
  route('GET /api/invoice', { right: 'member' }, ({ common, user }) => {
    // The new name is written in the route's transaction, while `bytes` reads it in another one.
    // The answer holds the new name only if the bytes are made after the first has taken effect.
    common.account.put({ ...user, full_name: 'Після файлу' })
    const name = () => records.change((open) => commonOf(open).account.get(user.id)?.full_name ?? '')
    return file({ name: 'Рахунок "№5".txt', type: 'text/plain; charset=utf-8', bytes: async () => name() })
  }),
  route('POST /api/refused', { right: 'member' }, ({ common, user }) => {
    // Written only to be taken back: the last test looks for this name among all accounts.
    common.account.put({ ...user, full_name: 'Не має лишитись' })
    return refuse(409, 'Ні')
  }),
  route('POST /api/knock', { right: 'member', body: { who: field.text() } }, ({ store, body, at }) => {
    // The replayed event must leave no entry in the log, unlike the one after it, which carries
    // what the request sent.
    replaying(store, () => emit(store, 'test.knock', { who: 'минуле' }, at))
    emit(store, 'test.knock', body, at)
  }),
  route('POST /api/ai', { right: 'member', body: { prompt: field.text() } }, ({ store, body, at }) =>
    askAi(store, { feature: 'chat', prompt: body.prompt }, at, () => ({ text: 'Так' })),
  ),
  route(
    'GET /api/own-errors',
    { right: 'member', errorBody: (code, message) => ({ error: { code, message } }) },
    () => {},
  ),
]

/**
 * `serve` keeps this very array and hands it on with each request, so work that a test pushes
 * later is still found. It must be emptied in place, not replaced.
 */
const due: Due[] = []
const app = fastify()
readUploads(app)
serve(app, records, [...routes, ...fileRoutes, ...outsideRoutes([knock])], due)

/**
 * Gives the headers of a new account's session. The call below is the first, so its account has
 * the number 1 that the tests look up.
 */
function signUp(email: string) {
  const token = records.change((open) => {
    const common = commonOf(open)
    const { id } = addAccount(common, { email, full_name: 'Олена' }, new Date())
    return newSession(common, id, new Date(), { ip: '', user_agent: '' })
  })
  return { authorization: `Bearer ${token}` }
}
const headers = signUp('a@b.test')
const post = (url: string, payload: object) => app.inject({ method: 'POST', url, headers, payload })
const actions = () => records.change((open) => storeOf(open, 1).action.all())

// The database is closed before its folder is removed, since some systems don't delete a file that
// is open.
afterAll(async () => {
  await app.close()
  records.close()
  rmSync(folder, { recursive: true })
})

/**
 * Sends any content under the name and type of a PNG, so a refusal can come only from the content
 * or its size. In latin1 each character is one byte, which keeps `\x89` a single byte.
 */
async function upload(url: string, content: string, readers = 'public') {
  const form = new FormData()
  form.set('readers', readers)
  form.set('file', new File([Buffer.from(content, 'latin1')], 'Фото товару.png', { type: 'image/png' }))
  // `Response` encodes the form, and its header carries the boundary that separates the parts.
  // Body and header have to come from the same object.
  const body = new Response(form)
  const type = { 'content-type': body.headers.get('content-type') ?? '' }
  return app.inject({
    method: 'POST',
    url,
    headers: { ...headers, ...type },
    payload: Buffer.from(await body.arrayBuffer()),
  })
}
/**
 * Sixteen bytes: six of a PNG's beginning, then the ten digits at offsets 6 to 15. The ranges
 * below count on this.
 */
const PNG = '\x89PNG\r\n0123456789'

// 80 repeats make 1280 bytes, too many for the file but not for the request; 200 make 3200, which
// already breaks the limit of the route.
test.each([
  ['markup that calls itself a picture', '<svg onload="alert(1)"/>', 415],
  ['a file over its limit', PNG.repeat(80), 413],
  ['a request over the limit of its route', PNG.repeat(200), 413],
])('refuses %s', async (_name, content, status) => {
  expect((await upload('/api/pictures', content)).statusCode).toBe(status)
})

test('a file comes back whole or in the stretch that is asked for', async () => {
  const { url, name } = (await upload('/api/pictures', PNG)).json()
  expect(name).toBe('Фото товару.png')
  const get = (range = '') => app.inject({ url, headers: { range } })
  expect((await get()).rawPayload.toString('latin1')).toBe(PNG)
  // Both ends of a range are included: bytes 6 to 8 are the first three digits. `-2` means the
  // last two bytes, and a start at 16 lies just past the end, so nothing can be sent.
  expect(await get('bytes=6-8')).toMatchObject({
    statusCode: 206,
    body: '012',
    headers: { 'content-range': 'bytes 6-8/16' },
  })
  expect((await get('bytes=-2')).body).toBe('89')
  expect((await get('bytes=16-')).statusCode).toBe(416)
})

test('a private file asks who fetches it, and its bytes go after its record', async () => {
  const { url, hash } = (await upload('/api/pictures', `${PNG} private`, 'member')).json()
  const statusFor = async (headers = {}) => (await app.inject({ url, headers })).statusCode
  // In turn the owner, nobody, and somebody of another account, who is told that there is no such
  // file rather than that it is forbidden.
  expect([await statusFor(headers), await statusFor(), await statusFor(signUp('c@d.test'))]).toEqual([200, 401, 404])
  // Clears up first and looks afterwards. The bytes must survive this while the record exists, and
  // be gone once it is removed.
  const isKept = () => {
    clearFiles()
    return readdirSync(path.join(folder, 'files')).includes(hash)
  }
  expect(isKept()).toBe(true)
  records.change((open) => removeFile(storeOf(open, 1), url))
  expect([await statusFor(headers), isKept()]).toEqual([404, false])
})

test('a route gets what was prepared for it', async () => {
  expect((await upload('/api/table', 'a;b')).json()).toEqual([['a', 'b']])
})

test('a listener works in the transaction of its event; the log names who acted, and leaves history out', async () => {
  expect((await post('/api/knock', { who: 'вовк' })).statusCode).toBe(409)
  await post('/api/knock', { who: 'гість' })
  // `toMatchObject` also compares the length of a list, so this one entry proves that neither the
  // refused knock nor the replayed one was logged.
  expect(actions()).toMatchObject([{ summary: 'Стукає гість', actor: 'Олена', actor_id: 1 }])
})

test('due work that fails leaves nothing, and stops neither other work nor the request', async () => {
  const errors = vi.spyOn(console, 'error').mockImplementation(() => {})
  // Earlier tests have left entries, so only those after this count are compared.
  const before = actions().length
  due.push(
    ({ store, at }) => {
      logAction(store, 'job', 'Половина', at)
      throw new Error('broken')
    },
    ({ store, at }) => logAction(store, 'job', 'Ціле', at),
  )
  // Any request of a signed-in account brings what is due there; this route does nothing of its
  // own.
  expect((await app.inject({ url: '/api/own-errors', headers })).statusCode).toBe(200)
  // Otherwise both jobs would run again with the requests of later tests.
  due.length = 0
  errors.mockRestore()
  // The first job had logged before it threw, and its entry is gone. Nobody acts in due work,
  // hence no actor.
  expect(actions().slice(before)).toMatchObject([{ summary: 'Ціле', actor_id: null }])
})

test('the use of an AI is logged, also when it fails the request', async () => {
  expect((await post('/api/ai', { prompt: 'Чи так?' })).json()).toEqual({ text: 'Так' })
  // The request fails, yet its use must be found below: the record has to outlive the route's own
  // transaction.
  expect((await post('/api/ai', { prompt: 'refused' })).statusCode).toBe(503)
  const uses = records.change((open) => storeOf(open, 1).aiUse.all())
  expect(uses.map(({ success, cost_usd }) => [success, cost_usd > 0])).toEqual([
    [true, true],
    [false, false],
  ])
})

test('the outside page says what came of a form, and takes none from another site', async () => {
  // The default origin is the address that `inject` gives to its requests, so it counts as the
  // page's own site.
  const send = (who: string, origin = 'http://localhost:80') =>
    app.inject({ method: 'POST', url: '/outside/knock', payload: { who }, headers: { origin, accept: 'text/html' } })
  // Follows the redirect after the form as a browser would, and reads the page it leads to.
  const pageAfter = async (who: string) => (await app.inject(String((await send(who)).headers.location))).body
  const before = actions().length
  expect(await pageAfter('вовк')).toContain('Вовкам не відчиняємо')
  expect((await send('чужий', 'https://evil.test')).statusCode).toBe(403)
  expect(await pageAfter('сусід')).toContain('Відчинено')
  expect(actions().slice(before)).toMatchObject([{ summary: 'Стукає сусід' }])
})

test('a route may tell its errors in a form of its own', async () => {
  expect((await app.inject('/api/own-errors')).json()).toMatchObject({ error: { code: 401 } })
})

test('a file is made after the writes have taken effect, and keeps its Ukrainian name', async () => {
  const answer = await app.inject({ url: '/api/invoice', headers })
  expect(answer.body).toBe('Після файлу')
  // `filename*` holds the name percent-encoded in UTF-8, which is how a header can carry Cyrillic
  // letters and quotes.
  const [, exact = ''] = /filename\*=UTF-8''(\S+)/.exec(String(answer.headers['content-disposition'])) ?? []
  expect(decodeURIComponent(exact)).toBe('Рахунок "№5".txt')
})

// The first code comes from the database, the second from the file system; both must end in the
// same answer.
test.each(['SQLITE_FULL', 'ENOSPC'])('a full disk is told as such: %s', (code) => {
  const errors = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(refusalFor(Object.assign(new Error(), { code }))).toMatchObject({ status: 507 })
  expect(errors).toHaveBeenCalledWith(expect.stringContaining('The disk is full'))
  errors.mockRestore()
})

test('a refused request leaves nothing behind', async () => {
  const answer = await app.inject({ method: 'POST', url: '/api/refused', headers })
  expect([answer.statusCode, answer.json()]).toEqual([409, { detail: 'Ні' }])
  // The refusal came after the write, so the name would be found here if the transaction had been
  // kept.
  expect(
    records.change((open) =>
      commonOf(open)
        .account.all()
        .map((one) => one.full_name),
    ),
  ).not.toContain('Не має лишитись')
})
