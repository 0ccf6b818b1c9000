import { X } from 'lucide-react'
import { useEffect, useReducer, useState } from 'react'
import { readText } from '@/core/storage'
import { endActing } from './endActing'
import './ImpersonationBanner.css'

/** Reminds the operator that everything here is done in somebody else's name, and leads back. */
export default function ImpersonationBanner() {
  const [, readAgain] = useReducer((count: number) => count + 1, 0)
  const [isOpen, setOpen] = useState(false)
  useEffect(() => {
    window.addEventListener('storage', readAgain)
    return () => window.removeEventListener('storage', readAgain)
  }, [])
  if (readText('kordyx_token_admin_backup') === null) return null
  const name = readText('kordyx_impersonation_email') || 'юзер'
  const label = `Перегляд як ${name}`
  if (!isOpen)
    return (
      <button type="button" className="acting-dot" title={label} aria-label={label} onClick={() => setOpen(true)}>
        <i />
      </button>
    )
  return (
    <div className="acting-pill">
      {/* On a phone the whole pill folds up; the button beside it does the same for the keyboard. */}
      <button type="button" className="acting-fold" tabIndex={-1} aria-hidden onClick={() => setOpen(false)} />
      <i />
      <span className="acting-words">Перегляд як</span>
      <b>{name}</b>
      <button type="button" className="acting-close" aria-label="Згорнути" onClick={() => setOpen(false)}>
        <X size={14} aria-hidden />
      </button>
      <button type="button" className="acting-exit" onClick={endActing}>
        Вийти
      </button>
    </div>
  )
}
