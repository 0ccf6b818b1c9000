/*
 * Shows the site's menu as a modal layer for narrow windows, drawn through a portal into the body.
 * A row with a submenu unfolds in place, while the other rows and the submenu entries close the
 * menu and then navigate. The parent owns `open`, so each action that leaves the menu calls
 * `onClose` first and does its own work after.
 */
import { ChevronDown, ChevronRight } from 'lucide-react'
import { useState } from 'react'
import type { Theme } from '@/core/shell'
import { goTo, landingMenu } from './menu'
import { SitePortal, useDialogLayer } from './SitePortal'

/** The page can be scrolled only once the menu has let go of it. */
const AFTER_CLOSING_MS = 60

interface Props {
  open: boolean
  theme: Theme
  onClose: () => void
  onLogin: () => void
  onSignup: () => void
}
export function MobileMenu({ open, theme, onClose, onLogin, onSignup }: Props) {
  // Holds one label, so unfolding a row folds the one before it. The component stays mounted in
  // the header while closed, so a row left unfolded is still unfolded at the next opening.
  const [openRow, setOpenRow] = useState<string | null>(null)
  // Must stay above the early return, as hooks have to run in the same order on each render. The
  // layer is registered only when the element appears, that is, while the menu is open.
  const layer = useDialogLayer(onClose)
  if (!open) return null
  // Makes a click handler and does not act at once: `closing(onLogin)` returns a function that
  // closes the menu and then calls `onLogin`.
  const closing = (then: () => void) => () => {
    onClose()
    then()
  }
  // A tap on a "#faq" entry closes the menu now and calls `goTo('#faq')` 60 ms later. Signing in
  // and signing up go through `closing` alone, without the wait, as this component asks for no
  // scrolling there.
  const leadingTo = (target: string) => closing(() => setTimeout(() => goTo(target), AFTER_CLOSING_MS))
  return (
    <SitePortal theme={theme}>
      <div ref={layer} className="site-phone-menu" role="dialog" aria-modal aria-label="Меню" tabIndex={-1}>
        <ul>
          {landingMenu().map(({ label, target, sub }) => (
            <li key={label}>
              <button
                type="button"
                aria-expanded={sub && openRow === label}
                onClick={sub ? () => setOpenRow(openRow === label ? null : label) : leadingTo(target)}
              >
                {label}
                {sub ? <ChevronDown size={18} /> : <ChevronRight size={18} />}
              </button>
              {openRow === label && (
                <div>
                  {sub?.map((one) => (
                    <button key={one.label} type="button" onClick={leadingTo(one.target)}>
                      {one.label}
                    </button>
                  ))}
                </div>
              )}
            </li>
          ))}
        </ul>
        <button type="button" className="site-button" onClick={closing(onSignup)}>
          Створити акаунт
        </button>
        <button type="button" className="site-button" data-quiet onClick={closing(onLogin)}>
          Увійти
        </button>
      </div>
    </SitePortal>
  )
}
