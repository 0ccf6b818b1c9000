import { beforeEach, expect, test, vi } from 'vitest'
import { at } from '@/core/api/contract'
import { declareFace } from '@/core/api/face'
import { sendJson } from '@/core/api/requests'
import { readText, writeText } from '@/core/storage'
import { apiGet, phoneFailure } from './api'
import { httpErrorText } from './httpErrorText'
import { offlineCacheKey, readOfflineCache, writeOfflineCache } from './offlineCache'
import { offlineState, setOffline } from './offlineState'

const NO_CONNECTION = 'Немає звʼязку з сервером — спробуйте ще раз'
let stored: Record<string, string>

/** Status 0: no answer comes. */
const answerWith = (status: number, body: unknown = {}) =>
  vi.stubGlobal('fetch', async () => (status ? Response.json(body, { status }) : Promise.reject(new TypeError('down'))))

const onSessionRefused = vi.fn()
declareFace({ headers: () => ({}), emptyBody: {}, failure: phoneFailure, onSessionRefused })

beforeEach(() => {
  stored = Object.create({
    getItem: (key: string) => stored[key] ?? null,
    setItem: (key: string, value: string) => Object.assign(stored, { [key]: value }),
    removeItem: (key: string) => delete stored[key],
  })
  stored.kordyx_token = 'first-token'
  vi.stubGlobal('localStorage', stored)
  vi.stubGlobal('window', {})
  setOffline(false)
})

test.each([
  [0, true],
  [502, true],
  [504, true],
  [500, false],
  [403, false],
])('after status %i the kept answer is shown: %s', async (status, isShown) => {
  answerWith(200, { total: 3 })
  await apiGet('/api/orders/list')
  answerWith(status)
  expect(await apiGet('/api/orders/list').catch(() => null)).toEqual(isShown ? { total: 3 } : null)
  expect(offlineState.down).toBe(isShown)
})

test('a kept answer serves no other shop, no other session, and no read that decides about a write', async () => {
  answerWith(200)
  await apiGet('/api/orders/list', { shopId: 1 })
  answerWith(0)
  const failure = { status: 0, message: NO_CONNECTION }
  await expect(apiGet('/api/orders/list')).rejects.toMatchObject(failure)
  await expect(apiGet('/api/orders/list', { shopId: 1, isFresh: true })).rejects.toMatchObject(failure)
  await expect(sendJson('POST', '/api/orders/pack-bulk', { orders: [], packed: true })).rejects.toMatchObject(failure)
  stored.kordyx_token = 'second-token'
  await expect(apiGet('/api/orders/list', { shopId: 1 })).rejects.toMatchObject(failure)
})

test('what has nothing to tell carries an empty record, but for a deletion', async () => {
  const bodies: unknown[] = []
  vi.stubGlobal('fetch', async (_: string, { body }: RequestInit) => {
    bodies.push(body)
    return Response.json({})
  })
  await sendJson('POST', at('/api/orders/:id/resync', { id: 7 }))
  await sendJson('DELETE', at('/api/orders/:id/ttn', { id: 7 }))
  expect(bodies).toEqual(['{}', undefined])
})

test('neither money reports nor answers that come after the sign-out are kept', async () => {
  answerWith(200)
  await apiGet('/api/finance/pnl')
  const late = apiGet('/api/shops')
  delete stored.kordyx_token
  await late
  expect(Object.keys(stored)).toEqual([])
})

test('the cache keeps forty answers, drops a damaged one first, and takes no huge one', () => {
  for (let page = 0; page < 40; page++) writeOfflineCache(`/api/tasks?${page}`, null, page)
  stored[offlineCacheKey('/api/tasks?20', null)] = 'damaged'
  writeOfflineCache('/api/tasks?new', null, 'new')
  writeOfflineCache('/api/tasks?new', null, 'x'.repeat(400_000))
  expect(Object.keys(stored).filter((key) => key.startsWith('kx_oc:'))).toHaveLength(40)
  expect(Object.values(stored)).not.toContain('damaged')
  expect(readOfflineCache('/api/tasks?new', null)?.d).toBe('new')
})

test('old answers make room for new ones and for drafts, all but those that the phone starts with', () => {
  for (const url of ['/api/shops', '/api/auth/me']) writeOfflineCache(url, null, 'needed')
  for (let thread = 0; thread < 50; thread++) writeOfflineCache(`/api/chats/${thread}`, null, thread)
  const isFull = () => Object.keys(stored).length > 10
  const { setItem } = localStorage
  Object.getPrototypeOf(stored).setItem = (key: string, value: string) => {
    if (isFull()) throw new Error('QuotaExceededError')
    setItem(key, value)
  }
  writeText('chat_draft_7', 'Доброго дня')
  expect(readText('chat_draft_7')).toBe('Доброго дня')
  expect(readOfflineCache('/api/chats/49', null)?.d).toBe(49)
  for (const url of ['/api/shops', '/api/auth/me']) expect(readOfflineCache(url, null)?.d).toBe('needed')
})

test('the banner keeps the oldest time of an outage', () => {
  for (const time of [1000, 930, undefined]) setOffline(true, time)
  expect(offlineState).toEqual({ down: true, at: 930 })
})

test.each([
  [400, 'Невірний код', 'Невірний код'],
  [409, { message: 'Уже є' }, 'Уже є'],
  [404, ' <html>', 'Не знайдено — можливо, вже видалено'],
  [422, [{ msg: 'Оберіть дату' }, { msg: 'Вкажіть кількість' }], 'Оберіть дату; Вкажіть кількість'],
  [422, [], 'Помилка 422'],
  [0, undefined, NO_CONNECTION],
  [500, 'я'.repeat(300), 'Сервер тимчасово недоступний — спробуйте ще раз'],
])('the text of status %i', (status, detail, text) => expect(httpErrorText(status, detail)).toBe(text))

test.each([
  [{}, 'first-token'],
  [{ keepsSession: true }, null],
])('a 401 to a read with %o ends the session of %s', async (rules, token) => {
  answerWith(401)
  await expect(apiGet('/api/nbu-rate', rules)).rejects.toThrow('Сесія закінчилась')
  expect(onSessionRefused).toHaveBeenLastCalledWith(token)
})
