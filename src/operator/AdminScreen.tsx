/*
 * Draws the operator console and holds the state its tabs share: the open tab, the selected chat,
 * the drawer, the account being blocked and the view of the user table. Server reads also start
 * here and go down as props. Children ask for drawers, chats and the blocking dialog through one
 * actions object, whose methods set this state, and the screen then renders the matching overlay
 * or tab. Tabs other than the first and the drawers load as separate bundles on first use.
 */
import { Bot, LifeBuoy, ShieldCheck } from 'lucide-react'
import { lazy, startTransition, useEffect, useMemo, useState } from 'react'
import { declareDisplayFonts } from '@/ui_kit/displayFonts'
import { Screen } from '@/ui_kit/Screen'
import { PortalScope } from '@/ui_kit/ThemedPortal'
import { AdminTab } from './AdminTab'
import { BlockAccountDialog } from './accounts/BlockAccountDialog'
import { FIRST_VIEW } from './accounts/userList'
import type { AdminUserRecord } from './adminUser'
import type { ConsoleActions, DrawerKind } from './consoleActions'
import { useAdminMetrics, useAdminUsers, useSupportThreads, useUsersProfit } from './consoleData'
import { PillToggles, UnreadCount } from './consoleParts'
import './console.css'

const SupportInbox = lazy(() => import('./support/SupportInbox'))
const AssistantTab = lazy(() => import('./mascot/AssistantTab'))
/**
 * Keyed by drawer kind, so the kind held in state picks the component directly. A new kind needs
 * an entry here.
 */
const DRAWERS = {
  activity: lazy(() => import('./drawers/UserActivityDrawer')),
  sessions: lazy(() => import('./drawers/UserSessionsDrawer')),
  metrics: lazy(() => import('./drawers/UserMetricsDrawer')),
}

/**
 * Supplies the heading and icon, and its keys form the Tab type. A new tab also needs a toggle
 * option and a render branch below.
 */
const TABS = {
  admin: { title: 'Адмін панель', icon: ShieldCheck },
  support: { title: 'Підтримка', icon: LifeBuoy },
  blymash: { title: 'Блимаш', icon: Bot },
}
type Tab = keyof typeof TABS

export default function AdminScreen() {
  const [tab, setTab] = useState<Tab>('admin')
  // Holds a user id when set by openChat, so the inbox selects a conversation by its user.
  const [threadId, setThreadId] = useState<number | null>(null)
  const [drawer, setDrawer] = useState<{ kind: DrawerKind; userId: number } | null>(null)
  // Keeps the whole record as it was at the click, so a later answer to the users read does not
  // change the open dialog. The drawer keeps only an id and looks the email up in the current
  // list.
  const [blocking, setBlocking] = useState<AdminUserRecord | null>(null)
  // Lives here because AdminTab unmounts when another tab opens; search, filters and sorting would
  // otherwise be lost on return.
  const [view, setView] = useState(FIRST_VIEW)
  const metrics = useAdminMetrics()
  const users = useAdminUsers()
  const profit = useUsersProfit()
  const threads = useSupportThreads(tab === 'support')
  useEffect(declareDisplayFonts, [])

  // Transitions: the console stays on the screen while a bundle comes.
  const actions = useMemo<ConsoleActions>(
    () => ({
      openDrawer: (kind, userId) => startTransition(() => setDrawer({ kind, userId })),
      openBlocking: setBlocking,
      // The selection is set outside the transition and the tab inside it, so the thread is
      // already chosen when the inbox first renders.
      openChat(userId) {
        setThreadId(userId)
        startTransition(() => setTab('support'))
        window.scrollTo(0, 0)
      },
    }),
    [],
  )
  // The admin tab is imported statically, so it can switch at once; only the drawer may have to
  // wait for its bundle.
  function handleMascotUser(userId: number) {
    setTab('admin')
    actions.openDrawer('activity', userId)
  }

  const { title, icon: Icon } = TABS[tab]
  const Drawer = drawer && DRAWERS[drawer.kind]
  // Empty until the users arrive, so a drawer opened before that gets an undefined email.
  const accounts = users.data?.users ?? []
  return (
    <PortalScope value="adm-lg">
      <Screen className="adm-lg adm-screen">
        <header className="adm-row adm-wrap">
          <Icon size={20} aria-hidden />
          <h1 className="adm-h1 adm-grow">{title}</h1>
          <PillToggles<Tab>
            value={tab}
            onChange={(chosen) => startTransition(() => setTab(chosen))}
            options={[
              ['admin', 'Адмінка'],
              [
                'support',
                <>
                  Підтримка <UnreadCount count={threads.data?.unread_total} />
                </>,
              ],
              ['blymash', 'Блимаш'],
            ]}
          />
        </header>
        {tab === 'admin' && (
          <AdminTab
            metrics={metrics.data}
            users={users}
            profit={profit.data?.profit}
            threads={threads.data?.threads}
            view={view}
            setView={setView}
            actions={actions}
          />
        )}
        {tab === 'support' && (
          <SupportInbox threads={threads} users={accounts} selectedId={threadId} setSelectedId={setThreadId} />
        )}
        {tab === 'blymash' && <AssistantTab onUserClick={handleMascotUser} />}
        {Drawer && (
          <Drawer
            key={drawer.userId}
            userId={drawer.userId}
            userEmail={accounts.find(({ id }) => id === drawer.userId)?.email}
            onClose={() => setDrawer(null)}
          />
        )}
        {blocking && <BlockAccountDialog user={blocking} onClose={() => setBlocking(null)} />}
      </Screen>
    </PortalScope>
  )
}
