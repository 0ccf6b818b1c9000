import { Wallet } from 'lucide-react'
import { useState } from 'react'
import { useKordyxEvent } from '@/core/events'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { Button } from '@/ui_kit/Button'
import { COUNT_BADGE_STYLE } from '@/ui_kit/countBadge'

const accounts = loadable(() => import('./BankAccountsPopover'))

interface Props {
  isMobile: boolean
  hasBanks: boolean
  /** Incoming payments that nobody has seen yet. */
  count?: number
}

export function BankAccountsButton({ isMobile, hasBanks, count = 0 }: Props) {
  const [isOpen, setOpen] = useState(false)
  useKordyxEvent('open-accounts', () => hasBanks && setOpen(true))
  if (!hasBanks) return null
  return (
    <>
      <Button
        style={isMobile ? { flex: 1, height: 28 } : undefined}
        aria-haspopup="dialog"
        onClick={() => setOpen(true)}
      >
        <Wallet size={15} strokeWidth={1.9} />
        Рахунки
        {count > 0 && <b style={COUNT_BADGE_STYLE}>{count}</b>}
      </Button>
      {isOpen && <LazyPart part={accounts} onClose={() => setOpen(false)} />}
    </>
  )
}
