import { useState } from 'react'
import { useKordyxEvent } from '@/core/events'
import type { ShellContext } from '@/core/shell'
import { useIsMobile } from '@/core/useIsMobile'
import SupportChat from './SupportChat'

/** The chat with support on the workspace's pages. On a wide screen chats and the console have their composer in its corner. */
export default function WorkspaceSupport({ page }: ShellContext) {
  const isMobile = useIsMobile()
  const isCornerTaken = !isMobile && (page === 'chats' || page === 'admin')
  const [isOpen, setOpen] = useState(false)
  // Asked for there, it opens all the same; one that was open before waits until they are left.
  const [isAskedFor, setAskedFor] = useState(false)
  if (isAskedFor && !isCornerTaken) setAskedFor(false)
  function handleOpen() {
    setOpen(true)
    setAskedFor(isCornerTaken)
  }
  useKordyxEvent('open-support', handleOpen)
  return (
    <SupportChat
      open={isOpen && (!isCornerTaken || isAskedFor)}
      hasButton={!isCornerTaken}
      onOpen={handleOpen}
      onClose={() => setOpen(false)}
    />
  )
}
