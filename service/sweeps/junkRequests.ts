/*
 * Sends junk to the routes of the service and collects those that answer with status 500. A valid
 * input is built from a route's zod schema, then spoiled one field at a time, and each result
 * becomes an address with a body. One test asks a quarter of the routes, and the records are
 * rewound after each route so that its junk does not pile up for the next.
 */
import { expect, test } from 'vitest'
import { z } from 'zod'
import { clock } from '../core/clock'
import type { Route } from '../core/route'
import { ROUTES } from '../modules'
import { startTestService } from '../testService'
import { addressesIn, nameOf } from './routeAddresses'

export const HUGE_NUMBER = 1e308
const PLAIN = [1, 'x', true, '2026-12-15', 'a@b.test', [], {}]
/**
 * Some of these break code in particular ways: `constructor` is found on a plain object that never
 * got such a key, `%(\` is neither a valid percent escape nor a valid regular expression, and `{
 * toString: 1 }` throws when it is turned into text.
 */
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

/** Something that the schema takes. A field gets the first fitting value that is known for its name. */
export function plainFor(schema: z.core.$ZodType, known: Record<string, unknown[]> = {}, field = ''): unknown {
  const fits = (value: unknown) => z.safeParse(schema, value).success
  // A known value is taken only if the schema accepts it, so one name may list values of several
  // types.
  const named = known[field]?.find(fits)
  if (named !== undefined) return named
  if (schema instanceof z.ZodEnum) return schema.options[0]
  if (schema instanceof z.ZodArray) return [plainFor(schema.element, known, field)]
  if (schema instanceof z.ZodObject)
    return Object.fromEntries(Object.entries(schema.shape).map(([name, part]) => [name, plainFor(part, known, name)]))
  // With undefined in front, an optional field stays empty. The result is also undefined when
  // nothing in the list fits.
  return [undefined, ...PLAIN].find(fits)
}

/** Each field in turn holds each kind of junk. Of what the schema stops, one is enough. */
function junkFor(schema: z.ZodType | undefined, asSent = (value: unknown) => value): unknown[] {
  if (!schema) return []
  const plain = plainFor(schema)
  const names = schema instanceof z.ZodObject ? Object.keys(schema.shape) : []
  // An object with two fields gives 2 × 14 spoiled copies. For a query the junk is turned into
  // text first, so that the schema judges what the address will really carry.
  const spoiled = names.flatMap((name) => JUNK.map((junk) => ({ ...(plain as object), [name]: asSent(junk) })))
  // The lone 1 is an input that is no object at all. A schema without named fields gets the whole
  // junk list in place of its value.
  const all = [plain, ...spoiled, ...(names.length > 0 ? [1] : JUNK)]
  const fits = (input: unknown) => schema.safeParse(input).success
  return [...all.filter(fits), ...all.filter((input) => !fits(input)).slice(-1)]
}

const asText = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value))
/**
 * Undefined fields are left out, as URLSearchParams would write them as the word "undefined".
 */
const queryOf = (values: unknown) =>
  new URLSearchParams(
    Object.entries(values ?? {}).flatMap(([name, value]) => (value === undefined ? [] : [[name, asText(value)]])),
  )

/** What to ask this route, so that nothing in it stays untried. */
function junkRequests(one: Route, addressOf: ReturnType<typeof addressesIn>): [address: string, body: unknown][] {
  // The plain query and body go along with the junk, so that a request is spoiled in one part only
  // and is not refused for another.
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

/** So many files share the routes: one after the other they would take as long as all other rules together. */
const PARTS = 4

/**
 * Parts count from 1 and places from 0: part 1 takes the places with remainder 0.
 */
export function testJunk(part: number) {
  const { records, askAs, askAsStranger } = startTestService()
  const addressOf = addressesIn(records)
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
      // The key is made before this mark, so the rewinds leave it valid for the later routes.
      records.mark()
      for (const one of ROUTES.filter((_, place) => place % PARTS === part - 1)) {
        const isOwner = !one.rights.includes('operator')
        const ask = one.url.startsWith('/api/v1/') ? askWithKey : askAs(isOwner ? 'owner' : 'operator')
        for (const [address, body] of junkRequests(one, addressOf)) {
          const { status } = await ask(address, one.method === 'GET' ? undefined : body)
          // Refusals such as 400 or 404 are fine. Per route the last failing request is kept, to
          // show in the test's message.
          if (status === 500) failed.set(nameOf(one), `${address} ${JSON.stringify(body) ?? ''}`)
        }
        records.rewind()
      }
      expect([...failed.values()]).toEqual([])
    },
    5 * 60_000,
  )
}
