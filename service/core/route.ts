import type { IncomingHttpHeaders } from 'node:http'
import type { z } from 'zod'
import type { Right } from '@/core/access'
import type { Contract, Field } from '@/core/api/contract'
import type { AccountFacts } from './accounts'
import type { SpecialAnswer } from './answers'
import type { Common, Store } from './facts'
import { type Input, type Shape, schemaOf } from './fields'
import type { CodeKind, OpenedCode } from './publicCodes'
import type { Device, Session } from './sessions'
import type { Unread } from './unread'
import type { Upload } from './uploads'

// Nearly every file of routes needs both.
export { refuse } from './refusal'

/** What a request brings, whoever sends it. */
export interface Asked<Body = unknown, Query = unknown> {
  /** The parts of the address marked with ":"; `Number(params.id)` for numbers. */
  params: Record<string, string>
  query: Query
  /** JSON, or the fields of a form. */
  body: Body
  /** The files of a form. Empty when the request is none. */
  upload: Upload
  headers: IncomingHttpHeaders
}

interface AnyCall<Body, Query> extends Asked<Body, Query> {
  /** The service's clock. */
  now: Date
  /** The same moment as records keep it. */
  at: string
  /** Accounts, sessions, codes: what belongs to no single account. */
  common: Common
  /** Another account's records: for the operator. A public code opens its account by `openCode`. */
  storeOf: (account: number) => Store
  /**
   * The account that a public code leads to, with all brought in that is due there: call it before you write.
   * Nothing for a code that is unknown, or whose account is blocked.
   */
  openCode: <K extends CodeKind>(kind: K, code: string | undefined) => OpenedCode<K> | undefined
  /** This service's own address, "http://127.0.0.1:4300". */
  origin: string
  /** The caller's address. */
  ip: string
  /** For `newSession`. */
  device: Device
}

export interface RouteCall<Body = unknown, Query = unknown> extends AnyCall<Body, Query> {
  /** The records of the signed-in account: a member's are the owner's. */
  store: Store
  session: Session
  /** The person who is signed in, a member too. */
  user: Readonly<AccountFacts>
  /** The shop chosen in the header (`X-Active-Shop-Id`), when it is one of this account's; null = all. */
  shopId: number | null
  /** Whether a record of this shop belongs into the answer: by the chosen shop, and by the shops that a member may see. */
  isShopShown: (shopId: number | null | undefined) => boolean
  /** For what only some callers of a route may do; of several rights, any one is enough. Refuses with "Немає права: …". */
  need: (...any: readonly Right[]) => void
}
/** Somebody may be signed in, or nobody. */
export interface PublicCall<Body = unknown, Query = unknown> extends AnyCall<Body, Query> {
  session: Session | null
  user: Readonly<AccountFacts> | null
}

/** What is known of a caller before the request's input is read. */
export type Caller<Call> = Omit<Call, Exclude<keyof Asked, 'headers'>>

/** Who may call: everybody, everybody who is signed in, or those with a right (of several, any one is enough). */
type Access = 'public' | 'member' | Right | readonly [Right, ...Right[]]

type NoFields = Record<never, never>

export interface RouteOptions<A, Body extends Shape, Query extends Shape, Prepared> {
  right: A
  /** What it takes besides. */
  also?: Right
  /** Fields that are not named here never reach the route. */
  body?: Body
  /** A value that is empty counts as left out. */
  query?: Query
  /** The largest body, in MB. */
  maxMb?: number
  /** Work that has to wait, such as reading a workbook: after the right is checked, before the transaction. */
  prepare?: (asked: Asked<Input<Body>, Input<Query>>) => Promise<Prepared>
  /** Of a public route: refuses a caller before the input is read, in a transaction of its own. */
  admit?: (caller: Caller<PublicCall>) => void
  /** For callers that expect their errors in another form than `{detail}`. */
  errorBody?: (status: number, detail: unknown) => unknown
  /** For callers that expect another status than 422 for input that doesn't fit. */
  unfitStatus?: number
}

