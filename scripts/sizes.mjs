// Prints the JavaScript and the files of every root and page beside their budgets: gzipped, from the build's import graph,
// with no browser. What a screen imports later (dialogs, tabs, hints) is not counted.
import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { build } from 'vite'

/** In kB. */
const BUDGET = { signIn: 110, orders: 200, phone: 200, landing: 210, outsider: 150, page: 40, pageWithCharts: 100 }
/** Scripts and style sheets. */
const FILES = { page: 12, phone: 40 }
/** In bytes, before packing; hardly any script should be smaller. */
const SMALL = 2000
const MOST_SMALL = 25
const CHART = '/src/ui_kit/charts/TimeSeriesChart.tsx'

const { output } = await build({ logLevel: 'error', build: { write: false } })
const chunks = new Map(output.filter(({ type }) => type === 'chunk').map((chunk) => [chunk.fileName, chunk]))

/** The bundle that holds a module, which is named from `src/` on and without its ending. */
function chunkOf(module) {
  const isIt = (id) => id.replace(/\.tsx?$/, '').endsWith(`/src/${module}`)
  const all = [...chunks.values()]
  const chunk =
    all.find(({ facadeModuleId }) => facadeModuleId && isIt(facadeModuleId)) ??
    all.find(({ moduleIds }) => moduleIds.some(isIt))
  if (!chunk) throw new Error(`src/${module} is not in the build: has it moved?`)
  return chunk
}

function withImports(some) {
  const reached = new Set(some)
  for (const { imports } of reached) for (const name of imports) reached.add(chunks.get(name))
  return [...reached]
}
/** The start's bundles, those of these modules, and all that they import at once. */
const loadOf = (...modules) => withImports(['main', ...modules].map(chunkOf))

/** What a registry of the shell loads lazily, each with the text that leads up to it. */
function entriesOf(registry) {
  const source = readFileSync(`src/shell/${registry}.ts`, 'utf8')
  const entries = [...source.matchAll(/(.*?)import\('@\/([^']+)'\)/gs)].map(([, lead, module]) => ({ lead, module }))
  if (entries.length === 0) throw new Error(`Nothing is found in src/shell/${registry}.ts: is it written another way?`)
  return entries
}
const lastMatch = (text, pattern) => [...text.matchAll(pattern)].at(-1)?.[1]

const [{ module: featureTable }] = entriesOf('features')
const WORKSPACE = 'shell/Workspace'

function rootRows() {
  return entriesOf('roots').flatMap(({ lead, module }) => {
    const key = lastMatch(lead, /(\w+): \(\) => $/g)
    if (!key) return []
    // The landing is drawn only when its news have come.
    const files = key === 'landing' ? loadOf(module, featureTable) : loadOf(module)
    return { name: key, files, budget: BUDGET[key] ?? BUDGET.outsider }
  })
}

function publicRows() {
  return entriesOf('publicPages').map(({ lead, module }) => ({
    name: module,
    files: /withProps\(\s*\(\) => $/.test(lead) ? loadOf(module, featureTable) : loadOf(module),
    // The site's pages are the landing's siblings; the others are opened by buyers.
    budget: module.startsWith('site/') ? BUDGET.landing : BUDGET.outsider,
  }))
}

function pageRows() {
  const firstLoad = loadOf(WORKSPACE)
  return entriesOf('pages').map(({ lead, module }) => {
    const key = lastMatch(lead, /(\w+): \{/g) ?? module
    const files = loadOf(module).filter((chunk) => !firstLoad.includes(chunk))
    const hasCharts = files.some(({ moduleIds }) => moduleIds.some((id) => id.endsWith(CHART)))
    const budget = hasCharts ? BUDGET.pageWithCharts : BUDGET.page
    return { name: hasCharts ? `${key} (charts)` : key, files, budget, most: FILES.page }
  })
}

/** The phone's first screen and all that it fetches ahead: its tabs and sheets. */
function phoneWithTabs() {
  const phone = 'phone/MobileNativeApp'
  const later = chunkOf(phone).dynamicImports.map((name) => chunks.get(name))
  return { name: 'phone with its tabs', files: withImports([...loadOf(phone), ...later]), most: FILES.phone }
}

function print(title, rows) {
  console.log(`\n${title}`)
  for (const { name, files, budget, most } of rows) {
    const kB = files.reduce((sum, { code }) => sum + gzipSync(code, { level: 9 }).length, 0) / 1000
    const count = files.length + new Set(files.flatMap(({ viteMetadata }) => [...viteMetadata.importedCss])).size
    const size = `${kB.toFixed(1).padStart(6)} kB in ${String(count).padStart(2)} files`
    const limits = [budget && `${budget} kB`, most && `${most} files`].filter(Boolean).join(', ')
    console.log(`${kB > budget || count > most ? '!' : ' '} ${name.padEnd(34)}${size}  (budget ${limits})`)
  }
}

print('Roots: all JavaScript', [
  { name: 'sign-in', files: loadOf('shell/signin/AuthScreen'), budget: BUDGET.signIn },
  { name: 'workspace with the orders', files: loadOf(WORKSPACE, 'orders/OrdersScreen'), budget: BUDGET.orders },
  ...rootRows(),
  phoneWithTabs(),
])
print('Public pages: all JavaScript', publicRows())
print('Pages: their own JavaScript, beyond the workspace', pageRows())

const all = [...chunks.values()]
const small = all.filter(({ code }) => code.length < SMALL).length
const mark = small > MOST_SMALL ? '!' : ' '
console.log(`\n${mark} ${all.length} scripts, ${small} of them under 2 kB  (budget ${MOST_SMALL})`)
