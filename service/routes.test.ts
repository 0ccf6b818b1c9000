import { expect, test } from 'vitest'
import { z } from 'zod'
import { DEMO_ACCOUNTS } from './core/accounts'
import { clock } from './core/clock'
import { storeOf } from './core/facts'
import type { Route } from './core/route'
import { ROUTES } from './modules'
import { startTestService, type TestAnswer } from './testService'

// Every route of the service is asked here, so a new one is covered by being there.

const { records, askAs, askAsStranger, addMember } = startTestService()
const MINUTES = 60_000

const orders = records.change((open) => storeOf(open, DEMO_ACCOUNTS.owner).order.all())
const someOrder = orders.findLast(({ ttn, marketplace }) => !ttn && marketplace === 'prom')?.id

const nameOf = ({ method, url }: Route) => `${method} ${url}`
/** With the keys of records that exist, as far as "1" is one. */
const addressOf = (one: Route, key = one.url.startsWith('/api/orders/') ? String(someOrder) : '1') =>
  nameOf(one).replace(/:\w+|\*/g, key)

/** The routes whose answer is not as `isRight` wants it. */
async function offenders(routes: Route[], ask: typeof askAsStranger, isRight: (answer: TestAnswer) => boolean) {
  const found: string[] = []
  for (const one of routes) {
    const answer = await ask(addressOf(one))
    if (!isRight(answer)) found.push(`${nameOf(one)}: ${answer.status}`)
  }
  return found
}

const shipped = orders.filter(({ ttn, phone }) => ttn && phone).slice(-200)
const tellsOfBuyers = ({ text }: TestAnswer) =>
  shipped.some(({ ttn, phone }) => text.includes(ttn) || text.includes(phone))

test('a visitor gets into no route that is not public', async () => {
  const closed = ROUTES.filter(({ isPublic }) => !isPublic)
  expect(await offenders(closed, askAsStranger, ({ status }) => status === 401)).toEqual([])
})

test('a member without rights is told which one is missing, and learns nothing of buyers', async () => {
  addMember('nobody', { sections: [], actions: [], bank: false })
  const ask = askAs('nobody')
  const guarded = ROUTES.filter(({ rights }) => rights.length > 0)
  const isTold = ({ status, text }: TestAnswer) => status === 403 && text.includes('Немає права: ')
  expect(await offenders(guarded, ask, isTold)).toEqual([])
  const open = ROUTES.filter(
    ({ rights, method, url }) => rights.length === 0 && method === 'GET' && url.startsWith('/api/'),
  )
  expect(await offenders(open, ask, (answer) => !tellsOfBuyers(answer))).toEqual([])
})

const HUGE_TEXT = 'я'.repeat(1_100_000)
const HUGE_NUMBER = 1e308

/** The schemas directly inside this one, each with the way to it. */
function partsOf(schema: z.core.$ZodType): [step: string, part: z.core.$ZodType][] {
  if (schema instanceof z.ZodObject) return Object.entries(schema.shape).map(([name, part]) => [`.${name}`, part])
  if (schema instanceof z.ZodArray) return [['[]', schema.element]]
  if (schema instanceof z.ZodRecord) return [['{}', schema.valueType]]
  if (schema instanceof z.ZodUnion) return schema.options.map((part) => ['', part])
  if (schema instanceof z.ZodOptional || schema instanceof z.ZodNullable || schema instanceof z.ZodDefault)
    return [['', schema.unwrap()]]
  return schema instanceof z.ZodPipe && schema.out instanceof z.ZodObject ? [['', schema.out]] : []
}

function unbounded(schema: z.core.$ZodType, place: string): string[] {
  const keeps = (value: unknown) => z.safeParse(schema, value).data === value
  // Whatever fits into a field of free JSON is only kept, never reckoned with.
  const isFree = keeps(true) && keeps('x')
  if (keeps(HUGE_TEXT) || (keeps(HUGE_NUMBER) && !isFree)) return [place]
  return partsOf(schema).flatMap(([step, part]) => unbounded(part, place + step))
}

