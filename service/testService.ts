import { cpSync, existsSync, mkdirSync, mkdtempSync, renameSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterAll, inject, vi } from 'vitest'
import type { MemberPermissions } from '@/core/session'
import type { OrderRecord } from '@/orders/order'
import { createApp } from './app'
import { addAccount, DEMO_ACCOUNTS } from './core/accounts'
import { clock } from './core/clock'
import { commonOf, type Store, storeOf } from './core/facts'
import { seed } from './core/seed'
import { newSession } from './core/sessions'
import { restart } from './core/testing'
import { openDataFolder } from './dataFolder'
import { SEEDS } from './modules'
import type { NewOrder } from './orders/orderFacts'

export interface TestAnswer {
  status: number
  // biome-ignore lint/suspicious/noExplicitAny: tests look at whatever came
  body: any
  text: string
}
type Ask = (address: string, body?: unknown, headers?: Record<string, string>) => Promise<TestAnswer>

const pause = (ms: number) => Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, ms)

/** Made by the first test file of a run, copied by all: making it takes longer than most files' tests. */
export function demoFolder() {
  const ready = path.join(inject('runFolder'), 'demo')
  const making = `${ready}-making`
  while (!existsSync(ready)) {
    // Only the one that has made the folder gets its path.
    if (!mkdirSync(making, { recursive: true })) pause(50)
    else
      try {
        if (existsSync(ready)) break
        const records = openDataFolder(making)
        seed(records, SEEDS, 'kordyx-demo', clock.now())
        records.close()
        cpSync(making, `${ready}-copy`, { recursive: true })
        renameSync(`${ready}-copy`, ready)
      } finally {
        rmSync(making, { recursive: true, force: true })
      }
  }
  return ready
}

/**
 * The whole service with its demo data, without a port: `ask('owner')('GET /api/orders/list')`. `prepare` may change
 * the data folder before it is opened.
 */
export function startTestService(prepare?: (folder: string) => void) {
  const folder = mkdtempSync(path.join(tmpdir(), 'kordyx-service-'))
  const now = clock.now()
  cpSync(demoFolder(), folder, { recursive: true })
  prepare?.(folder)
  const records = openDataFolder(folder)
  const app = createApp(records)
  // The next file runs in the same process.
  afterAll(() => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
    restart()
    records.close()
    rmSync(folder, { recursive: true, force: true })
  })

  const send = async (address: string, body: unknown, headers: Record<string, string>) => {
    const [method = 'GET', url = ''] = address.split(' ')
    const isForm = body instanceof FormData
    const json = body === undefined || isForm ? {} : { 'content-type': 'application/json' }
    const payload = isForm ? body : JSON.stringify(body)
    const answer = await app.inject({ method: method as 'GET', url, headers: { ...json, ...headers }, payload })
    const isJson = String(answer.headers['content-type']).includes('json')
    return { status: answer.statusCode, text: answer.body, body: isJson ? JSON.parse(answer.body) : null }
  }
  const inStore = <Result>(work: (store: Store, at: string) => Result) =>
    records.change((open) => work(storeOf(open, DEMO_ACCOUNTS.owner), clock.now().toISOString()))
  return {
    records,
    /** Looks into the demo owner's store or changes it, as something that happens now. */
    inStore,
    /** For tests that count a shelf while time passes: their parcels would take goods from it. */
    forgetDroppers: () =>
      inStore(({ dropperOrder }) => dropperOrder.all().forEach(({ id }) => void dropperOrder.remove(id))),
    /** What the next start does to the demo accounts. */
    seedAgain: () => seed(records, SEEDS, 'kordyx-demo', clock.now()),
    /** For what `ask` cannot tell: files and headers of the answer. */
    app,
    /** Nobody is signed in. */
    askAsStranger: ((address, body, headers = {}) => send(address, body, headers)) as Ask,
    /** A further member of the owner's team: `askAs(name)` then asks as them. */
    addMember: (name: string, permissions: MemberPermissions) =>
      records.change((open) => {
        const member = { email: `${name}@demo.test`, owner: DEMO_ACCOUNTS.owner, is_sub: true, permissions }
        return addAccount(commonOf(open), member, now)
      }),
    /** As one of the demo accounts. */
    askAs: (name: string, actingOperator?: number): Ask => {
      const token = records.change((open) => {
        const common = commonOf(open)
        const account = common.account.all().find(({ email }) => email === `${name}@demo.test`)
        if (!account) throw new Error(`There is no ${name}@demo.test`)
        return newSession(common, account.id, clock.now(), { ip: '127.0.0.1', user_agent: 'tests' }, actingOperator)
      })
      return (address, body, headers = {}) => send(address, body, { authorization: `Bearer ${token}`, ...headers })
    },
  }
}

/** As it comes from Prom, to be paid on delivery; a test changes what matters to it. */
export const PROM_ORDER: NewOrder = {
  marketplace: 'prom',
  shop_id: 1,
  status: 'pending',
  client_first_name: 'Олена',
  client_last_name: 'Ткач',
  phone: '+380671112233',
  delivery_provider: 'Нова Пошта',
  delivery_address: 'Київ, відділення №2',
  payment_option_name: 'Накладений платіж',
  lines: [{ name: 'Чашка', price: 1000, quantity: 1 }],
}

type Test = (order: OrderRecord) => boolean
/** Orders that wait for their waybill: a test finds one to look at, or takes one for itself. */
export function ordersToSend(ask: Ask, isWanted: Test = () => true) {
  const waiting = ask('GET /api/orders/list?marketplace=all&period=all&ttn=no&page_size=200').then(({ body }) =>
    (body.items as OrderRecord[]).filter((order) => !order.is_canceled && isWanted(order)),
  )
  const taken = new Set<number>()
  const findOrder = async (fits: Test = () => true) => {
    const order = (await waiting).find((one) => !taken.has(one.id) && fits(one))
    if (!order) throw new Error(`No such order is waiting: ${fits}`)
    return order
  }
  const takeOrder = async (fits: Test) => {
    const order = await findOrder(fits)
    taken.add(order.id)
    return order
  }
  return { waiting, findOrder, takeOrder }
}
