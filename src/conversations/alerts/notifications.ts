import { readSession, writeSession } from '@/core/storage'
import { closeLayers } from '@/ui_kit/layers'

const CHAT_ALERT_PERM_ASKED_KEY = 'kx_chat_alert_perm_asked_v1'
const MOST_AT_ONCE = 3

const permission = () => (typeof Notification === 'undefined' ? null : Notification.permission)
export const mayNotify = () => permission() === 'granted'

/** Once in a tab's life, and only when there is something to tell. */
export function askForNotifications() {
  if (permission() !== 'default' || readSession(CHAT_ALERT_PERM_ASKED_KEY)) return
  writeSession(CHAT_ALERT_PERM_ASKED_KEY, '1')
  Promise.resolve(Notification.requestPermission()).catch(() => {})
}

/** The system's own notifications, for a tab that nobody looks at. A newer one replaces that of the same `tag`. */
export function notify(notices: { title: string; body: string; tag: string; onOpen: () => void }[]) {
  if (!mayNotify() || !document.hidden) return
  for (const { title, onOpen, ...options } of notices.slice(0, MOST_AT_ONCE))
    try {
      const notification = new Notification(title, { ...options, icon: '/favicon-32x32.png' })
      notification.onclick = () => {
        window.focus()
        // It must not open beneath a dialog, nor take one along in which somebody has typed.
        if (closeLayers()) onOpen()
        notification.close()
      }
    } catch {
      // Android shows them only from a service worker; the cards say it too.
    }
}
