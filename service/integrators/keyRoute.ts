import type { FastifyInstance } from 'fastify'
import type { z } from 'zod'
import { detailText } from '@/core/api/failures'
import type { ApiKeyRecord } from '@/settings/records'
import type { AccountFacts } from '../core/accounts'
import { SpecialAnswer, sendJson } from '../core/answers'
import { DAY, later, MINUTE } from '../core/days'
import type { Store } from '../core/facts'
import type { Input, Shape } from '../core/fields'
import { playedAnswer, playsIn, SLOW_MS } from '../core/played'
import { Refusal } from '../core/refusal'
import { type Caller, type PublicCall, type Route, refuse, route } from '../core/route'
import { hashOf, randomCode, type Sealed, seal, unseal } from '../core/secrets'
import { beforeEachTest } from '../core/testing'
import { actAsProgram, sentKey } from '../settings/keyFacts'

/** The way of an integrator's request: its key, its share of the minute, and whether it has been answered before. */

declare module '../core/facts' {
  interface Facts {
    /** What was answered to a write that named itself, by "<key> <Idempotency-Key>"; a webhook's secret may be in it. */
    keptAnswer: { id: string; request: string; answer: Sealed; at: string; arrives_at: string }
  }
}

export interface KeyCall<Body = unknown, Query = unknown> extends PublicCall<Body, Query> {
  /** The records of the whole account: a key acts for its owner. */
  store: Store
  owner: Readonly<AccountFacts>
  key: Readonly<ApiKeyRecord>
}

/** The codes and their meaning are listed at /api/#errors; the message is for the user. */
export const fail = (status: number, code: string, message: string): never => refuse(status, { code, message })

function errorBody(status: number, detail: unknown) {
  if (typeof detail === 'object' && detail !== null && 'code' in detail) return { error: detail }
  if (status < 500) return { error: { code: 'validation_error', message: detailText({ detail }) } }
  const code = randomCode(6)
  console.error(`The integrator was told the code ${code}`)
  return { error: { code: 'internal_error', message: `Збій у Kordyx. Код для підтримки: ${code}` } }
}

/** Whoever mistypes an address gets an error that a program can read, too. */
export function answerUnknown(app: FastifyInstance) {
  const detail = { code: 'not_found', message: 'Такого методу в API немає' }
  for (const address of ['/api/v1', '/api/v1/*'])
    app.all(address, (_request, reply) => sendJson(reply.code(404), errorBody(404, detail)))
}

function openedByKey({ headers, openCode, common }: Caller<PublicCall>) {
  const sent = sentKey(headers) || fail(401, 'unauthorized', 'Передайте ключ у заголовку Authorization: Bearer')
  const opened = openCode('apiKey', sent)
  const key = opened?.store.apiKey.get(opened.target)
  const owner = opened && common.account.get(opened.account)
  if (!key || !owner) return fail(401, 'invalid_key', 'Ключ невірний або відкликаний')
  actAsProgram(opened.store, `API «${key.name}»`)
  return { store: opened.store, owner, key }
}

const MOST_IN_A_MINUTE = 120
/** Kept in memory, since a refused request writes nothing. */
const lately = new Map<string, number[]>()
beforeEachTest(() => lately.clear())

function countRequest(caller: string, now: Date) {
  const since = now.getTime() - MINUTE
  const times = (lately.get(caller) ?? []).filter((time) => time > since)
  if (times.length >= MOST_IN_A_MINUTE) {
    const detail = { code: 'rate_limited', message: `Понад ${MOST_IN_A_MINUTE} запитів за хвилину. Зачекайте хвилину` }
    const answer = new SpecialAnswer((reply) =>
      sendJson(reply.code(429).header('retry-after', '60'), errorBody(429, detail)),
    )
    throw new Refusal(429, detail, { answer })
  }
  lately.set(caller, [...times, now.getTime()])
}

const admit = (isWriting: boolean) => (caller: Caller<PublicCall>) => {
  const { store, owner, key } = openedByKey(caller)
  countRequest(`${owner.id} ${key.id}`, caller.now)
  if (isWriting && key.scopes !== 'write') fail(403, 'read_only_key', 'Цей ключ лише для читання')
  store.apiKey.put({ ...key, last_used_at: caller.at })
}

interface Options<Body extends Shape, Query extends Shape, Answers extends z.ZodType> {
  /** One line for the interface's description. */
  summary: string
  body?: Body
  query?: Query
  answers: Answers
  /** The texts of a write in which "slow" and "timeout" steer the played marketplace. */
  steeredBy?: (call: KeyCall<Input<Body>, Input<Query>>) => unknown[]
}
export interface KeyRoute extends Route {
  summary: string
  answers: z.ZodType
}
type NoFields = Record<never, never>

/** A method of version 1. Everything but reading needs a key that may write. */
export function keyRoute<Answers extends z.ZodType, Body extends Shape = NoFields, Query extends Shape = NoFields>(
  address: string,
  { summary, body, query, answers, steeredBy }: Options<Body, Query, Answers>,
  answer: (call: KeyCall<Input<Body>, Input<Query>>) => z.input<Answers>,
): KeyRoute {
  const [method] = address.split(' ')
  const options = { right: 'public', errorBody, admit: admit(method !== 'GET'), body, query } as const
  const made = route<string, 'public', Body, Query>(address, options, (call) => {
    const opened = { ...call, ...openedByKey(call) }
    if (method !== 'POST') return answer(opened)
    return answerOnce(address, opened, steeredBy?.(opened) ?? [], () => answer(opened))
  })
  return { ...made, summary, answers }
}

/**
 * A write under an `Idempotency-Key` is done once in 24 hours, and its answer is given again. One that was refused has
 * changed nothing, so it is tried anew.
 */
function answerOnce(address: string, call: KeyCall, steering: unknown[], work: () => unknown) {
  const { store, key, headers, params, query, body, at } = call
  const name = String(headers['idempotency-key'] ?? '')
  if (!name) return playedAnswer(work(), ...steering)
  if (name.length > 128) fail(422, 'validation_error', 'Idempotency-Key задовгий: до 128 символів')
  const id = `${key.id} ${name}`
  const request = hashOf(JSON.stringify([address, params, query, body]))
  const dayAgo = later(at, -DAY)
  const known = store.keptAnswer.get(id)
  if (known && known.at > dayAgo) {
    if (known.request !== request)
      fail(409, 'idempotency_conflict', 'Цей Idempotency-Key уже використано для іншого запиту')
    if (known.arrives_at > at) fail(409, 'idempotency_in_progress', 'Цей запит ще виконується')
    const again: unknown = JSON.parse(unseal(known.answer))
    return new SpecialAnswer((reply) => sendJson(reply.header('idempotent-replayed', 'true'), again))
  }
  for (const old of store.keptAnswer.all()) if (old.at <= dayAgo) store.keptAnswer.remove(old.id)
  const answer = work()
  const arrives_at = playsIn('slow', ...steering) ? later(at, SLOW_MS) : at
  store.keptAnswer.put({ id, request, answer: seal(JSON.stringify(answer)), at, arrives_at })
  return playedAnswer(answer, ...steering)
}
