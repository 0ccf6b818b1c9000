import { whenIdle } from '@/core/loading/idle'
import { type Loadable, loadable } from '@/core/loading/loadable'
import type { PageKey, ShellContext } from '@/core/shell'
import { fetchFiles } from './boot/fetchLater'
import { PAGES } from './pages'

const bodies: Partial<Record<PageKey, Loadable<ShellContext>>> = {}

export function bodyOf(page: PageKey): Loadable<ShellContext> {
  bodies[page] ??= loadable(PAGES[page].load)
  return bodies[page]
}

/**
 * Has a page ready before it is asked for. Its files come first, as a mere hint to the browser:
 * an import that fails would count as a lost bundle and reload the page.
 */
export async function fetchPage(page: PageKey) {
  if (await fetchFiles(`page:${page}`))
    whenIdle(
      () =>
        bodyOf(page)
          .fetch()
          .catch(() => {}),
      2_000,
    )
}
