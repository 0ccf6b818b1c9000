/*
 * Brings the site's pre-written files into Vite: a middleware answers with them from memory during
 * development, and a build emits them as assets. Both ways, and the heads of the start pages, draw
 * on one site that is made by running its module at the first need and made again after a watched
 * file changes. The resolved configuration must come first, as it gives the root and the variables
 * which that module reads.
 */
import { readFile } from 'node:fs/promises'
import path from 'node:path'
import { type Plugin, runnerImport } from 'vite'
import { pageFor } from '../src/site/hosting.ts'

interface Site {
  staticFiles: () => Map<string, string>
  startHead: (name: string) => string
  FONT_FILES: Map<string, string>
}

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.txt': 'text/plain; charset=utf-8',
  '.xml': 'application/xml',
  '.webmanifest': 'application/manifest+json',
  '.woff2': 'font/woff2',
}
/** What the development server answers without asking for the site's files. */
const NOT_OURS = /^\/(@|src\/|node_modules\/|api\/.)/

async function makeSite(root: string) {
  const { module } = await runnerImport<Site>(path.join(root, 'src/site/staticSite.tsx'), {
    configFile: false,
    resolve: { tsconfigPaths: true },
  })
  const files = new Map<string, string | Buffer>(module.staticFiles())
  for (const [name, file] of module.FONT_FILES) files.set(name, await readFile(path.join(root, 'node_modules', file)))
  return { files, startHead: module.startHead }
}

/** The pre-written pages and the crawlers' files, and `<!--head …-->` of the start pages. */
export function staticPages(): Plugin {
  let root = ''
  let made: ReturnType<typeof makeSite> | undefined
  // Keeps the promise and not its result, so requests that come together share one run.
  function site() {
    made ??= makeSite(root)
    return made
  }
  return {
    name: 'static-pages',
    configResolved(config) {
      root = config.root
      // The runner reads no .env files: without this its pages would name another operator than the application.
      for (const [name, value] of Object.entries(config.env)) if (name.startsWith('VITE_')) process.env[name] = value
    },
    watchChange() {
      made = undefined
    },
    configureServer({ middlewares }) {
      middlewares.use(async (request, response, next) => {
        const [asked = '/'] = (request.url ?? '').split('?')
        if (NOT_OURS.test(asked)) return next()
        try {
          const { files } = await site()
          // An address with an extension names its file: /robots.txt asks for robots.txt. For
          // others pageFor picks the file and the status. iban/index.html is accepted even when it
          // isn't among the files; the request then goes on to Vite under that name.
          const { file, status } = path.extname(asked)
            ? { file: asked.slice(1), status: 200 }
            : pageFor(asked, (name) => files.has(name) || name === 'iban/index.html')
          if (files.has(file))
            return response.writeHead(status, { 'content-type': TYPES[path.extname(file)] }).end(files.get(file))
          if (file.endsWith('/index.html')) request.url = `/${file}`
          next()
        } catch (problem) {
          next(problem)
        }
      })
    },
    async transformIndexHtml(html) {
      const { startHead } = await site()
      // With a function as the replacement, a $ in the head's text stays as it is.
      return html.replace(/<!--head (\w+)-->/, (_, name) => startHead(name))
    },
    async generateBundle() {
      for (const [fileName, source] of (await site()).files) this.emitFile({ type: 'asset', fileName, source })
    },
  }
}
