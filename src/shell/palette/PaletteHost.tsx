import { useLayoutEffect, useState } from 'react'
import { useKordyxEvent } from '@/core/events'
import type { ShellContext } from '@/core/shell'
import CommandPalette from './CommandPalette'

/** Ctrl+K or ⌘K anywhere. No bundle of its own: what is typed right after the keys must find the field. */
export default function PaletteHost({ shell }: { shell: ShellContext }) {
  const [isOpen, setOpen] = useState(false)
  useKordyxEvent('open-command', () => setOpen(true))
  useLayoutEffect(() => {
    const toggle = (event: KeyboardEvent) => {
      // The key by its place too: it writes "л" on a Ukrainian keyboard. What a browser fills in has none.
      const isK = event.key?.toLowerCase() === 'k' || event.code === 'KeyK'
      if (!isK || !(event.ctrlKey || event.metaKey)) return
      event.preventDefault()
      setOpen((isOpen) => !isOpen)
    }
    window.addEventListener('keydown', toggle)
    return () => window.removeEventListener('keydown', toggle)
  }, [])
  return isOpen && <CommandPalette shell={shell} onClose={() => setOpen(false)} />
}
