import { lazy, Suspense, useEffect, useState } from 'react'
import { useKordyxEvent } from '@/core/events'
import type { ShellContext } from '@/core/shell'
import { useIsSettled, whenIdle } from '../settled'

const load = () => import('./CommandPalette')
const CommandPalette = lazy(load)

/** Ctrl+K or ⌘K anywhere. */
export default function PaletteHost({ shell }: { shell: ShellContext }) {
  const [isOpen, setOpen] = useState(false)
  const isSettled = useIsSettled()
  useKordyxEvent('open-command', () => setOpen(true))
  useEffect(() => {
    const toggle = (event: KeyboardEvent) => {
      if (!(event.ctrlKey || event.metaKey) || event.code !== 'KeyK') return
      event.preventDefault()
      setOpen((isOpen) => !isOpen)
    }
    window.addEventListener('keydown', toggle)
    return () => window.removeEventListener('keydown', toggle)
  }, [])
  useEffect(() => {
    if (isSettled) whenIdle(() => load().catch(() => {}))
  }, [isSettled])
  return (
    isOpen && (
      <Suspense fallback={null}>
        <CommandPalette shell={shell} onClose={() => setOpen(false)} />
      </Suspense>
    )
  )
}
