import type { FastifyInstance, FastifyRequest } from 'fastify'
import { withoutFields } from './answers'
import { EXTRA_FIELDS, EXTRA_FIELDS_OF, EXTRA_PARAMETERS, EXTRA_ROUTES } from './extras'
import { Upload } from './uploads'

/** By method and address, what an answer may lack: a list's first entry speaks for all of them. */
type Gaps = Record<string, unknown>
interface Thinness {
  gaps: Gaps
  /** The lists and records too. Else they stay, with entries that lack what they may. */
  isWhole: boolean
  /** What may be missing is null instead of left out. */
  isNull: boolean
}

const isRecord = (gap: unknown): gap is Record<string, unknown> => typeof gap === 'object' && gap !== null

function thinned(sent: unknown, gap: unknown, how: Thinness): unknown {
  if (!isRecord(gap) || !isRecord(sent)) return sent
  if (Array.isArray(sent)) return Array.isArray(gap) ? sent.map((item) => thinned(item, gap[0], how)) : sent
  const left: Record<string, unknown> = { ...sent }
  for (const [name, part] of Object.entries(gap))
    if (!how.isWhole && isRecord(part) && isRecord(sent[name])) left[name] = thinned(sent[name], part, how)
    else left[name] = how.isNull ? null : undefined
  return left
}

const listed = (names: object, key: string): readonly string[] => new Map(Object.entries(names)).get(key) ?? []
const keyOf = (address: string) => address.replace(/:\w+/g, ':')

/**
 * Two ways to be answered as by the hosted server, until the next reset. It may leave out much that this service always
 * sends: `POST /test/thin` says what. And it knows nothing of our extras, `POST /test/hosted`.
 */
export function serveThinly(app: FastifyInstance) {
  let change: ((answer: unknown, key: string) => unknown) | undefined
  let isHosted = false
  app.post('/test/thin', ({ body }) => {
    const { gaps, ...rest } = body as Thinness
    const how = { ...rest, gaps: Object.fromEntries(Object.entries(gaps).map(([key, gap]) => [keyOf(key), gap])) }
    change = (answer, key) => thinned(answer, how.gaps[keyOf(key)], how)
    return { ok: true }
  })
  app.post('/test/hosted', () => {
    isHosted = true
    change = (answer, key) => withoutFields(answer, new Set([...EXTRA_FIELDS, ...listed(EXTRA_FIELDS_OF, key)]))
    return { ok: true }
  })

  // What the tests ask for themselves, as when they sign in, comes whole.
  const isForPage = ({ headers }: FastifyRequest) => 'sec-fetch-mode' in headers
  const keyOfRoute = ({ method, routeOptions: { url = '' } }: FastifyRequest) => `${method} ${url}`
  app.addHook('onRequest', async (request, reply) => {
    // A compressed answer could not be read any more.
    if (change) delete request.raw.headers['accept-encoding']
    if (isHosted && isForPage(request) && EXTRA_ROUTES.some((key) => key === keyOfRoute(request)))
      return reply.code(404).send({ detail: 'Not Found' })
  })
  app.addHook('preHandler', async (request) => {
    if (!isHosted || !isForPage(request)) return
    const { query, body } = request as { query: object; body?: object }
    for (const name of listed(EXTRA_PARAMETERS, keyOfRoute(request)))
      for (const sent of [query, body instanceof Upload ? body.fields : body])
        if (sent) Reflect.deleteProperty(sent, name)
  })
  app.addHook('onSend', async (request, { statusCode }, answer) => {
    if (!change || statusCode >= 300 || !isForPage(request) || typeof answer !== 'string') return answer
    return /^[[{]/.test(answer) ? JSON.stringify(change(JSON.parse(answer), keyOfRoute(request))) : answer
  })
  return () => {
    change = undefined
    isHosted = false
  }
}
