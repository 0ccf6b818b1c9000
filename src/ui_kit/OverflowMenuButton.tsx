/*
 * A button with three dots that opens a menu of actions in a `Popover`. Whether it is open is
 * known here alone; the rows are drawn from `items` by `MenuList`, which hands a picked action
 * back instead of running it. The menu is then closed, the focus returned and the action run, in
 * that order.
 */
import { Ellipsis } from 'lucide-react'
import { type ComponentType, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { Button } from './Button'
import { Popover } from './Popover'

interface MenuAction {
  label: string
  icon?: ComponentType<{ size?: number; strokeWidth?: number }>
  onClick: () => void
  badge?: string | number
  danger?: boolean
  /**
   * Lets `item.divider` tell the two shapes apart: once it is falsy, TypeScript knows that the
   * entry is an action.
   */
  divider?: false
}
/**
 * The falsy members let a caller write `canEdit && { … }` in the list; such entries draw nothing.
 */
export type MenuEntry = MenuAction | { divider: true } | null | undefined | false | '' | 0

interface OverflowMenuButtonProps {
  items: MenuEntry[]
  label?: string
  /** Icon only. */
  compact?: boolean
}

export function OverflowMenuButton({ items, label = 'Ще', compact = false }: OverflowMenuButtonProps) {
  const [isOpen, setOpen] = useState(false)
  const button = useRef<HTMLButtonElement>(null)
  return (
    <>
      <Button
        ref={button}
        icon={Ellipsis}
        size="lg"
        className="kx-more"
        data-compact={compact || undefined}
        title={label}
        aria-label={label}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={(event) => {
          // Keeps the click from also reaching a clickable row or card around the button.
          event.stopPropagation()
          setOpen(!isOpen)
        }}
      >
        {!compact && label}
      </Button>
      {isOpen && (
        <Popover
          anchor={button}
          align="end"
          minRoom={320}
          role="menu"
          label={label}
          className="kx-menu lg-card"
          onClose={() => setOpen(false)}
        >
          <MenuList
            items={items}
            onPick={(action) => {
              // Closed and the focus back on the button, before a dialog that it opens looks where to return to.
              flushSync(() => setOpen(false))
              // `flushSync` has already taken the menu out of the page here; with a plain
              // `setOpen` it would still be there when the action runs.
              button.current?.focus()
              action.onClick()
            }}
          />
        </Popover>
      )}
    </>
  )
}

/** The rows of a menu, for any `Popover` with the role "menu". */
function MenuList({ items, onPick }: { items: MenuEntry[]; onPick: (action: MenuAction) => void }) {
  // Dividers have no label to serve as a key, so they are numbered: "divider 1", "divider 2".
  // Actions are keyed by label, which must therefore differ within one menu.
  let divider = 0
  return items.map((item) => {
    if (!item) return null
    if (item.divider) {
      divider += 1
      return <hr key={`divider ${divider}`} className="kx-menu-line" />
    }
    // A badge of 0 is shown, since just `undefined` and an empty text count as none.
    const { icon: Icon, label, badge, danger } = item
    return (
      <button
        key={label}
        type="button"
        role="menuitem"
        className="kx-menu-item"
        data-danger={danger || undefined}
        onClick={() => onPick(item)}
      >
        {Icon && <Icon size={14} strokeWidth={1.8} />}
        <span>{label}</span>
        {badge !== undefined && badge !== '' && <b>{badge}</b>}
      </button>
    )
  })
}
