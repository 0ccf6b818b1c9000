// What the server is asked and what it answers: the requests and the service's routes are both held to it.
import { queryOf } from '../query'

/**
 * By method and address. Each subsystem's `…Contract.ts` enters its own:
 *
 *     'PATCH /api/tasks/:id': { body: { title: string }; answer: TaskRecord }
 *
 * `answer` is what the screens get: `declareGaps` names beside it what the server may leave out, and what then stands
 * there. Without `answer` nobody reads it.
 */
// biome-ignore lint/suspicious/noEmptyInterface: the subsystems fill it
export interface Contract {}

type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'
type AddressIn<Key> = Key extends `${Method} ${infer Address extends string}` ? Address : never

declare const pattern: unique symbol
/** An address whose parts marked with ":" are filled in. */
export type At<Address extends string> = string & { readonly [pattern]: Address }

/** An address that the contract has for this method, or "" while it is not known yet. */
export type Addressed<M extends Method> = AddressBy<M> | At<AddressBy<M>> | ''
type AddressBy<M extends Method> = keyof Contract extends infer Key
  ? Key extends `${M} ${infer Address extends string}`
    ? Address
    : never
  : never

type PatternOf<Address> = Address extends At<infer Pattern> ? Pattern : Address
type Entry<M extends string, Address extends string> = `${M} ${PatternOf<Address>}` extends infer Key extends
  keyof Contract
  ? Contract[Key]
  : unknown
export type Field<Of, Name extends string, Otherwise> = Name extends keyof Of ? Of[Name] : Otherwise

/** `unknown` for an address that the contract does not have. "" stands for an address that is not known yet. */
export type AnswerTo<M extends string, Address extends string> = Address extends ''
  ? never
  : Field<Entry<M, Address>, 'answer', unknown>
export type BodyFor<M extends string, Address extends string> =
  unknown extends Entry<M, Address> ? unknown : Field<Entry<M, Address>, 'body', undefined>

/** A filter that is off is left out of the query. */
export type MayBeOff<Query> = { [Name in keyof Query]: Query[Name] | null | false | '' }
type QueryOf<Key> = Key extends keyof Contract ? MayBeOff<Field<Contract[Key], 'query', unknown>> : never
type PartsOf<Address extends string> = Address extends `${string}:${infer Name}/${infer Rest}`
  ? Name | PartsOf<`/${Rest}`>
  : Address extends `${string}:${infer Name}`
    ? Name
    : never
type Values<Address extends string> = { [Name in PartsOf<Address>]: string | number } & QueryOf<`${Method} ${Address}`>

const patterns = new Map<string, string>()

/**
 * The address with its parts filled in. The other values are its query (`queryOf` tells which are left out), or a rule
 * file has made that already.
 */
export function at<Address extends AddressIn<keyof Contract>>(
  address: Address,
  values: Values<Address> | string,
): At<Address> {
  if (typeof values === 'string') return `${address}?${values}` as At<Address>
  const rest = { ...values } as Parameters<typeof queryOf>[0]
  const path = address.replace(/:(\w+)/g, (_, name) => {
    const value = encodeURIComponent(String(rest[name]))
    delete rest[name]
    return value
  })
  patterns.set(path, address)
  const query = queryOf(rest)
  return (query ? `${path}?${query}` : path) as At<Address>
}
/** For lists that are asked with their search also while it is empty: a server may refuse them without. */
export function searchedAt<Address extends AddressIn<keyof Contract>>(
  address: Address,
  values: Values<Address> & { q: string },
): At<Address> {
  const asked = at(address, values)
  return values.q ? asked : (`${asked}${asked.includes('?') ? '&' : '?'}q=` as At<Address>)
}

/**
 * What may be missing in an answer, and what stands there instead: a value for a field, `[]` for a list, `[{…}]` for one
 * whose entries may lack something too, `{…}` for a record; or a function of the whole record.
 */
export type Gaps<T> = T extends readonly (infer Item)[]
  ? readonly [] | readonly [Gaps<Item>]
  : T extends object
    ? { readonly [Name in keyof T]?: Gaps<T[Name]> | OrNamed<Gaps<T[Name]>> | ((record: T) => T[Name]) } | OrNull<T>
    : T
interface OrNull<T> {
  readonly orNull: Gaps<T>
}
interface OrNamed<G> {
  readonly orNamed: string
  readonly gaps: G
}
/** For a field that some servers send under another name. */
export const orNamed = <const G>(orNamed: string, gaps: G): OrNamed<G> => ({ orNamed, gaps })

/** A record that may be missing as a whole; where it is there, it may lack this. */
export const orNull = <G>(gaps: G) => ({ orNull: gaps })

type AllGaps = { [Key in keyof Contract]?: Gaps<Field<Contract[Key], 'answer', never>> }
/** By method and address. The tests take from here what they leave out. */
export const declaredGaps = new Map<string, unknown>()
export function declareGaps(gaps: AllGaps) {
  const added = new Map<string, unknown>(Object.entries(gaps))
  for (const [key, gap] of added) declaredGaps.set(key, gap)
  tellDeclared(added)
}
let tellDeclared = (_added: typeof declaredGaps) => {}
/** For answers that come before the code that knows them, as those that the start page asks for. */
export function onDeclared(tell: typeof tellDeclared) {
  tellDeclared = tell
}

/** Missing, `null` and "" are the same thing. */
function filled(sent: unknown, gap: unknown): unknown {
  const isMissing = sent === undefined || sent === null || sent === ''
  if (typeof gap !== 'object' || gap === null) return isMissing ? gap : sent
  if ('orNull' in gap) return isMissing ? null : filled(sent, gap.orNull)
  if (Array.isArray(gap)) {
    if (!Array.isArray(sent)) return []
    return gap.length > 0 ? sent.map((item) => filled(item, gap[0])) : sent
  }
  // Some servers send a bare list in place of the record that holds it: who foresees that reads it as it is.
  if (Array.isArray(sent)) return sent
  const whole: Record<string, unknown> = { ...(sent as object) }
  for (const [name, part] of Object.entries(gap)) {
    const { orNamed: other = name, gaps = part } = part ?? {}
    whole[name] = filled(whole[name] ?? whole[other], typeof gaps === 'function' ? gaps(whole) : gaps)
  }
  return whole
}

/** Every answer passes here once, before anybody sees it. */
export function completed(method: string, address: string, answer: unknown, among = declaredGaps): unknown {
  const [path = ''] = address.split(/[?#]/)
  const gaps = among.get(`${method} ${patterns.get(path) ?? path}`)
  return gaps ? filled(answer, gaps) : answer
}
