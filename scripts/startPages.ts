import { readFile } from 'node:fs/promises'
import path from 'node:path'
import { type ComponentType, createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { build, type Plugin, type Rolldown, runnerImport } from 'vite'

/** Old browsers must be able to read the scripts that run before the application. */
const OLDEST = 'es2015'

async function inlineScript(file: string) {
  const built = await build({
    configFile: false,
    logLevel: 'error',
    resolve: { tsconfigPaths: true },
    build: {
      write: false,
      copyPublicDir: false,
      target: OLDEST,
      modulePreload: false,
      rolldownOptions: { input: file, output: { format: 'iife' } },
    },
  })
  const { output } = (Array.isArray(built) ? built[0] : built) as Rolldown.RolldownOutput
  // Written inside a page: a closing mark in a text would end the script.
  return `<script>${output[0].code.trim().replaceAll('</script', '<\\/script')}</script>`
}

/** Draws a component as text, with the style sheets that it imports. */
async function prerender(file: string) {
  const styles: string[] = []
  const collectStyles: Plugin = {
    name: 'collect-styles',
    enforce: 'pre',
    resolveId: (id, importer = '') => (id.endsWith('.css') ? `${path.resolve(importer, '..', id)}.txt` : null),
    async load(id) {
      if (!id.endsWith('.css.txt')) return null
      styles.push(await readFile(id.slice(0, -4), 'utf8'))
      return ''
    },
  }
  const { module } = await runnerImport<{ default: ComponentType }>(file, {
    configFile: false,
    resolve: { tsconfigPaths: true },
    plugins: [collectStyles],
  })
  // In the head they outlive the component: a sheet that goes makes the browser lay out the whole page anew.
  const text = renderToStaticMarkup(createElement(module.default)).replace(/<style>(.*?)<\/style>/gs, (_, own) => {
    styles.push(own)
    return ''
  })
  const css = styles
    .join('')
    .replace(/\/\*.*?\*\//gs, '')
    .replace(/\s+/g, ' ')
  return { css, text }
}

const MARKS = /<script inline src="\/(?<script>[^"]+)"><\/script>|<!--prerender \/(?<component>\S+)-->/g

/** Puts into the start pages what must be there before any bundle: `<script inline src="…">` and `<!--prerender …-->`. */
function firstThings(): Plugin {
  let root = ''
  return {
    name: 'start-pages:first-things',
    configResolved(config) {
      root = config.root
    },
    transformIndexHtml: {
      order: 'pre',
      async handler(html) {
        let page = html
        for (const { 0: mark, groups: { script, component = '' } = {} } of html.matchAll(MARKS)) {
          const { css, text } = script
            ? { css: '', text: await inlineScript(path.join(root, script)) }
            : await prerender(path.join(root, component))
          page = page.replace(mark, () => text)
          if (css) page = page.replace('</head>', () => `<style>${css}</style></head>`)
        }
        return page
      },
    },
  }
}

/** Screens that are fetched ahead, by the module that is imported lazily for them. */
const FIRST_SCREENS: Record<string, string> = {
  workspace: 'shell/Workspace.tsx',
  signIn: 'shell/signin/AuthScreen.tsx',
  landing: 'site/LandingPage.tsx',
  phone: 'phone/MobileNativeApp.tsx',
}

/** The scripts that the start pages name themselves. */
const ENTRY = /^assets\/(index|main|react|rolldown-runtime)-/

/** The files of a lazily imported module, in the order in which they are needed, without those that the page names itself. */
function filesOf(module: string, bundle: Rolldown.OutputBundle): string[] {
  const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
  const known = new Set(chunks.filter((chunk) => ENTRY.test(chunk.fileName)).map((chunk) => chunk.fileName))
  const files: string[] = []
  function add(chunk: Rolldown.OutputChunk | undefined) {
    if (!chunk || known.has(chunk.fileName)) return
    known.add(chunk.fileName)
    files.push(chunk.fileName, ...(chunk.viteMetadata?.importedCss ?? []))
    for (const name of chunk.imports) add(chunks.find((one) => one.fileName === name))
  }
  const first = chunks.find((chunk) => chunk.facadeModuleId?.endsWith(module))
  if (!first) throw new Error(`No bundle starts with src/${module}: has it moved, or is it no longer loaded lazily?`)
  add(first)
  return files.map((file) => `/${file}`)
}

/** Bundles that name the same style sheet look for its link before they fetch it. One written by a script is not fetched. */
const knownSheet = (href: string) =>
  `<script>document.head.insertAdjacentHTML('beforeend','<link rel="stylesheet" disabled href="${href}">')</script>`

/** By screen, the files that it starts with. Pages are found in their registry. */
async function screenFiles(bundle: Rolldown.OutputBundle) {
  const pages = await readFile('src/shell/pages.ts', 'utf8')
  const screens = { ...FIRST_SCREENS }
  for (const [, key, module] of pages.matchAll(/(\w+): \{\s*load: \(\) => import\('@\/([^']+)'\)/g))
    screens[`page:${key}`] = `${module}.tsx`
  return Object.fromEntries(Object.entries(screens).map(([name, module]) => [name, filesOf(module, bundle)]))
}

/**
 * Chrome then compiles a file while it comes in, and not function by function during the first drawing. Not for React:
 * half of it never runs, and everything waits for it.
 */
const COMPILE_AHEAD = '//# allFunctionsCalledOnLoad\n'

/** Writes `<!--bundles-->`, the names of the files behind the first screens, and the entry's few styles. */
function bundleNames(): Plugin {
  return {
    name: 'start-pages:bundle-names',
    generateBundle: {
      order: 'post', // it counts only as the first line
      async handler(_, bundle) {
        const firstFiles = new Set(Object.values(await screenFiles(bundle)).flat())
        for (const file of Object.values(bundle))
          if (file.type === 'chunk' && (file.name === 'main' || firstFiles.has(`/${file.fileName}`)))
            file.code = COMPILE_AHEAD + file.code
      },
    },
    transformIndexHtml: {
      order: 'post',
      async handler(html, { bundle }) {
        if (!bundle) return html
        const files = await screenFiles(bundle)
        return html
          .replace('<!--bundles-->', `<script>window.__kxBundles=${JSON.stringify(files)}</script>`)
          .replace(/<link rel="stylesheet"[^>]* href="\/(assets\/main-[^"]+)">/, (link, name) => {
            // A file of its own, however small, would hold back the first paint by a whole journey.
            const sheet = bundle[name]
            return sheet?.type === 'asset' ? `<style>${sheet.source}</style>${knownSheet(`/${name}`)}` : link
          })
      },
    },
  }
}

export const startPages = () => [firstThings(), bundleNames()]