test(
  'every text of an input has a length, and every number a range',
  () => {
    const found = ROUTES.flatMap((one) => [
      ...(one.query ? unbounded(one.query, `${nameOf(one)} query`) : []),
      // A body that small is bounded as a whole.
      ...(one.body && one.maxMb > 1 ? unbounded(one.body, `${nameOf(one)} body`) : []),
    ])
    expect(found).toEqual([])
  },
  MINUTES,
)

const PLAIN = [1, 'x', true, '2026-12-15', 'a@b.test', [], {}]
const JUNK = [
  null,
  '',
  0,
  -1,
  0.5,
  99_999_999_999,
  HUGE_NUMBER,
  '__proto__',
  'constructor',
  'r:2026-99-99:9999-12-31',
  '%(\\',
  { toString: 1 },
  [null],
  [{}],
]

/** Something that the schema takes, so that the junk beside it reaches the route. */
function plainFor(schema: z.core.$ZodType): unknown {
  if (schema instanceof z.ZodEnum) return schema.options[0]
  if (schema instanceof z.ZodArray) return [plainFor(schema.element)]
  if (schema instanceof z.ZodObject)
    return Object.fromEntries(Object.entries(schema.shape).map(([name, part]) => [name, plainFor(part)]))
  return [undefined, ...PLAIN].find((value) => z.safeParse(schema, value).success)
}

/** Each field in turn holds each kind of junk. Of what the schema stops, one is enough. */
function junkFor(schema: z.ZodType | undefined, asSent = (value: unknown) => value): unknown[] {
  if (!schema) return []
  const plain = plainFor(schema)
  const names = schema instanceof z.ZodObject ? Object.keys(schema.shape) : []
  const spoiled = names.flatMap((name) => JUNK.map((junk) => ({ ...(plain as object), [name]: asSent(junk) })))
  const all = [plain, ...spoiled, ...(names.length > 0 ? [1] : JUNK)]
  const fits = (input: unknown) => schema.safeParse(input).success
  return [...all.filter(fits), ...all.filter((input) => !fits(input)).slice(-1)]
}

const asText = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value))
const queryOf = (values: unknown) =>
  new URLSearchParams(
    Object.entries(values ?? {}).flatMap(([name, value]) => (value === undefined ? [] : [[name, asText(value)]])),
  )

function junkRequests(one: Route): [address: string, body: unknown][] {
  const query = queryOf(one.query && plainFor(one.query))
  const body = one.body && plainFor(one.body)
  const keys = one.url.includes(':') ? ['constructor', '1e308', '-1'] : []
  return [
    ...keys.map((key): [string, unknown] => [`${addressOf(one, key)}?${query}`, body]),
    ...junkFor(one.query, asText).map((junk): [string, unknown] => [`${addressOf(one)}?${queryOf(junk)}`, body]),
    ...junkFor(one.body).map((junk): [string, unknown] => [`${addressOf(one)}?${query}`, junk]),
    [`${addressOf(one)}?${query}`, body],
  ]
}

test(
  'junk is refused or harmless: no route fails on it',
  async () => {
    const failed = new Map<string, string>()
    const { body: key } = await askAs('owner')('POST /api/api-keys', { name: 'BAS', scopes: 'write' })
    const askWithKey: typeof askAsStranger = (address, body) => {
      // A key has two requests a second.
      clock.setAhead(clock.ahead() + 600)
      return askAsStranger(address, body, { authorization: `Bearer ${key.key}` })
    }
    records.mark()
    for (const one of ROUTES) {
      const isOwner = !one.rights.includes('operator')
      const ask = one.url.startsWith('/api/v1/') ? askWithKey : askAs(isOwner ? 'owner' : 'operator')
      for (const [address, body] of junkRequests(one)) {
        const { status } = await ask(address, one.method === 'GET' ? undefined : body)
        if (status === 500) failed.set(nameOf(one), `${address} ${JSON.stringify(body) ?? ''}`)
      }
      records.rewind()
    }
    expect([...failed.values()]).toEqual([])
  },
  5 * MINUTES,
)
