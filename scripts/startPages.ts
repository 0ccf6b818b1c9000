import { readFile } from 'node:fs/promises'
import path from 'node:path'
import { minify, type Plugin, type ResolvedConfig, transformWithOxc } from 'vite'

/** Old browsers must be able to read the scripts that run before the application. */
const OLDEST = 'es2015'

async function inlineScript(file: string) {
  const { code } = await transformWithOxc(await readFile(file, 'utf8'), file, { target: OLDEST })
  const small = await minify(file.replace(/\.ts$/, '.js'), code, { compress: { target: OLDEST }, module: false })
  return `<script>${small.code.trim()}</script>`
}

/** Puts the scripts that must run before the first paint into the start pages: `<script inline src="…">`. */
export function startPages(): Plugin {
  let config: ResolvedConfig
  return {
    name: 'start-pages',
    configResolved(resolved) {
      config = resolved
    },
    transformIndexHtml: {
      order: 'pre',
      async handler(html) {
        const marks = [...html.matchAll(/<script inline src="([^"]+)"><\/script>/g)]
        for (const [mark, file = ''] of marks)
          html = html.replace(mark, await inlineScript(path.join(config.root, file)))
        return html
      },
    },
  }
}
