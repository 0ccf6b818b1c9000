/*
 * Builds the Fastify application around one set of records and returns it before it listens. Body
 * parsers and the error handler are set first, then the entry keys, the modules' own attachments
 * and finally the shared routes.
 */
import fastify from 'fastify'
import { takeEntryKeys } from './core/entryKey'
import { refusalFor, serve } from './core/serve'
import type { Records } from './core/store'
import { readUploads } from './core/uploads'
import { DUE, MODULES, ROUTES } from './modules'

/** Every route over these records, not yet listening. */
export function createApp(records: Records) {
  // URLSearchParams makes every query value a string, and a repeated key keeps its last value:
  // a=1&a=2 gives a as "2".
  const app = fastify({
    forceCloseConnections: true,
    routerOptions: { querystringParser: (text) => Object.fromEntries(new URLSearchParams(text)) },
  })
  app.removeAllContentTypeParsers()
  app.addContentTypeParser('application/json', { parseAs: 'string' }, (_request, text, done) => {
    try {
      // An empty JSON body becomes undefined instead of a parse error, so calls without a body can
      // still carry the JSON type.
      done(null, text ? JSON.parse(String(text)) : undefined)
    } catch {
      done(Object.assign(new Error('Некоректний запит'), { statusCode: 422 }))
    }
  })
  app.addContentTypeParser('text/plain', { parseAs: 'string' }, (_request, text, done) => done(null, text))
  app.addContentTypeParser('application/x-www-form-urlencoded', { parseAs: 'string' }, (_request, text, done) =>
    done(null, Object.fromEntries(new URLSearchParams(String(text)))),
  )
  app.addContentTypeParser('*', { parseAs: 'buffer' }, (_request, bytes, done) => done(null, bytes))
  readUploads(app)

  app.setErrorHandler((problem: Error, _request, reply) => {
    const { status, detail } = refusalFor(problem)
    reply.code(status).send({ detail })
  })
  app.addHook('onRequest', async (_request, reply) => {
    reply.header('x-content-type-options', 'nosniff')
  })
  takeEntryKeys(app)
  for (const { attach } of MODULES) attach?.(app, records)
  serve(app, records, ROUTES, DUE)
  return app
}
