/*
 * Slides a menu in from the right, fills it with the groups that `useMenu` gives for the current
 * page, and slides it out again. `MenuDrawer` decides whether the drawer exists, `Drawer` runs its
 * movement and closing, and `DrawerContent` draws the rows. Closing goes in two steps: `onClose`
 * makes `open` false, and only when the movement has ended does `onGone` take the drawer off the
 * page. The rows and the support, sign-out and sync buttons close the drawer first and then act.
 */
import { ChevronDown, LifeBuoy, LogOut, RefreshCw, X } from 'lucide-react'
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { logout } from '@/core/api/browserSession'
import { sendEvent } from '@/core/events'
import type { ShellContext } from '@/core/shell'
import { Button } from '@/ui_kit/Button'
import { CurrencyToggle } from '@/ui_kit/CurrencyToggle'
import { addDialog } from '@/ui_kit/layers'
import { FADE, leave, move, SHADE, springTiming } from '@/ui_kit/movement'
import { SocialLinks } from '@/ui_kit/SocialLinks'
import { dragToClose } from '@/ui_kit/sheetDrag'
import { ThemeToggle } from '@/ui_kit/ThemeToggle'
import { useModalHistory } from '@/ui_kit/useModalHistory'
import { usePressBeside } from '@/ui_kit/usePressBeside'
import { useSync, useSyncAge } from '../sync/sync'
import { Count, useCounter } from './counters'
import { type MenuGroup, type MenuItem, openItem } from './items'
import { useMenu } from './menu'

const SPRING = { stiffness: 320, damping: 34, mass: 0.9 }
/**
 * The percentage is of the panel's own width, so it ends just outside its place whatever that
 * width is.
 */
const AWAY = 'translateX(100%)'

interface Props {
  open: boolean
  onClose: () => void
  shell: ShellContext
}

/** It stays on the page until it has slid out. */
export function MenuDrawer(props: Props) {
  const [isPresent, setPresent] = useState(false)
  // Setting state during render makes React render again at once, before anything is painted; the
  // test of `isPresent` keeps that from looping. When `open` turns false this stays true, so the
  // drawer can still be seen leaving.
  if (props.open && !isPresent) setPresent(true)
  return isPresent && <Drawer {...props} onGone={() => setPresent(false)} />
}

function Drawer({ open, onClose, shell, onGone }: Props & { onGone: () => void }) {
  const backdrop = useRef<HTMLDivElement>(null)
  const sheet = useRef<HTMLDivElement>(null)
  // The effect below depends on `open` alone, yet must call the newest callbacks. Were they
  // dependencies, a parent that passes a new function on each render would start the movement
  // over.
  const latest = useRef({ onClose, onGone })
  latest.current = { onClose, onGone }
  useModalHistory(open, onClose)

  // A layout effect runs before the browser paints, so the panel is already moved away in the
  // first frame instead of flashing in its final place.
  useLayoutEffect(() => {
    const [layer, panel] = [backdrop.current, sheet.current]
    if (!layer || !panel) return
    if (!open) {
      // A panel with an inline transform, say `translateX(120px)`, leaves from there rather than
      // jumping back first; without one the start is `none`.
      const from = panel.style.transform || 'none'
      const leaving = [
        move(layer, [{ opacity: 1 }, { opacity: 0 }], FADE, SHADE),
        move(panel, [{ transform: from }, { transform: AWAY }], FADE),
      ]
      // What `leave` returns becomes the cleanup of this effect, so React calls it if the drawer
      // is opened again while it is still on its way out.
      return leave(leaving, () => latest.current.onGone())
    }
    move(layer, [{ opacity: 0 }, { opacity: 1 }], FADE, SHADE)
    move(panel, [{ transform: AWAY }, { transform: 'none' }], springTiming(SPRING))
    const close = () => latest.current.onClose()
    const removeDialog = addDialog({ element: panel, onClose: close })
    const letGo = dragToClose(panel, close, { towards: 'right' })
    // This runs as soon as `open` turns false, before the branch above starts the way out, so a
    // leaving panel is no longer registered as a dialog and no longer listens for drags.
    return () => {
      removeDialog()
      letGo()
    }
  }, [open])

  return (
    <div ref={backdrop} className="drawer-backdrop kx-shade" inert={!open} {...usePressBeside(onClose)}>
      <div ref={sheet} className="drawer" role="dialog" aria-modal aria-label="Меню" tabIndex={-1}>
        <DrawerContent shell={shell} onClose={onClose} />
      </div>
    </div>
  )
}

