import { useEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { afterSeen } from '@/core/afterSeen'
import { onEvent, type Toast } from '@/core/events'
import './ToastHost.css'

interface Notice {
  id: number
  ok: boolean
  title: string
  text: string
}
const USUAL_MS = 6000

/** Shows what any part of the workspace reports by `showToast`. */
export default function ToastHost() {
  const [notices, setNotices] = useState<Notice[]>([])
  const lastId = useRef(0)
  useEffect(() => {
    const waiting = new Set<() => void>()
    const stopListening = onEvent('toast', (toast?: Toast) => {
      const ok = Boolean(toast?.ok)
      const id = ++lastId.current
      const notice = { id, ok, title: toast?.title || (ok ? 'Готово' : 'Помилка'), text: toast?.text || '' }
      setNotices((shown) => [...shown, notice])
      const expire = () => setNotices((shown) => shown.filter((one) => one.id !== id))
      waiting.add(afterSeen(expire, toast?.ms || USUAL_MS))
    })
    return () => {
      stopListening()
      for (const callOff of waiting) callOff()
    }
  }, [])
  if (notices.length === 0) return null
  return createPortal(
    <div className="toast-host kx-float-toast">
      {notices.map(({ id, ok, title, text }) => (
        <div key={id} className="toast-card" role={ok ? 'status' : 'alert'} data-tone={ok ? 'good' : 'bad'}>
          <b>{title}</b>
          {text && <p>{text}</p>}
        </div>
      ))}
    </div>,
    document.querySelector('.kx-root') ?? document.body,
  )
}
