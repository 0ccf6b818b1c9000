import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import fastify from 'fastify'
import { afterAll } from 'vitest'
import type { OrderRecord } from '@/orders/order'
import { clock } from './clock'
import { commonOf } from './facts'
import { serve } from './route'
import { ROUTES } from './routes'
import { openSecrets } from './secrets'
import { isDemoAccount, seed } from './seed'
import { newSession } from './sessions'
import { Records } from './store'

export interface TestAnswer {
  status: number
  // biome-ignore lint/suspicious/noExplicitAny: tests look at whatever came
  body: any
  text: string
}
type Ask = (address: string, body?: object, headers?: Record<string, string>) => Promise<TestAnswer>

/** The whole service with its demo data, without a port: `ask('owner')('GET /api/orders/list')`. */
export function startTestService() {
  const folder = mkdtempSync(path.join(tmpdir(), 'kordyx-service-'))
  openSecrets(folder)
  const now = clock.now()
  const records = new Records(path.join(folder, 'kordyx.db'), { now: clock.ms, isDemo: isDemoAccount })
  seed(records, 'kordyx-demo', now)
  const app = fastify()
  serve(app, records, ROUTES)
  afterAll(() => {
    records.close()
    rmSync(folder, { recursive: true, force: true })
  })

  const send = async (address: string, body: object | undefined, headers: Record<string, string>) => {
    const [method = 'GET', url = ''] = address.split(' ')
    const answer = await app.inject({ method: method as 'GET', url, headers, ...(body ? { payload: body } : {}) })
    const isJson = String(answer.headers['content-type']).includes('json')
    return { status: answer.statusCode, text: answer.body, body: isJson ? JSON.parse(answer.body) : null }
  }
  return {
    records,
    /** Nobody is signed in. */
    askAsStranger: ((address, body, headers = {}) => send(address, body, headers)) as Ask,
    /** As one of the demo accounts. */
    askAs: (name: string): Ask => {
      const token = records.change((open) => {
        const common = commonOf(open)
        const account = common.account.all().find(({ email }) => email === `${name}@demo.test`)
        if (!account) throw new Error(`There is no ${name}@demo.test`)
        return newSession(common, account.id, now, { ip: '127.0.0.1', user_agent: 'tests' })
      })
      return (address, body, headers = {}) => send(address, body, { authorization: `Bearer ${token}`, ...headers })
    },
  }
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
