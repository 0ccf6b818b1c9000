import { gzipSync } from 'node:zlib'
import type { FastifyReply, FastifyRequest } from 'fastify'

type Bytes = Uint8Array | string

/** An answer that is more than JSON with status 200. */
export class SpecialAnswer {
  readonly send: (reply: FastifyReply) => unknown
  constructor(send: (reply: FastifyReply) => unknown) {
    this.send = send
  }
}

interface FileAnswer {
  /** The name to save it under; may be Ukrainian. */
  name: string
  type: string
  /** A function is called after the request's writes have taken effect: make slow files there. */
  bytes: Bytes | (() => Bytes | Promise<Bytes>)
  /** Shown in the browser instead of saved. */
  isInline?: boolean
}
export const file = ({ name, type, bytes, isInline = false }: FileAnswer) =>
  new SpecialAnswer(async (reply) => {
    const made = typeof bytes === 'function' ? await bytes() : bytes
    return reply
      .header('content-disposition', contentDisposition(name, isInline))
      .type(type)
      .send(typeof made === 'string' ? made : Buffer.from(made.buffer, made.byteOffset, made.byteLength))
  })

/** The name twice: for programs that know UTF-8 names, and for those that don't. */
export function contentDisposition(name: string, isInline: boolean) {
  const plain = name.replace(/[^\x20-\x7e]|["\\%]/g, '_')
  const exact = encodeURIComponent(Buffer.from(name).toString()).replace(
    /['()*]/g,
    (sign) => `%${sign.charCodeAt(0).toString(16)}`,
  )
  return `${isInline ? 'inline' : 'attachment'}; filename="${plain}"; filename*=UTF-8''${exact}`
}

export const redirect = (address: string) => new SpecialAnswer((reply) => reply.redirect(address))

export const page = (html: string) =>
  new SpecialAnswer((reply) => reply.type('text/html; charset=utf-8').header('cache-control', 'no-store').send(html))

/** The answer without these fields, however deep they lie. */
export const withoutFields = <T>(answer: T, closed: ReadonlySet<string>): T =>
  closed.size === 0
    ? answer
    : JSON.parse(JSON.stringify(answer, (name, value) => (closed.has(name) ? undefined : value)))

/** Long answers go out compressed, as the real server's do. */
export function sendJson(reply: FastifyReply, body: unknown) {
  const text = JSON.stringify(body ?? { ok: true })
  reply.type('application/json; charset=utf-8')
  if (text.length < 2_000 || !accepts(reply.request, 'gzip')) return reply.send(text)
  return reply
    .header('content-encoding', 'gzip')
    .header('vary', 'accept-encoding')
    .send(gzipSync(text, { level: 4 }))
}
const accepts = ({ headers }: FastifyRequest, coding: string) =>
  String(headers['accept-encoding'] ?? '').includes(coding)
