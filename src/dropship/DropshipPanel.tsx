/*
 * Switches between the dropper links with their orders and the balances. The links and the
 * selected one are held here, above the tabs, so they outlast a visit to the balances, which
 * unmounts `DropperLinks`. Without the finance right or sight of the bank the switch is not drawn,
 * and the tab stays on 'orders'.
 */
import { useState } from 'react'
import { canDo, canSeeBank } from '@/core/rights'
import { useOpened } from '@/core/useOpened'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { DropperBalances } from './balances/DropperBalances'
import { useDropperLinks, useNewDropperOrders } from './dropperData'
import { DropperLinks } from './panel/DropperLinks'
import './DropshipPanel.css'

const TABS = [
  ['orders', 'Замовлення'],
  ['money', 'Розрахунки'],
] as const

export default function DropshipPanel() {
  const [tab, setTab] = useState<'orders' | 'money'>('orders')
  const links = useDropperLinks()
  useNewDropperOrders()
  const [selected, select] = useOpened(links.data?.links ?? [])
  return (
    <section className="drop-panel" aria-label="Дропшипінг">
      {(canDo('finance') || canSeeBank()) && (
        <div className="drop-tabs">
          <GlassSeg size="sm" ariaLabel="Розділ дропшипінгу" options={TABS} value={tab} onChange={setTab} />
        </div>
      )}
      {tab === 'orders' ? <DropperLinks read={links} selected={selected} onSelect={select} /> : <DropperBalances />}
    </section>
  )
}
