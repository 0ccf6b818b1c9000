import { ChevronDown } from 'lucide-react'
import { type FocusEvent, type KeyboardEvent, type MouseEvent, useRef, useState } from 'react'
import { goTo, hrefOf, type MenuItem } from './menu'

/** Long enough for the pointer to cross from the button into the dropdown. */
const CLOSE_MS = 120

export function DesktopMenuItem({ item: { label, target, sub } }: { item: MenuItem }) {
  const [isOpen, setOpen] = useState(false)
  const closing = useRef<ReturnType<typeof setTimeout>>(undefined)
  const button = useRef<HTMLButtonElement>(null)
  function open() {
    clearTimeout(closing.current)
    setOpen(Boolean(sub))
  }
  function closeSoon() {
    clearTimeout(closing.current)
    closing.current = setTimeout(() => setOpen(false), CLOSE_MS)
  }
  /** The window gives back the focus too when somebody returns to it: after a click he has not asked for the menu. */
  function handleFocus({ target }: FocusEvent) {
    if (target.matches(':focus-visible')) open()
    else clearTimeout(closing.current)
  }
  function handleKey({ key }: KeyboardEvent) {
    if (key !== 'Escape') return
    button.current?.focus()
    setOpen(false)
  }
  function handleLink(event: MouseEvent, to: string) {
    // With these keys the link is meant for another tab.
    if (event.metaKey || event.ctrlKey || event.shiftKey) return
    event.preventDefault()
    setOpen(false)
    goTo(to)
  }
  return (
    <li
      className="site-menu-item"
      onPointerEnter={open}
      onPointerLeave={closeSoon}
      onFocus={handleFocus}
      onBlur={closeSoon}
      onKeyDown={handleKey}
    >
      <button
        ref={button}
        type="button"
        aria-haspopup={sub && true}
        aria-expanded={sub && isOpen}
        onClick={() => goTo(target)}
      >
        {label}
        {sub && <ChevronDown size={14} />}
      </button>
      {isOpen && (
        <div className="site-dropdown">
          {sub?.map((one) => (
            <a key={one.label} href={hrefOf(one.target)} onClick={(event) => handleLink(event, one.target)}>
              {one.label}
            </a>
          ))}
        </div>
      )}
    </li>
  )
}