type Plain = string | number | boolean | null | undefined
type Sent<Of, Name> = Of extends unknown ? (Name extends keyof Of ? Of[Name] : never) : never
/**
 * The fields that a route reads and the contract doesn't have, or has as another kind of value. Fields turn texts,
 * numbers and flags into each other, so those count as one kind.
 */
type Unagreed<Read, Of> = unknown extends Read | Of ? never : UnagreedParts<NonNullable<Read>, NonNullable<Of>>
type UnagreedParts<Read, Of> = Read extends Plain
  ? [Of] extends [Plain]
    ? never
    : 'a plain value'
  : Read extends readonly (infer Item)[]
    ? Of extends readonly (infer Given)[]
      ? Unagreed<Item, Given>
      : 'a list'
    : string extends keyof Read
      ? never
      : {
          [Name in keyof Read]-?: [Sent<Of, Name>] extends [never]
            ? Name
            : [Unagreed<Read[Name], Sent<Of, Name>>] extends [never]
              ? never
              : Name
        }[keyof Read]
type Held<Read, Sent, Unread> = [Unagreed<Read, Sent>] extends [never]
  ? [Exclude<Unagreed<Sent, Read>, Unread>] extends [never]
    ? unknown
    : { 'the client sends what is not read': Exclude<Unagreed<Sent, Read>, Unread> }
  : { 'the contract says otherwise of': Unagreed<Read, Sent> }
/** Of a route that the contract has. */
export type Agreed<Key, Body, Query> = Key extends keyof Contract
  ? {
      body?: Held<Body, Field<Contract[Key], 'body', NoFields>, Field<Unread, Key, never>>
      query?: Held<Query, Field<Contract[Key], 'query', NoFields>, Field<Unread, Key, never>>
    }
  : unknown
type Nothing = ReturnType<() => void>
/** What nobody has to read may be left out altogether. */
export type AgreedAnswer<Key> = Key extends keyof Contract
  ? SpecialAnswer | OrNothing<Field<Contract[Key], 'answer', unknown>>
  : unknown
type OrNothing<Answer> = NoFields extends Answer ? Answer | Nothing : Answer

type CallOf<A, Body, Query> = A extends 'public' ? PublicCall<Body, Query> : RouteCall<Body, Query>

export interface Route {
  method: string
  url: string
  isPublic: boolean
  /** None: every member may. */
  rights: readonly Right[]
  also: readonly Right[]
  body: z.ZodType | undefined
  query: z.ZodType | undefined
  maxMb: number
  prepare?: (asked: Asked) => Promise<unknown>
  admit?: (caller: Caller<PublicCall>) => void
  errorBody: (status: number, detail: unknown) => unknown
  unfitStatus: number
  answer: (call: never) => unknown
}

/**
 * An address and a synchronous function over the store. What it returns is sent as JSON (nothing = `{ok: true}`);
 * `file`, `redirect` and `page` of answers.ts make other answers.
 *
 *     route('PATCH /api/tasks/:id', { right: 'tasks', body: { title: field.filled(200) } }, (call): TaskRecord => …)
 */
export function route<
  const Key extends string,
  A extends Access,
  Body extends Shape = NoFields,
  Query extends Shape = NoFields,
  Prepared = void,
>(
  address: Key,
  options: RouteOptions<A, Body, Query, Prepared> & Agreed<Key, Input<Body>, Input<Query>>,
  answer: (call: CallOf<A, Input<Body>, Input<Query>> & { prepared: Prepared }) => AgreedAnswer<Key>,
): Route {
  const [method = '', url = ''] = address.split(' ')
  const right: Access = options.right
  return {
    method,
    url,
    isPublic: right === 'public',
    rights: right === 'public' || right === 'member' ? [] : [right].flat(),
    also: [options.also ?? []].flat(),
    body: options.body && schemaOf(options.body),
    query: options.query && schemaOf(options.query),
    maxMb: options.maxMb ?? 25,
    prepare: options.prepare as Route['prepare'],
    admit: options.admit,
    answer,
    unfitStatus: options.unfitStatus ?? 422,
    errorBody: options.errorBody ?? ((_status, detail) => ({ detail })),
  }
}
