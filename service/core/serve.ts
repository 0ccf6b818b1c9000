/*
 * Registers each route with Fastify and leads its requests from admission to the answer.
 * `publicCall` gathers what holds for any caller, `signedIn` adds the account's store, shop and
 * rights, and `admitted` decides which of the two a route gets. A request that needs a session is
 * admitted twice: in a short transaction before its input is checked, and again in the one that
 * runs the route. Whatever is thrown on the way goes through `refusalFor` and is told in the
 * route's own form of errors.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify'
import { hasRight, mayUseShop } from '@/core/access'
import { isBlocked } from './accounts'
import { actAs } from './actionLog'
import { SpecialAnswer, sendJson } from './answers'
import { clock } from './clock'
import { bringDue, type Due } from './due'
import { type Common, commonOf, storeOf } from './facts'
import { readInput } from './fields'
import { findCode } from './publicCodes'
import { Refusal, refuse } from './refusal'
import { RIGHTS } from './rights'
import type { Asked, Caller, PublicCall, Route, RouteCall } from './route'
import { type Session, sessionOf } from './sessions'
import { DATA_DIR, ORIGIN } from './settings'
import { isDiskFull, type Open, type Records } from './store'
import { Upload } from './uploads'
import { noteVisit } from './visits'

/**
 * The way of one request: who asks and whether they may; the input against its schema; what is due in their account;
 * the route's `prepare`; the route itself, in one transaction; the answer.
 */
export function serve(app: FastifyInstance, records: Records, routes: readonly Route[], due: readonly Due[] = []) {
  async function answerTo(request: FastifyRequest, one: Route) {
    const origin = originOf(request)
    const catchUp = (account: number) => bringDue(records, due, account, clock.now(), origin)
    // Takes the open transaction as an argument because a caller's stores belong to it: each
    // transaction needs a caller of its own.
    const admit = (open: Open) => admitted(one, publicCall(request, open, catchUp))
    const enter = (open: Open) => {
      const caller = admit(open)
      one.admit?.(caller)
      const { session, device, at } = caller
      if (session) noteVisit(storeOf(open, session.account), session, device, at)
      return session?.account
    }
    // A public route without `admit` skips this step, so even with a valid session no visit is
    // noted and nothing due is brought here.
    const account = one.isPublic && !one.admit ? undefined : records.change(enter)
    const asked = askedOf(request, one)
    // Stands outside the route's transaction, so a refusal by the route doesn't undo it.
    if (account) catchUp(account)
    // Other requests may run during this wait and change the session, the rights or the records.
    // That is why the caller is admitted anew below instead of being kept.
    const prepared = await one.prepare?.(asked)
    // The call is what this route's own options describe.
    return records.change((open) => one.answer({ ...admit(open), ...asked, prepared } as never))
  }

  // The limit becomes whole bytes: 25 MB are 26214400, and 0.002 MB are 2097.
  for (const one of routes)
    app.route({
      method: one.method,
      url: one.url,
      bodyLimit: Math.round(one.maxMb * 1024 * 1024),
      handler: async (request, reply) => {
        // The transaction has ended when this returns, so a special answer is sent from records
        // that are already changed.
        const result = await answerTo(request, one)
        return result instanceof SpecialAnswer ? result.send(reply) : sendJson(reply, result)
      },
      errorHandler: (problem, _request, reply) => {
        const { status, detail, aftermath } = refusalFor(problem)
        // What the route wrote is taken back by now; a trace that should stay needs this
        // transaction of its own.
        if (aftermath.trace) records.change(aftermath.trace)
        // A ready answer goes out as it is, past both `unfitStatus` and `errorBody`.
        if (aftermath.answer) aftermath.answer.send(reply)
        else
          reply
            .code(status === 422 ? one.unfitStatus : status)
            .type('application/json; charset=utf-8')
            .send(one.errorBody(status, detail))
      },
    })
}

/** What the caller is told of anything that was thrown: our own faults only go to the console. */
export function refusalFor(problem: Error & { statusCode?: number }): Refusal {
  if (problem instanceof Refusal) return problem
  // Asked before the status, since such an error would otherwise count as a plain 500.
  if (isDiskFull(problem)) {
    console.error(`The disk is full, and nothing can be saved until there is room: ${DATA_DIR}`)
    return new Refusal(507, 'На диску сервера немає місця: нічого не збережено')
  }
  // Errors of Fastify bring their own status, such as 413 for a body over the limit. Below 500 the
  // caller gets a general text instead of the error's message.
  const status = problem.statusCode ?? 500
  if (status < 500) return new Refusal(status, status === 413 ? 'Файл завеликий' : 'Некоректний запит')
  console.error(problem)
  return new Refusal(status, 'Помилка сервера')
}

