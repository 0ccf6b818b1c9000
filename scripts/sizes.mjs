// Prints the JavaScript of every root and page beside its budget: gzipped, from the build's import graph, with no browser.
// What a screen imports later (dialogs, tabs, hints) is not counted.
import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { build } from 'vite'

/** In kB. */
const BUDGET = { signIn: 110, orders: 200, phone: 200, landing: 210, outsider: 150, page: 40, pageWithCharts: 100 }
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

/** The start's bundles, those of these modules, and all that they import at once. */
function loadOf(...modules) {
  const reached = new Set(['main', ...modules].map(chunkOf))
  for (const { imports } of reached) for (const name of imports) reached.add(chunks.get(name))
  return [...reached]
}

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
    return { name: hasCharts ? `${key} (charts)` : key, files, budget: hasCharts ? BUDGET.pageWithCharts : BUDGET.page }
  })
}

function print(title, rows) {
  console.log(`\n${title}`)
  for (const { name, files, budget } of rows) {
    const kB = files.reduce((sum, { code }) => sum + gzipSync(code, { level: 9 }).length, 0) / 1000
    const size = `${kB.toFixed(1).padStart(6)} kB in ${String(files.length).padStart(2)} files`
    console.log(`${kB > budget ? '!' : ' '} ${name.padEnd(34)}${size}  (budget ${budget} kB)`)
  }
}

print('Roots: all JavaScript', [
  { name: 'sign-in', files: loadOf('shell/signin/AuthScreen'), budget: BUDGET.signIn },
  { name: 'workspace with the orders', files: loadOf(WORKSPACE, 'orders/OrdersScreen'), budget: BUDGET.orders },
  ...rootRows(),
])
print('Public pages: all JavaScript', publicRows())
print('Pages: their own JavaScript, beyond the workspace', pageRows())
