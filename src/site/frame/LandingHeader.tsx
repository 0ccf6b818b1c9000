/*
 * Draws the bar at the top of the site's pages and decides between its wide and narrow forms. Two
 * facts about the window drive it: the scroll position marks the bar as scrolled, and the width
 * chooses between a row of `DesktopMenuItem` and a button that opens `MobileMenu`. Whether the
 * phone menu is open is kept here, since the toggle, the logo and the menu itself all change it.
 * The theme and the account actions belong to the caller and are only passed on.
 */
import { Menu, QrCode, X } from 'lucide-react'
import { type MouseEvent, useCallback, useState } from 'react'
import type { Theme } from '@/core/shell'
import { BrandMark } from '@/ui_kit/BrandMark'
import { ThemeToggle } from '@/ui_kit/ThemeToggle'
import { DesktopMenuItem } from './DesktopMenuItem'
import { MobileMenu } from './MobileMenu'
import { landingMenu, scrollBehavior } from './menu'
import { useWindowFact } from './useWindowFact'
import './header.css'

interface Props {
  theme: Theme
  onSetTheme: (theme: Theme) => void
  onLogin: () => void
  onSignup: () => void
}
export function LandingHeader({ theme, onSetTheme, onLogin, onSignup }: Props) {
  const isScrolled = useWindowFact(() => scrollY > 30)
  // A width of 979 is narrow, 980 is already wide. The limit is also what closes an open phone
  // menu below.
  const isNarrow = useWindowFact(() => innerWidth < 980)
  const [isMenuOpen, setMenuOpen] = useState(false)
  // The identity must stay the same between renders: `MobileMenu` gives this to `useDialogLayer`,
  // whose ref changes with it. A new function each time would make React detach and attach the
  // open dialog whenever the header is drawn again.
  const closeMenu = useCallback(() => setMenuOpen(false), [])
  // Set during rendering, so React starts over before the children are drawn. Without it, a menu
  // open while the window widens would stay up with its toggle gone. The condition is false on the
  // next pass, so this does not loop.
  if (isMenuOpen && !isNarrow) setMenuOpen(false)

  // On the landing itself the logo scrolls up instead of loading the page again. On any other
  // path, "/ru/" included, the link is left to navigate to "/".
  function handleLogo(event: MouseEvent) {
    if (location.pathname !== '/') return
    event.preventDefault()
    closeMenu()
    scrollTo({ top: 0, behavior: scrollBehavior() })
  }
  return (
    <header className="site-header" data-scrolled={isScrolled || undefined}>
      <div className="site-bar">
        <a className="site-logo" href="/" onClick={handleLogo}>
          <BrandMark size={20} />
        </a>
        {!isNarrow && (
          <nav className="site-menu" aria-label="Головне меню">
            <ul>
              {landingMenu().map((item) => (
                <DesktopMenuItem key={item.label} item={item} />
              ))}
            </ul>
          </nav>
        )}
        <a className="kx-iban-nav" href="/iban" title="Посилання на оплату за IBAN — безкоштовно, без реєстрації">
          <QrCode size={15} />
          {isNarrow ? 'IBAN' : 'Оплата за IBAN'}
        </a>
        <ThemeToggle theme={theme} onChange={onSetTheme} />
        <button type="button" className="site-button site-sign-in" data-small data-quiet onClick={onLogin}>
          Увійти
        </button>
        <button type="button" className="site-button" data-small onClick={onSignup}>
          {isNarrow ? 'Почати' : 'Спробувати Kordyx'}
        </button>
        {isNarrow && (
          <button
            type="button"
            className="site-close"
            aria-label={isMenuOpen ? 'Закрити меню' : 'Відкрити меню'}
            aria-expanded={isMenuOpen}
            onClick={() => setMenuOpen(!isMenuOpen)}
          >
            {isMenuOpen ? <X size={17} /> : <Menu size={17} />}
          </button>
        )}
      </div>
      <MobileMenu open={isMenuOpen} theme={theme} onClose={closeMenu} onLogin={onLogin} onSignup={onSignup} />
    </header>
  )
}
