import type { FastifyInstance } from 'fastify'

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

const keyOf = (address: string) => address.replace(/:\w+/g, ':')

/** The real server may leave out much that this service always sends: `POST /test/thin` says what, until the next reset. */
export function serveThinly(app: FastifyInstance) {
  let how: Thinness | undefined
  app.post('/test/thin', ({ body }) => {
    const { gaps, ...rest } = body as Thinness
    how = { ...rest, gaps: Object.fromEntries(Object.entries(gaps).map(([key, gap]) => [keyOf(key), gap])) }
    return { ok: true }
  })
  app.addHook('onRequest', async ({ raw }) => {
    // A compressed answer could not be read any more.
    if (how) delete raw.headers['accept-encoding']
  })
  app.addHook('onSend', async ({ method, headers, routeOptions: { url = '' } }, { statusCode }, answer) => {
    // What the tests ask for themselves, as when they sign in, comes whole.
    const isForPage = 'sec-fetch-mode' in headers
    const gap = statusCode < 300 && isForPage && how?.gaps[`${method} ${keyOf(url)}`]
    return how && gap && typeof answer === 'string' ? JSON.stringify(thinned(JSON.parse(answer), gap, how)) : answer
  })
  return () => {
    how = undefined
  }
}
