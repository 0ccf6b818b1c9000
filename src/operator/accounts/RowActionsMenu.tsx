/*
 * Gives each user row a menu of its less frequent actions, opened from a button with an ellipsis.
 * The entries are built from the user record when the menu is drawn, so labels follow the
 * account's current marks. Some entries call the console's shared actions, while others change the
 * account directly. The menu closes on a choice, on a resize or when its button moves vertically.
 */
import {
  Activity,
  ChartColumn,
  Ellipsis,
  FlaskConical,
  Lock,
  LockOpen,
  type LucideIcon,
  MonitorSmartphone,
  Trash2,
} from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { Popover } from '@/ui_kit/Popover'
import type { AdminUserRecord } from '../adminUser'
import type { ConsoleActions } from '../consoleActions'
import { IconButton } from '../consoleParts'
import { deleteUser, toggleInternalMark } from './accountData'

interface Props {
  user: AdminUserRecord
  actions: ConsoleActions
}
/**
 * The result of run is ignored, so an entry may return a promise, but a failure has to be handled
 * inside the action itself.
 */
interface Item {
  label: string
  icon: LucideIcon
  run: () => unknown
  isDanger?: boolean
}

/**
 * Labels double as React keys in the menu, so they must stay distinct within one list.
 */
function itemsOf({ user, actions }: Props): Item[] {
  const ofAnyone = [
    { label: 'Бізнес-метрики', icon: ChartColumn, run: () => actions.openDrawer('metrics', user.id) },
    { label: 'Активність', icon: Activity, run: () => actions.openDrawer('activity', user.id) },
    { label: 'Пристрої та IP', icon: MonitorSmartphone, run: () => actions.openDrawer('sessions', user.id) },
    {
      label: user.is_internal ? 'Зняти «внутрішній»' : 'Позначити внутрішнім',
      icon: FlaskConical,
      run: () => toggleInternalMark(user),
    },
  ]
  // A superadmin gets only the drawers and the internal mark; blocking and deleting are not
  // offered.
  if (user.is_superadmin) return ofAnyone
  // Only the label and icon depend on the note. Both cases open the same dialog, which works out
  // the direction from the same field.
  const blocking = user.admin_block_note
    ? { label: 'Розблокувати', icon: LockOpen }
    : { label: 'Заблокувати', icon: Lock }
  return [
    ...ofAnyone,
    { ...blocking, run: () => actions.openBlocking(user) },
    { label: 'Видалити', icon: Trash2, run: () => deleteUser(user), isDanger: true },
  ]
}

export function RowActionsMenu(props: Props) {
  const button = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)

  // Listens only while the menu is open, so the many closed menus of a long table add no window
  // listeners.
  useEffect(() => {
    if (!isOpen) return
    const listening = new AbortController()
    // The button's position at opening is the reference. A scroll event that finds it at the same
    // height, say 240 and 240, leaves the menu open; any other height closes it, as does a button
    // that is gone.
    const top = button.current?.getBoundingClientRect().top
    // A scroll that had ended before the press may still be reported after it.
    const handleScroll = () => setOpen(button.current?.getBoundingClientRect().top === top)
    // Scroll events of inner containers do not bubble up to the window, so capture is needed to
    // hear them.
    window.addEventListener('scroll', handleScroll, { capture: true, signal: listening.signal })
    window.addEventListener('resize', () => setOpen(false), { signal: listening.signal })
    // One abort removes both listeners.
    return () => listening.abort()
  }, [isOpen])

  // Closes first, so the menu is not left over a drawer or dialog that the action opens.
  function choose(run: Item['run']) {
    setOpen(false)
    run()
  }

  return (
    <>
      <IconButton
        ref={button}
        icon={Ellipsis}
        title="Ще дії"
        className={`adm-act ${isOpen ? 'selected' : ''}`}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      />
      {isOpen && (
        <Popover
          anchor={button}
          role="menu"
          label={props.user.email}
          align="end"
          zIndex={3000}
          className="adm-menu"
          onClose={() => setOpen(false)}
        >
          {itemsOf(props).map(({ label, icon: Icon, run, isDanger }) => (
            <button
              key={label}
              type="button"
              role="menuitem"
              className={`adm-bare adm-row adm-menu-i ${isDanger ? 'danger' : ''}`}
              onClick={() => choose(run)}
            >
              <Icon size={15} aria-hidden /> {label}
            </button>
          ))}
        </Popover>
      )}
    </>
  )
}
