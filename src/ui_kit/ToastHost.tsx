/*
 * Turns `toast` events into cards drawn through a portal. Each event becomes a notice with its own
 * id, joins the list in state and gets a timer from `afterSeen`; the timer or a click on the card
 * then drops it by that id. The functions that call the timers off are gathered, so that
 * unmounting can stop them.
 */
import { useCallback, useEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { afterSeen } from '@/core/afterSeen'
import { onEvent, type Toast } from '@/core/events'
import './ToastHost.css'

interface Notice extends Pick<Toast, 'ok' | 'action' | 'about' | 'isCentered'> {
  id: number
  title: string
  text: string
}
const USUAL_MS = 6000

/** Shows what any part of the workspace reports by `showToast`. */
export default function ToastHost() {
  const [notices, setNotices] = useState<Notice[]>([])
  const lastId = useRef(0)
  // Kept the same between renders, since the effect below depends on it and would otherwise
  // subscribe anew each time.
  const drop = useCallback((id: number) => setNotices((shown) => shown.filter((one) => one.id !== id)), [])
  useEffect(() => {
    const waiting = new Set<() => void>()
    const stopListening = onEvent('toast', (toast?: Toast) => {
      const ok = Boolean(toast?.ok)
      const id = ++lastId.current
      const title = toast?.title || (ok ? 'Готово' : 'Помилка')
      const text = toast?.text || ''
      // An empty text also passes `startsWith` and simply stays empty.
      const notice = {
        id,
        ok,
        title,
        // A failure without words of its own would only say "Помилка" twice.
        text: title.startsWith(text) ? '' : text,
        action: toast?.action,
        about: toast?.about,
        isCentered: toast?.isCentered,
      }
      // A new notice replaces a shown one with the same `about`; those without it pile up.
      setNotices((shown) => [...shown.filter(({ about }) => !about || about !== notice.about), notice])
      // An `ms` of 0 gives the usual 6000 too. If a click came first, the later drop finds no such
      // id and changes nothing.
      waiting.add(afterSeen(() => drop(id), toast?.ms || USUAL_MS))
    })
    return () => {
      stopListening()
      for (const callOff of waiting) callOff()
    }
  }, [drop])
  if (notices.length === 0) return null
  return createPortal(
    <div className="toast-host kx-float-toast">
      {notices.map(({ id, ok, title, text, action, isCentered }) => (
        // biome-ignore lint/a11y/useKeyWithClickEvents: it goes by itself as well
        // biome-ignore lint/a11y/noStaticElementInteractions: the same
        <div
          key={id}
          className="toast-card"
          role={ok ? 'status' : 'alert'}
          data-tone={ok ? 'good' : 'bad'}
          data-centered={isCentered}
          onClick={() => drop(id)}
        >
          <b>{title}</b>
          {text && <p>{text}</p>}
          {action && (
            <button type="button" className="kx-op-link" onClick={action.run}>
              {action.label}
            </button>
          )}
        </div>
      ))}
    </div>,
    document.querySelector('.kx-root') ?? document.body,
  )
}
