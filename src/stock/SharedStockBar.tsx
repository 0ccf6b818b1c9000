import { useState } from 'react'
import { LazyDialog } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { useConnectedChannels } from '@/core/shop'
import { useStockMode } from '@/core/stockMode'
import { channelLabel } from '@/core/vocab/channels'
import { Button } from '@/ui_kit/Button'
import { isFedByFile } from './cardPrices'
import { FeedLink } from './FeedLink'
import './SharedStockBar.css'

const stockModeDialog = loadable(() => import('./StockModeDialog'))

interface Props {
  /** Distance from the sides of the page. */
  padX?: number
  onChanged?: () => void
}

/** Tells how stock is kept, and lets an owner change it. */
export function SharedStockBar({ padX = 0, onChanged }: Props) {
  const { me, enabled, isGiven, canChange } = useStockMode()
  const [isOpen, setOpen] = useState(false)
  const fed = useConnectedChannels().filter(isFedByFile)
  if (!me || isGiven) return null
  return (
    <div className="shared-stock" data-on={enabled || undefined} style={{ marginInline: padX }}>
      <i />
      <p>
        <b>Спільний склад: {enabled ? 'увімкнено' : 'вимкнено'}</b>
        {enabled
          ? ' — Kordyx сам виставляє кількість на всіх маркетплейсах'
          : ' — Склад показує кількість з карток маркетплейсів; правка тут і продаж у Касі змінюють лише відповідну картку'}
        {enabled && fed.length > 0 && (
          <>
            ; {fed.map(channelLabel).join(', ')} — за <FeedLink>вашим фідом</FeedLink>
          </>
        )}
      </p>
      {canChange && <Button onClick={() => setOpen(true)}>Змінити</Button>}
      <LazyDialog
        part={stockModeDialog}
        open={isOpen}
        onClose={() => setOpen(false)}
        onDone={() => {
          setOpen(false)
          onChanged?.()
        }}
      />
    </div>
  )
}
