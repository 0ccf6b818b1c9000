import { spawnSync } from 'node:child_process'
import { cpSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startService } from '../scripts/service.mjs'
import { demoFolder } from './testService'

const folder = mkdtempSync(path.join(tmpdir(), 'kordyx-start-'))
const ORIGIN = 'https://crm.example.com'
let started: Awaited<ReturnType<typeof startService>>

beforeAll(async () => {
  cpSync(demoFolder(), folder, { recursive: true })
  started = await startService(folder, { KORDYX_TEST: '', ENTRY_KEY: '', ORIGIN })
})
afterAll(() => {
  started.service.kill('SIGKILL')
  rmSync(folder, { recursive: true, force: true })
})

const isRefused = (data: string) => {
  const { status, stderr } = spawnSync(process.execPath, ['--import', 'tsx', 'service/main.ts'], {
    env: { ...process.env, PORT: '0', DATA_DIR: data },
    encoding: 'utf8',
  })
  return { status, stderr }
}

test.each([
  ['a folder that another service is using', () => folder, 'in use by another service'],
  [
    'records without the key that their secrets are sealed with',
    () => {
      const copy = path.join(folder, 'copy')
      mkdirSync(copy)
      writeFileSync(path.join(copy, 'kordyx.db'), '')
      return copy
    },
    'secret.key is missing',
  ],
])('refuses %s', (_name, folderOf, told) => {
  expect(isRefused(folderOf())).toEqual({ status: 1, stderr: expect.stringContaining(told) })
})

const LOGIN = { email: 'owner@demo.test', password: 'kordyx-demo' }

test('behind a plain proxy only who has the printed key gets at letters, played parties and demo accounts', async () => {
  const { address, printed } = started
  const ask = (url: string, cookie: string, body?: object) =>
    fetch(address + url, {
      method: body ? 'POST' : 'GET',
      redirect: 'manual',
      headers: { cookie, ...(body ? { 'content-type': 'application/json' } : {}) },
      body: body && JSON.stringify(body),
    })
  const statuses = async (cookie: string) => {
    const answers = [
      ask('/outbox', cookie),
      ask('/outside', cookie),
      ask('/outside/hang-up', cookie, {}),
      ask('/api/auth/google/choose', cookie, { email: LOGIN.email }),
      ask('/api/auth/login', cookie, LOGIN),
    ]
    return (await Promise.all(answers)).map(({ status }) => status)
  }
  expect(await statuses('')).toEqual([403, 403, 403, 403, 403])

  const [, key = ''] = /\/\?(key=\S+)/.exec(printed) ?? []
  const opened = await ask(`/?native=1&${key}`, '')
  expect(opened.headers.get('location')).toBe('/?native=1')
  const [cookie = '', ...rules] = (opened.headers.get('set-cookie') ?? '').split('; ')
  expect(rules).toEqual(expect.arrayContaining(['HttpOnly', 'Secure']))
  expect(await statuses(cookie)).toEqual([200, 200, 302, 302, 200])
})

test('links name the address that others open', async () => {
  const { servers } = await (await fetch(`${started.address}/api/v1/openapi.json`)).json()
  expect(servers).toEqual([{ url: ORIGIN }])
})
