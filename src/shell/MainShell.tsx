/*
 * Draws one page of the workspace at a time, starting with orders, and hands it the means to
 * switch to another. A switch runs as a transition, so React keeps the current page on screen
 * while the next one's code loads.
 */
import { lazy, Suspense, startTransition, useState } from 'react'
import type { PageKey } from '@/core/shell'
import { PAGES } from './pages'

/**
 * Made once, outside the component: a lazy() call during drawing would give a new component type
 * each time and lose the page's state.
 */
const bodies = new Map(PAGES.map((page) => [page.key, lazy(page.load)]))

export default function MainShell() {
  const [page, setPage] = useState<PageKey>('orders')
  const Body = bodies.get(page)
  return (
    <div className="kx-root kx-main">
      <Suspense fallback={<p>{PAGES.find((entry) => entry.key === page)?.loadingText}</p>}>
        {Body && (
          <Body
            page={page}
            marketplace="all"
            period="30d"
            theme="light"
            settingsSection="profile"
            setPage={(next) => startTransition(() => setPage(next))}
            setMarketplace={() => {}}
            setPeriod={() => {}}
            setTheme={() => {}}
            hasPage={(key) => bodies.has(key)}
          />
        )}
      </Suspense>
    </div>
  )
}
