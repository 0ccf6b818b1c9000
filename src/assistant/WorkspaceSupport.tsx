import { useState } from 'react'
import { useKordyxEvent } from '@/core/events'
import type { ShellContext } from '@/core/shell'
import SupportChat from './SupportChat'

/** The chat with support on the workspace's pages. Chats and the console have their own composer in its corner. */
export default function WorkspaceSupport({ page }: ShellContext) {
  const isCornerTaken = page === 'chats' || page === 'admin'
  const [isOpen, setOpen] = useState(false)
  const [wasCornerTaken, setWasCornerTaken] = useState(isCornerTaken)
  if (isCornerTaken !== wasCornerTaken) {
    setWasCornerTaken(isCornerTaken)
    if (isCornerTaken) setOpen(false)
  }
  useKordyxEvent('open-support', () => setOpen(true))
  return (
    <SupportChat open={isOpen} hasButton={!isCornerTaken} onOpen={() => setOpen(true)} onClose={() => setOpen(false)} />
  )
}
