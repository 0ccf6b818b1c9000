/*
 * Shows a reseller the page that belongs to the token in the address. The token is taken from the
 * path at each render and handed to the data hooks and to the cards, which get nothing else to
 * tell one reseller's page from another's. Until the page's data is there, a centred note stands
 * in for it: the loading text, or the error with its retry. After that, the data decides which
 * cards appear: the sender's only while `np_configured` is false, the balance only where the
 * seller ships.
 */
import { useInsertionEffect, useState } from 'react'
import { type ApiError, errorText } from '@/core/api/failures'
import { useOutage } from '@/core/api/useOutage'
import { selectFigures } from '@/core/fieldEntry'
import { cleanPasted } from '@/core/pasted'
import type { Theme } from '@/core/shell'
import { readText, writeText } from '@/core/storage'
import { ReservedPlace } from '@/ui_kit/ReservedPlace'
import { ThemeToggle } from '@/ui_kit/ThemeToggle'
import { PLAIN_FAILURE } from './dropper'
import { DropBalanceCard } from './page/DropBalanceCard'
import { DropCatalog } from './page/DropCatalog'
import { DropFeedCard } from './page/DropFeedCard'
import { DropOrders } from './page/DropOrders'
import { tokenOf, useDropOrders, useDropPage, useFreshDropPage } from './page/dropData'
import DROP_PAGE_CSS from './page/dropPage.css?inline'
import { DropRetryButton } from './page/pieces'
import { SenderCard } from './page/SenderCard'
import { TelegramCard } from './page/TelegramCard'

// Both calls run once, when the module is loaded, and so before the first render of the page.
selectFigures()
cleanPasted()

/** Where a reseller without an account orders from a seller's stock. */
export default function DropPage() {
  const token = tokenOf(location.pathname)
  useOutage()
  const { data: page, error, mutate } = useDropPage(token)
  // Asked for beside the page's data, not after it.
  useDropOrders(token)
  // The hooks all stand above the early return for a missing page: React needs them called in the
  // same order at every render.
  useFreshDropPage(token)
  // Anything but a stored 'light' gives the dark theme, also when nothing has been stored yet.
  const [theme, setTheme] = useState<Theme>(() => (readText('dp_theme') === 'light' ? 'light' : 'dark'))

  // The stylesheet is imported as text and put into the head by hand, so its rules apply only
  // while this page is mounted. An insertion effect runs before layout effects, so whatever they
  // measure is already styled.
  useInsertionEffect(() => {
    const style = Object.assign(document.createElement('style'), { textContent: DROP_PAGE_CSS })
    document.head.append(style)
    return () => style.remove()
  }, [])

  function chooseTheme(chosen: Theme) {
    setTheme(chosen)
    writeText('dp_theme', chosen)
  }

  // Data goes before the error: an error takes over the screen only while there is no page to
  // show.
  if (!page)
    return (
      <div className="dp-root dp-centred">
        {error ? <Unavailable error={error} onRetry={mutate} /> : <p className="dp-muted">Завантаження…</p>}
      </div>
    )
  return (
    <div className="dp-root" data-theme={theme}>
      <main>
        <header className="dp-head">
          <img src="/favicon.svg" width={32} height={32} alt="Kordyx" />
          <h1>
            Kordyx <span className="dp-muted">· дропшипінг</span>
          </h1>
          <ThemeToggle title="Перемкнути тему" theme={theme} onChange={chooseTheme} />
        </header>
        {!page.np_configured && <SenderCard token={token} />}
        {page.ship_mode === 'seller' && (
          <ReservedPlace name="drop">
            <DropBalanceCard token={token} />
          </ReservedPlace>
        )}
        <TelegramCard token={token} page={page} />
        <DropFeedCard token={token} />
        <DropCatalog token={token} page={page} />
        <DropOrders token={token} page={page} />
      </main>
    </div>
  )
}

/**
 * For 403, 404 and 410 no retry is offered; any other status, such as 500, gets the button.
 */
const Unavailable = ({ error, onRetry }: { error: ApiError; onRetry: () => unknown }) => (
  <div className="dp-card dp-stack" role="alert">
    <h1>Посилання недоступне</h1>
    <p className="dp-muted">{errorText(error, PLAIN_FAILURE)}</p>
    {![403, 404, 410].includes(error.status) && <DropRetryButton onRetry={onRetry} />}
  </div>
)
