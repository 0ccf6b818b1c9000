import path from 'node:path'
import type { Rolldown } from 'vite'

const idOf = (file: string) => path.resolve(file).replaceAll(path.sep, '/')
const MAIN = idOf('src/main.tsx')
const FIRST_SCREEN = ['src/shell/Workspace.tsx', 'src/orders/OrdersScreen.tsx'].map(idOf)
/** Signing in, and what is shown without it: these load nothing of the workspace. */
const OUTSIDE = ['src/shell/signin/AuthScreen.tsx', 'src/site/LandingPage.tsx', 'src/dropship/DropPage.tsx'].map(idOf)
const PUBLIC_PAGES = idOf('src/shell/publicPages.ts')
const PHONE = `${idOf('src/phone')}/`

/** A file of its own: it is compiled beside ours, and stays in the browser's cache from build to build. */
const REACT = /\/node_modules\/(react|react-dom|scheduler)\//

/** What no more than this many later screens and dialogs share with the orders is copied for them: the others don't wait for it. */
const FEW = 3

function bundlesOf(graph: Rolldown.ChunkingContext): Map<string, string> {
  function moduleOf(id: string) {
    const module = graph.getModuleInfo(id)
    if (!module) throw new Error(`${id} is not in the build: has it moved?`)
    return module
  }
  /** These modules and all that they load at once. */
  function neededBy(ids: string[]) {
    const needed = new Set(ids)
    for (const id of needed) for (const one of moduleOf(id).importedIds) needed.add(one)
    return needed
  }
  const lazyIn = (ids: Iterable<string>) => [...ids].flatMap((id) => moduleOf(id).dynamicallyImportedIds)

  const start = neededBy([MAIN])
  const outside = neededBy([...OUTSIDE, ...lazyIn([PUBLIC_PAGES])])
  const lazy = new Set(lazyIn(start))
  for (const id of lazy) for (const one of lazyIn(neededBy([id]))) lazy.add(one)
  /** By module, how many later screens and dialogs need it. */
  const later = new Map<string, number>()
  for (const one of lazy)
    if (!FIRST_SCREEN.includes(one)) for (const id of neededBy([one])) later.set(id, (later.get(id) ?? 0) + 1)

  const bundles = new Map<string, string>()
  for (const [id, users] of later)
    if (id.endsWith('.css') && users > 1 && !outside.has(id))
      bundles.set(id, id.startsWith(PHONE) ? 'phoneStyles' : 'styles')
  for (const id of neededBy(FIRST_SCREEN))
    if (id.endsWith('.css')) bundles.set(id, outside.has(id) ? 'main' : 'common')
    else if ((later.get(id) ?? 0) > FEW && !outside.has(id)) bundles.set(id, 'common')
  for (const id of start) bundles.set(id, REACT.test(id) ? 'react' : 'main')
  return bundles
}

/**
 * Most of what bundles share is copied into each of them. A few files are shared:
 * - `react` and `main`: the start;
 * - `common`: what the orders' first load shares with many later screens, and all its style sheets;
 * - `styles`: the style sheets that later screens share. A copy would come again after the rules that override it.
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
