import { lazy, Suspense, useEffect, useState } from 'react'
import { useKordyxEvent } from '@/core/events'
import type { ShellContext } from '@/core/shell'
import { fetchFiles } from '../boot/fetchLater'
import { useIsSettled } from '../settled'

const CommandPalette = lazy(() => import('./CommandPalette'))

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
    if (isSettled) fetchFiles('palette')
  }, [isSettled])
  return (
    isOpen && (
      <Suspense fallback={null}>
        <CommandPalette shell={shell} onClose={() => setOpen(false)} />
      </Suspense>
    )
  )
}
