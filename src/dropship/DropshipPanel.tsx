import { useState } from 'react'
import { canDo, canSeeBank } from '@/core/rights'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { DropperBalances } from './balances/DropperBalances'
import { DropperLinks } from './panel/DropperLinks'
import './DropshipPanel.css'

const TABS = [
  ['orders', 'Замовлення'],
  ['money', 'Розрахунки'],
] as const

export default function DropshipPanel() {
  const [tab, setTab] = useState<'orders' | 'money'>('orders')
  const [linkId, setLinkId] = useState<number>()
  return (
    <section className="drop-panel" aria-label="Дропшипінг">
      {(canDo('finance') || canSeeBank()) && (
        <div className="drop-tabs">
          <GlassSeg size="sm" ariaLabel="Розділ дропшипінгу" options={TABS} value={tab} onChange={setTab} />
        </div>
      )}
      {tab === 'orders' ? <DropperLinks linkId={linkId} onSelect={setLinkId} /> : <DropperBalances />}
    </section>
  )
}
