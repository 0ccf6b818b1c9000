import { existsSync } from 'node:fs'
import path from 'node:path'
import fastifyStatic from '@fastify/static'
import type { FastifyInstance } from 'fastify'
import { pageFor } from '@/site/hosting'

/** Names under assets/ change with their content; pictures, films and fonts keep theirs; pages are always asked for. */
function cachedFor(file: string) {
  if (file.includes('/assets/')) return 'public, max-age=31536000, immutable'
  return /\.(svg|png|jpe?g|webp|mp[34]|wav|woff2)$/.test(file) ? 'public, max-age=604800' : 'no-cache'
}

/** The service's own addresses, and files: where one is missing, the start page would pass for it. */
const NO_PAGE = [
  /^\/(api\/[^?]|(assets|outbox|outside)\b)/,
  /^[^?]*\.(png|jpe?g|gif|webp|avif|svg|ico|mp4|webm|mov|mp3|ogg|wav|pdf|woff2?|css|m?js|wasm|glb)(\?|$)/i,
]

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
  app.setNotFoundHandler((request, reply) => {
    if (!['GET', 'HEAD'].includes(request.method) || NO_PAGE.some((address) => address.test(request.url)))
      return reply.code(404).send({ detail: 'Не знайдено' })
    const [asked = '/'] = request.url.split('?')
    const { file, status } = pageFor(asked, (page) => existsSync(path.join(root, page)))
    return reply.code(status).sendFile(file)
  })
}
