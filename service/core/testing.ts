import { createReadStream } from 'node:fs'
import { createRequire } from 'node:module'
import type { FastifyInstance } from 'fastify'
import { clock } from './clock'
import type { Records } from './store'
import { serveThinly } from './thinAnswers'

const forgetters: (() => void)[] = []

/** For what a module keeps in memory outside the store: it is forgotten before each test. */
export function beforeEachTest(forget: () => void) {
  forgetters.push(forget)
}

/** All that is not in the store is as at the start. */
export function restart() {
  clock.restart()
  for (const forget of forgetters) forget()
}

/** Addresses for the tests alone: they exist only with KORDYX_TEST=1. */
export function serveTests(app: FastifyInstance, records: Records) {
  records.mark()
  beforeEachTest(serveThinly(app))
  app.post('/test/reset', () => {
    records.rewind()
    restart()
    return { ok: true }
  })
  app.post('/test/clock', ({ body }) => {
    clock.setAhead(clock.ahead() + Number((body as { ms: number }).ms))
    return { now: clock.now().toISOString() }
  })
  app.get('/test/axe.js', (_request, reply) => {
    const file = createRequire(import.meta.url).resolve('axe-core/axe.min.js')
    return reply.type('text/javascript').header('cache-control', 'max-age=86400').send(createReadStream(file))
  })
}
