/*
 * Checks who gets an answer from the routes and whether their inputs have limits. The first three
 * tests ask as a stranger and as members with few rights, through one helper that lists the routes
 * whose answer fails a given check. The last test sends no request: it walks down the zod schemas
 * of queries and large bodies and tries a huge text and a huge number at each place.
 */
import { expect, test } from 'vitest'
import { z } from 'zod'
import { MEMBER_SECTIONS } from '@/core/access'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { storeOf } from '../core/facts'
import type { Route } from '../core/route'
import { ROUTES } from '../modules'
import { startTestService, type TestAnswer } from '../testService'
import { HUGE_NUMBER } from './junkRequests'
import { addressesIn, nameOf } from './routeAddresses'

// Every route of the service is asked here, so a new one is covered by being there.

const { records, askAs, askAsStranger, addMember } = startTestService()
const MINUTES = 60_000

const orders = records.change((open) => storeOf(open, DEMO_ACCOUNTS.owner).order.all())
const addressOf = addressesIn(records)

/** The routes whose answer is not as `isRight` wants it. */
async function offenders(routes: Route[], ask: typeof askAsStranger, isRight: (answer: TestAnswer) => boolean) {
  const found: string[] = []
  for (const one of routes) {
    // No body is sent, even to a POST route, so the expected 401 or 403 has to come before any
    // complaint about the input.
    const answer = await ask(addressOf(one))
    if (!isRight(answer)) found.push(`${nameOf(one)}: ${answer.status}`)
  }
  return found
}

/** The sections in which buyers are served. */
const OF_BUYERS = new Set(['orders', 'pos', 'invoices', 'chats', 'customers', 'calls', 'tasks'])
/**
 * Both values must be filled, since an empty one would be found in every text and make every route
 * an offender.
 */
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
  // All methods are asked here, as a refusal changes nothing. The open routes below are only read.
  const guarded = ROUTES.filter(({ rights }) => rights.length > 0)
  const isTold = ({ status, text }: TestAnswer) => status === 403 && text.includes('Немає права: ')
  expect(await offenders(guarded, ask, isTold)).toEqual([])
  const open = ROUTES.filter(
    ({ rights, method, url }) => rights.length === 0 && method === 'GET' && url.startsWith('/api/'),
  )
  expect(await offenders(open, ask, (answer) => !tellsOfBuyers(answer))).toEqual([])
})

test('who works with goods, advertising and automations learns nothing of buyers', async () => {
  // The list is made by leaving out, so a new section falls to this member unless it is added to
  // OF_BUYERS.
  const sections = MEMBER_SECTIONS.filter((one) => !OF_BUYERS.has(one))
  addMember('goods', { sections, actions: ['prices', 'stock_edit', 'settings', 'bulk_export'], bank: false })
  const reads = ROUTES.filter(({ method, url }) => method === 'GET' && url.startsWith('/api/'))
  expect(await offenders(reads, askAs('goods'), (answer) => !tellsOfBuyers(answer))).toEqual([])
})

/**
 * A text limit of 1,100,000 characters or more counts as no limit in this test.
 */
const HUGE_TEXT = 'я'.repeat(1_100_000)

/** The schemas directly inside this one, each with the way to it. */
function partsOf(schema: z.core.$ZodType): [step: string, part: z.core.$ZodType][] {
  if (schema instanceof z.ZodObject) return Object.entries(schema.shape).map(([name, part]) => [`.${name}`, part])
  if (schema instanceof z.ZodArray) return [['[]', schema.element]]
  if (schema instanceof z.ZodRecord) return [['{}', schema.valueType]]
  // The options of a union, like the inside of an optional field, sit at the same place, so they
  // add no step.
  if (schema instanceof z.ZodUnion) return schema.options.map((part) => ['', part])
  if (schema instanceof z.ZodOptional || schema instanceof z.ZodNullable || schema instanceof z.ZodDefault)
    return [['', schema.unwrap()]]
  // Any other kind of schema has no parts and is judged only as a whole. Of a pipe, only an object
  // that comes out is looked into.
  return schema instanceof z.ZodPipe && schema.out instanceof z.ZodObject ? [['', schema.out]] : []
}

function unbounded(schema: z.core.$ZodType, place: string): string[] {
  // The very same value must come back. A schema that refuses it, shortens it or turns it into
  // something else does not keep it, and an object is never the same after parsing.
  const keeps = (value: unknown) => z.safeParse(schema, value).data === value
  // Whatever fits into a field of free JSON is only kept, never reckoned with.
  const isFree = keeps(true) && keeps('x')
  // Free JSON is excused for numbers only; a huge text counts there too. The walk stops at an
  // offender, so nothing below it is reported.
  if (keeps(HUGE_TEXT) || (keeps(HUGE_NUMBER) && !isFree)) return [place]
  // The steps join into a readable place: `.lines`, `[]` and `.name` after a route's body give
  // `body.lines[].name`.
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
