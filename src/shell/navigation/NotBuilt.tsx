/*
 * Fills the place of an unfinished section with its title, a short message and up to four buttons
 * to other pages. `NotBuiltPage` is the same for a whole page and takes title and icon from the
 * page's own entry.
 */
import type { LucideIcon } from 'lucide-react'
import type { PageKey, ShellContext } from '@/core/shell'
import { PAGE_NAMES } from './items'
import './NotBuilt.css'

/**
 * The order is the order of preference, since only the first four that remain are offered.
 */
const WAYS_ON: PageKey[] = ['orders', 'overview', 'stock', 'products', 'customers', 'chats', 'catalog', 'settings']

interface Props {
  title: string
  Icon: LucideIcon
  shell: ShellContext
  onLeave?: () => void
}
/** Says plainly that something is not built yet, and leads on to what is. */
export function NotBuilt({ title, Icon, shell, onLeave }: Props) {
  // The filter comes before the cut, so unavailable pages take no places. On `orders`, with
  // everything available, this gives `overview`, `stock`, `products` and `customers`.
  const ways = WAYS_ON.filter((page) => page !== shell.page && shell.hasPage(page)).slice(0, 4)
  return (
    <section className="not-built">
      <div className="not-built-icon">
        <Icon size={26} strokeWidth={1.5} />
      </div>
      <h1>{title}</h1>
      <p>Цей розділ ще готується. Щойно він запрацює, ви побачите його саме тут.</p>
      {ways.length > 0 && (
        <div className="not-built-ways">
          {ways.map((page) => {
            const { label, Icon: WayIcon } = PAGE_NAMES[page]
            return (
              <button
                key={page}
                type="button"
                className="lg-btn"
                onClick={() => {
                  // Runs before the page changes, while the caller is still on screen.
                  onLeave?.()
                  shell.setPage(page)
                }}
              >
                <WayIcon size={15} strokeWidth={1.8} />
                {label}
              </button>
            )
          })}
        </div>
      )}
    </section>
  )
}

/** Body of a page that has none of its own yet. */
export function NotBuiltPage(shell: ShellContext) {
  return <NotBuilt title={PAGE_NAMES[shell.page].label} Icon={PAGE_NAMES[shell.page].Icon} shell={shell} />
}