/** A plain proxy hands on neither its name nor that it speaks HTTPS. */
const originOf = ({ protocol, host }: FastifyRequest) => ORIGIN || `${protocol}://${host}`

/**
 * A form's fields are treated like a JSON body, and no body like an empty one. Only the query
 * loses its empty values: `?a=&b=1` is read as `b` alone. Without a schema the route gets an empty
 * object, whatever was sent.
 */
function askedOf({ params, query, body, headers }: FastifyRequest, one: Route): Asked {
  const upload = body instanceof Upload ? body : new Upload()
  const fields = body instanceof Upload ? body.fields : (body ?? {})
  const filled = Object.fromEntries(Object.entries(query as object).filter(([, value]) => value !== ''))
  return {
    params: params as Record<string, string>,
    query: one.query ? readInput(one.query, filled, 'query') : {},
    body: one.body ? readInput(one.body, fields, 'body') : {},
    upload,
    headers,
  }
}

function publicCall(request: FastifyRequest, open: Open, catchUp: (account: number) => void): Caller<PublicCall> {
  const { headers, ip } = request
  const common = commonOf(open)
  const now = clock.now()
  const token = headers.authorization?.replace(/^Bearer /i, '')
  const session = token ? sessionOf(common, token, now) : null
  return {
    headers,
    now,
    at: now.toISOString(),
    common,
    storeOf: (account) => storeOf(open, account),
    // Due work is brought only after the code and the account have passed, and before the caller
    // gets the store.
    openCode: (kind, code) => {
      const found = findCode(common, kind, code)
      if (!found || !common.account.get(found.account) || isBlocked(common, found.account)) return undefined
      catchUp(found.account)
      return { ...found, store: storeOf(open, found.account) }
    },
    origin: originOf(request),
    ip,
    device: { ip, user_agent: headers['user-agent'] ?? '' },
    session,
    user: session && (common.account.get(session.user) ?? null),
  }
}

/** What a blocked account still needs: to know of it, and to write to support. */
const OPEN_TO_BLOCKED = /^\/api\/(auth|me|support)\//
/**
 * Either block counts, the account's or the person's own, unless an operator is acting. `url` is
 * the route's pattern, not the address asked for, and the expression wants a slash after the
 * section's name.
 */
const isShutOut = (common: Common, { account, user, acting_operator }: Session, url: string) =>
  !acting_operator && (isBlocked(common, account) || isBlocked(common, user)) && !OPEN_TO_BLOCKED.test(url)

/**
 * The order decides what is told: first a missing session, then a block, then a missing right.
 * `rights` and `also` are asked separately because one call of `need` is content with any of its
 * rights.
 */
function admitted({ isPublic, url, rights, also }: Route, caller: Caller<PublicCall>): Caller<PublicCall> {
  if (isPublic) return caller
  const call = signedIn(caller)
  if (isShutOut(call.common, call.session, url)) refuse(403, 'Доступ тимчасово обмежено')
  call.need(...rights)
  call.need(...also)
  return call
}

function signedIn(caller: Caller<PublicCall>): Caller<RouteCall> {
  const { session, user } = caller
  if (!session || !user) return refuse(401, 'Сесія завершилась — увійдіть знову')
  const store = caller.storeOf(session.account)
  const operator = session.acting_operator
  // From here on the log names support instead of the account's user when an operator acts.
  actAs(store, operator ? { id: operator, full_name: 'Підтримка Kordyx', email: '' } : user)
  // A missing header, an unknown shop or one that the user may not see is no error: it counts as
  // no choice.
  const chosen = store.shop.get(Number(caller.headers['x-active-shop-id']))?.id
  const shopId = chosen && mayUseShop(user, chosen) ? chosen : null
  return {
    ...caller,
    session,
    user,
    store,
    shopId,
    // With shop 5 chosen, only records of shop 5 are shown, not even those without a shop. With
    // none chosen, records without a shop are shown to everybody, the others by the user's shops.
    isShopShown: (shop) => (shopId ? shop === shopId : shop == null || mayUseShop(user, shop)),
    // An empty list passes, which lets in every member where a route names no right. The refusal
    // names only the first of several rights.
    need: (...any) => {
      if (any[0] && !any.some((right) => hasRight(user, right))) refuse(403, `Немає права: ${RIGHTS[any[0]]}`)
    },
  }
}
