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

/** These source files and all that they load at once. */
function neededBy(graph: Graph, ...files: string[]): Set<string> {
  const needed = new Set(files.map((file) => path.resolve(file).replaceAll(path.sep, '/')))
  for (const id of needed) {
    const module = graph.getModuleInfo(id)
    for (const imported of module?.importedIds ?? [])
      for (const one of ICONS.test(imported) ? iconFiles(module?.code ?? '', imported, graph) : [imported])
        needed.add(one)
  }
  return needed
}

/** What later screens use as well: packages, the core, the kit, an order's rules and addresses. */
const COMMON = /\/node_modules\/|\/src\/(core\/|ui_kit\/|orders\/order(Data)?\.ts$)/

/** A file of its own: it is compiled beside ours, and stays in the browser's cache from build to build. */
const REACT = /\/node_modules\/(react|react-dom|scheduler)\//

function bundlesOf(graph: Graph): Map<string, string> {
  const bundles = new Map<string, string>()
  const signIn = neededBy(graph, 'src/shell/signin/AuthScreen.tsx')
  for (const id of neededBy(graph, 'src/shell/Workspace.tsx', 'src/orders/OrdersScreen.tsx')) {
    // Signing in must not bring the whole common bundle for the sake of one icon.
    if (signIn.has(id)) bundles.set(id, 'main')
    else if (COMMON.test(id)) bundles.set(id, 'common')
  }
  for (const id of neededBy(graph, 'src/main.tsx')) bundles.set(id, REACT.test(id) ? 'react' : 'main')
  return bundles
}

/**
 * Left alone, the bundler makes a file of every icon and control that the orders share with some other screen, and each
 * new screen would add requests before the first rows. So all of that is one file, whoever else uses it.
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