function DrawerContent({ shell, onClose }: { shell: ShellContext; onClose: () => void }) {
  const { page, setPage } = shell
  const { overview, groups, more, marketing, service } = useMenu('drawer', page)
  // Read here because a folded group draws no rows, and so nothing else in it could show that
  // something is waiting.
  const isDropshipWaiting = useCounter('dropship', false) > 0
  // Builds a click handler and does not act by itself: the inner function runs on the click,
  // closes the drawer and then does what was asked.
  const leaveTo = (act: () => void) => () => {
    onClose()
    act()
  }
  // The label is the key, so labels must differ within one group.
  const rows = (items: MenuItem[]) =>
    items.map((item) => (
      <DrawerRow
        key={item.label}
        item={item}
        isCurrent={item.page === page}
        onClick={leaveTo(() => openItem(item, setPage))}
      />
    ))
  const group = ({ title, items }: MenuGroup) => (
    <Group key={title} title={<span className="lg-label">{title}</span>} rows={rows(items)} />
  )
  return (
    <>
      <header className="drawer-head">
        <h2>Меню</h2>
        <SupportButton onClick={leaveTo(() => sendEvent('open-support'))} />
        <button type="button" className="lg-close" aria-label="Закрити" onClick={onClose}>
          <X size={16} />
        </button>
      </header>
      <div className="drawer-body" data-no-drag>
        <Group rows={rows(overview)} />
        {groups.map(group)}
        {more.items.length > 0 && (
          <Group
            title={
              <button type="button" className="lg-label drawer-more" aria-expanded={more.isOpen} onClick={more.toggle}>
                {more.title}
                {!more.isOpen && isDropshipWaiting && <i className="menu-dot" />}
                <ChevronDown size={13} className="menu-chevron" />
              </button>
            }
            rows={more.isOpen && rows(more.items)}
          />
        )}
        {marketing.map(group)}
        {group({ title: 'Інше', items: service })}
        <footer className="drawer-foot">
          <div className="drawer-controls">
            <DrawerSync onClose={onClose} />
            <CurrencyToggle size="md" />
            <ThemeToggle theme={shell.theme} onChange={shell.setTheme} />
          </div>
          <SocialLinks />
          <button type="button" className="drawer-row drawer-out" onClick={leaveTo(logout)}>
            <LogOut size={17} strokeWidth={1.8} />
            <span>Вийти</span>
          </button>
        </footer>
      </div>
    </>
  )
}

function Group({ title, rows }: { title?: ReactNode; rows: ReactNode }) {
  return (
    <section className="drawer-group">
      {title}
      {rows}
    </section>
  )
}

function DrawerRow({ item, isCurrent, onClick }: { item: MenuItem; isCurrent: boolean; onClick: () => void }) {
  // The hook is called even for an item without a counter, since hooks may not depend on a
  // condition; such an item just draws no `Count`.
  const count = useCounter(item.counter, false)
  return (
    <button type="button" className="drawer-row" aria-current={isCurrent ? 'page' : undefined} onClick={onClick}>
      <item.Icon size={17} strokeWidth={1.8} />
      <span>{item.label}</span>
      {item.counter && <Count of={item.counter} count={count} />}
    </button>
  )
}

function SupportButton({ onClick }: { onClick: () => void }) {
  const unread = useCounter('support', false)
  return (
    <Button icon={LifeBuoy} onClick={onClick}>
      Підтримка
      <Count of="support" count={unread} />
    </Button>
  )
}

function DrawerSync({ onClose }: { onClose: () => void }) {
  const { isSending, run } = useSync()
  const age = useSyncAge()
  return (
    <Button
      size="lg"
      className="drawer-sync"
      disabled={isSending}
      onClick={() => {
        // The drawer does not wait for the sync: it closes at once, and `void` marks the promise
        // as deliberately left alone.
        onClose()
        void run()
      }}
    >
      <RefreshCw size={15} className={isSending ? 'kx-spin' : undefined} />
      <span>{isSending ? 'Синхронізую…' : `Оновлено ${age || '—'}`}</span>
    </Button>
  )
}
