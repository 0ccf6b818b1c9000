/*
 * Opens a dialog for a menu event whose own dialog is not built, with a title and icon from
 * PROMISED and the ways on from waysOn. Closing has two steps, first hiding the modal and then
 * telling the parent.
 */
import { Bell, Compass, LifeBuoy, type LucideIcon, Phone, Sparkles } from 'lucide-react'
import { useState } from 'react'
import type { KordyxEvent } from '@/core/events'
import type { ShellContext } from '@/core/shell'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { NotBuilt } from '@/ui_kit/NotBuilt'
import { waysOn } from './navigation/waysOn'

/** What menus offer from the first day on, whether its dialog is built or not. */
export const PROMISED: Partial<Record<KordyxEvent, { title: string; icon: LucideIcon }>> = {
  'open-ai': { title: 'AI-асистент', icon: Sparkles },
  'open-feature-guide': { title: 'Путівник по функціях', icon: Compass },
  'open-support': { title: 'Підтримка', icon: LifeBuoy },
  'open-notify': { title: 'Сповіщення', icon: Bell },
  'onb-callback': { title: 'Допомога телефоном', icon: Phone },
}

export function NotBuiltDialog({
  event,
  shell,
  onClose,
}: {
  event: KordyxEvent
  shell: ShellContext
  onClose: () => void
}) {
  const [isOpen, setOpen] = useState(true)
  // An event that PROMISED does not list gives undefined, and the modal then has neither label nor
  // content.
  const promised = PROMISED[event]
  const close = () => {
    // The parent hears of it 220 ms later, so the modal is still mounted while it goes from open
    // to closed. Calling onClose at once could remove it before that.
    setOpen(false)
    setTimeout(onClose, 220)
  }
  return (
    <LiquidGlassModal open={isOpen} onClose={close} maxWidth={460} label={promised?.title}>
      {promised && <NotBuilt {...promised} ways={waysOn(shell, close)} />}
    </LiquidGlassModal>
  )
}
