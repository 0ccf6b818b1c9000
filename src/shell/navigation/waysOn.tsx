import type { PageKey, ShellContext } from '@/core/shell'
import { NotBuilt } from '@/ui_kit/NotBuilt'
import { PAGE_NAMES } from './items'

const WAYS_ON: PageKey[] = ['orders', 'overview', 'products', 'customers', 'chats', 'catalog', 'settings']

/** The nearest pages that are there, for whoever came to one that is not. */
export function waysOn({ page, hasPage, setPage }: ShellContext, onLeave?: () => void) {
  return WAYS_ON.filter((way) => way !== page && hasPage(way))
    .slice(0, 4)
    .map((way) => ({
      label: PAGE_NAMES[way].label,
      icon: PAGE_NAMES[way].Icon,
      onClick: () => {
        onLeave?.()
        setPage(way)
      },
    }))
}

/** Body of a page that has none of its own yet. */
export function NotBuiltPage(shell: ShellContext) {
  const { label, Icon } = PAGE_NAMES[shell.page]
  return <NotBuilt title={label} icon={Icon} ways={waysOn(shell)} />
}
