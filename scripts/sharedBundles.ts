import path from 'node:path'
import type { Rolldown } from 'vite'

type Graph = Rolldown.ChunkingContext

const ICONS = /lucide-react\/dist\/esm\/lucide-react\.m?js$/
const names = (list = ''): string[] => list.match(/\w+/g) ?? []

/** The icon package's front file imports every icon: a module needs only the files of those that it names. */
function iconFiles(code: string, front: string, graph: Graph): string[] {
  const wanted = names(/import\s*\{([^}]*)\}\s*from\s*["']lucide-react["']/.exec(code)?.[1])
  const offered = graph.getModuleInfo(front)?.code?.matchAll(/export \{([^}]*)\} from '([^']+)'/g) ?? []
  return [...offered].flatMap(([, list, file = '']) =>
    names(list).some((name) => wanted.includes(name)) ? path.posix.join(front, '..', file) : [],
  )
}

const idOf = (file: string) => path.resolve(file).replaceAll(path.sep, '/')

function moduleOf(graph: Graph, file: string) {
  const module = graph.getModuleInfo(idOf(file))
  if (!module) throw new Error(`${file} is not in the build: has it moved?`)
  return module
}

/** What a module loads at once. */
function importsOf(graph: Graph, id: string): string[] {
  const module = graph.getModuleInfo(id)
  return (module?.importedIds ?? []).flatMap((one) =>
    ICONS.test(one) ? iconFiles(module?.code ?? '', one, graph) : one,
  )
}
const lazyImportsOf = (graph: Graph, id: string) => graph.getModuleInfo(id)?.dynamicallyImportedIds ?? []

/** These modules and all that `next` leads to from them. */
function reachedFrom(ids: Iterable<string>, next: (id: string) => string[]): Set<string> {
  const reached = new Set(ids)
  for (const id of reached) for (const one of next(id)) reached.add(one)
  return reached
}

const SOURCES = `${idOf('src')}/`
const folderOf = (id: string) => (id.startsWith(SOURCES) ? id.slice(SOURCES.length).split('/')[0] : undefined)
const isIn = (id: string, ...folders: string[]) => folders.some((folder) => folder === folderOf(id))

/** Packages, the core and the kit: any screen may come to use them. */
const isForAll = (id: string) => id.includes('/node_modules/') || isIn(id, 'core', 'ui_kit')

/** A file of its own: it is compiled beside ours, and stays in the browser's cache from build to build. */
const REACT = /\/node_modules\/(react|react-dom|scheduler)\//

/** An icon that so many modules name would be a request of its own on nearly every screen. */
const FREQUENT_ICON = 4

function frequentIcons(modules: Iterable<string>, imports: (id: string) => string[]): string[] {
  const uses = new Map<string, number>()
  for (const id of modules)
    for (const one of imports(id))
      if (one.includes('/lucide-react/dist/esm/icons/')) uses.set(one, (uses.get(one) ?? 0) + 1)
  return [...uses].filter(([, count]) => count >= FREQUENT_ICON).map(([icon]) => icon)
}

function bundlesOf(graph: Graph): Map<string, string> {
  const known = new Map<string, string[]>()
  const imports = (id: string) => known.get(id) ?? known.set(id, importsOf(graph, id)).get(id) ?? []
  const allImports = (id: string) => [...imports(id), ...lazyImportsOf(graph, id)]
  const neededBy = (...files: string[]) =>
    reachedFrom(
      files.map((file) => moduleOf(graph, file).id),
      imports,
    )

  const start = neededBy('src/main.tsx')
  const signIn = neededBy('src/shell/signin/AuthScreen.tsx')
  const firstLoad = neededBy('src/shell/Workspace.tsx', 'src/orders/OrdersScreen.tsx')
  const publicPages = [
    ...moduleOf(graph, 'src/shell/publicPages.ts').dynamicallyImportedIds,
    ...moduleOf(graph, 'src/shell/roots.ts').dynamicallyImportedIds.filter((id) => isIn(id, 'site', 'dropship')),
  ]
  const forPublic = reachedFrom(publicPages, imports)
  const everything = reachedFrom(start, allImports)
  const otherScreens = [...everything].filter(
    (id) => folderOf(id) && !firstLoad.has(id) && !start.has(id) && !isIn(id, 'orders', 'shell'),
  )
  // What the start has loaded leads on to every screen there is.
  const forOthers = reachedFrom(otherScreens, (id) => (start.has(id) ? [] : allImports(id)))

  const bundles = new Map<string, string>()
  for (const id of frequentIcons(everything, imports)) if (!forPublic.has(id)) bundles.set(id, 'icons')
  for (const id of firstLoad) {
    if (id.endsWith('.css')) bundles.set(id, 'firstLoad')
    else if (forPublic.has(id)) bundles.set(id, 'basics')
    else if (isForAll(id) || forOthers.has(id)) bundles.set(id, 'common')
  }
  // Signing in must neither bring a whole bundle for the sake of one icon, nor a file for each.
  for (const id of signIn) if (isForAll(id) || firstLoad.has(id)) bundles.set(id, 'main')
  for (const id of start) bundles.set(id, REACT.test(id) ? 'react' : 'main')
  return bundles
}

/**
 * Left alone, the bundler makes a file of every icon and control that the orders share with some other screen, and each
 * new screen would add requests before the first rows. So what the orders' first load shares is cut by hand:
 * - `main`: the start, and what signing in shares with others;
 * - `basics`: what a public page needs as well; it imports nothing of `common`;
 * - `common`: the rest of what other screens use;
 * - `firstLoad`: all its style sheets.
 * `icons` holds the frequent icons of later screens.
 */
export function sharedBundles(): Rolldown.CodeSplittingGroup {
  let bundles: Map<string, string> | undefined
  return {
    debugName: 'shared',
    includeDependenciesRecursively: false,
    name(id, graph) {
      bundles ??= bundlesOf(graph)
      return bundles.get(id) ?? null
    },
  }
}
