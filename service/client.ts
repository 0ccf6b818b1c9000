import { existsSync, readFileSync } from 'node:fs'
import path from 'node:path'
import fastifyStatic from '@fastify/static'
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import { pageFor } from '@/site/hosting'

const FOR_EVER = 'public, max-age=31536000, immutable'
/** Names under assets/ change with their content; pictures, films and fonts keep theirs; pages are always asked for. */
function cachedFor(file: string) {
  if (file.includes('/assets/')) return FOR_EVER
  return /\.(svg|png|jpe?g|webp|mp[34]|wav|woff2)$/.test(file) ? 'public, max-age=604800' : 'no-cache'
}

/** The service's own addresses, and files: where one is missing, the start page would pass for it. */
const NO_PAGE = [
  /^\/(api\/[^?]|(assets|outbox|outside)\b)/,
  /^[^?]*\.(png|jpe?g|gif|webp|avif|svg|ico|mp4|webm|mov|mp3|ogg|wav|pdf|woff2?|css|m?js|wasm|glb)(\?|$)/i,
]

const BUNDLE_TYPES: Record<string, string> = {
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.woff2': 'font/woff2',
}

/**
 * Scripts, style sheets and fonts, each read once. A screen asks for a hundred of them, and for each the general way
 * reads the whole folder to compare the name's spelling, which costs more than all the answers of the interface.
 */
function bundlesIn(folder: string) {
  const known = new Map<string, { plain: Buffer; packed: Buffer | undefined }>()
  const read = (name: string) => {
    const file = path.join(folder, name)
    if (!existsSync(file)) return undefined
    const packed = `${file}.gz`
    const bundle = { plain: readFileSync(file), packed: existsSync(packed) ? readFileSync(packed) : undefined }
    known.set(name, bundle)
    return bundle
  }
  return (request: FastifyRequest<{ Params: { name: string } }>, reply: FastifyReply) => {
    const { name } = request.params
    if (!/^[\w~.-]+$/.test(name)) return reply.callNotFound()
    const type = BUNDLE_TYPES[path.extname(name)]
    if (!type) return reply.sendFile(`assets/${name}`)
    const bundle = known.get(name) ?? read(name)
    if (!bundle) return reply.callNotFound()
    reply.type(type).header('cache-control', FOR_EVER).header('vary', 'accept-encoding')
    if (!bundle.packed || !/\bgzip\b/.test(String(request.headers['accept-encoding']))) return reply.send(bundle.plain)
    return reply.header('content-encoding', 'gzip').send(bundle.packed)
  }
}

/** The built client, as a host would serve it. */
export function serveClient(app: FastifyInstance) {
  const root = path.resolve('dist')
  app.register(fastifyStatic, {
    root,
    // Folders are left to `pageFor`: `/blog` and `/blog/` are two pages.
    allowedPath: (file) => path.extname(file) !== '',
    preCompressed: true,
    cacheControl: false,
    setHeaders: (reply, file) => {
      reply.header('cache-control', cachedFor(file))
    },
  })
  app.get('/assets/:name', bundlesIn(path.join(root, 'assets')))
  app.setNotFoundHandler((request, reply) => {
    if (!['GET', 'HEAD'].includes(request.method) || NO_PAGE.some((address) => address.test(request.url)))
      return reply.code(404).send({ detail: 'Не знайдено' })
    const [asked = '/'] = request.url.split('?')
    const { file, status } = pageFor(asked, (page) => existsSync(path.join(root, page)))
    return reply.code(status).sendFile(file)
  })
}
