import type { AdminUserRecord } from './adminUser'

export type DrawerKind = 'activity' | 'sessions' | 'metrics'

/** What the frame does for a row of any tab. The object never changes, so rows need not be drawn again for it. */
export interface ConsoleActions {
  openDrawer: (kind: DrawerKind, userId: number) => void
  openBlocking: (user: AdminUserRecord) => void
  openChat: (userId: number) => void
}

export interface DrawerProps {
  userId: number
  userEmail?: string
  onClose: () => void
}
